/*
 * Pins the kind that `readFailure` gives for mixes of status and code, and for thrown values that
 * have neither.
 */
import { readFailure } from "./read-failure";

// A status outranks the code: 403 with OTP_EXPIRED is forbidden. 0 counts as none, and 408 is kept
// out of "invalid".
test.each([
  { error: { status: 409, code: "CONFLICT" }, kind: "conflict" },
  { error: { status: 401.5, statusCode: 404 }, kind: "not-found" },
  { error: { status: 403, code: "OTP_EXPIRED" }, kind: "forbidden" },
  { error: { status: 422 }, kind: "invalid" },
  { error: { status: 429 }, kind: "too-many" },
  { error: { status: 408 }, kind: "server" },
  { error: { status: 503 }, kind: "server" },
  { error: { code: "UNAUTHORIZED" }, kind: "unauthorized" },
  { error: new TypeError("Failed to fetch"), kind: "no-answer" },
  { error: { status: 0 }, kind: "no-answer" },
  { error: "401", kind: "no-answer" },
  { error: null, kind: "no-answer" },
])("the failure $error is $kind", ({ error, kind }) => expect(readFailure(error).kind).toBe(kind));
