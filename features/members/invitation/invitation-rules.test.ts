/*
 * Pins down which failure kind comes out of each shape of error, with named codes and numeric
 * statuses both covered.
 */
import { mapInvitationFailure } from "./invitation-rules";

// The reason may lie in `data.error` or in `data.body.error`. The row with both expects `auth`,
// since the outer text wins and hides the inner `workspace_blocked`. A conflict without a known
// reason stays `unknown`.
test.each([
  { failure: new TypeError("Failed to fetch"), kind: "unknown" },
  { failure: { statusCode: 400 }, kind: "invalid" },
  { failure: { code: "SESSION_UNAUTHORIZED" }, kind: "auth" },
  { failure: { code: "FORBIDDEN", data: { error: "workspace_blocked" } }, kind: "workspace_blocked" },
  { failure: { status: 403, data: { body: { error: "workspace_blocked" } } }, kind: "workspace_blocked" },
  { failure: { code: "FORBIDDEN", data: { error: "missing right", body: { error: "workspace_blocked" } } }, kind: "auth" },
  { failure: { status: 429 }, kind: "rate" },
  { failure: { code: "CONFLICT", data: { error: "Member is ALREADY LINKED" } }, kind: "linked" },
  { failure: { status: 409, data: { body: { error: "no usable email" } } }, kind: "email" },
  { failure: { code: "CONFLICT", data: { error: "the member is archived" } }, kind: "archived" },
  { failure: { code: "CONFLICT" }, kind: "unknown" },
  { failure: { code: "NOT_FOUND" }, kind: "unknown" },
])("an invitation that failed with $failure is $kind", ({ failure, kind }) => expect(mapInvitationFailure(failure)).toBe(kind));
