/*
 * Defines the shapes and HTTP declarations for a branch display that shows a changing check-in
 * code. Opening yields the display with its first token, and refreshing yields a later one.
 * Closing and reading the status return the display and the time window of its challenge, but no
 * token. After opening, the calls refer to the display by displayId.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, integer, lowerCasedUuid, uuidText } from "@/contracts/fields/fields";

/** The prefix and 32 bytes in URL-safe Base64. */
export const gymDisplayTokenSchema = v.pipe(v.string(), v.regex(/^tvkg1_[A-Za-z0-9_-]{43}$/, "malformed gym display token"));

/**
 * Covers closing by hand as well as causes outside the display itself, such as the opener signing
 * out, so a caller must expect a display to close unasked.
 */
export const gymDisplayCloseReasonSchema = v.picklist(["closed_by_staff", "opener_signed_out", "authority_lost", "branch_deactivated", "workspace_blocked"]);

/**
 * Only opening takes a requestKey; refresh and close name an existing display by its id.
 */
export const gymDisplayOpenInput = v.strictObject({ branchId: lowerCasedUuid, requestKey: clientRefSchema, expectedAssignmentId: lowerCasedUuid });

export const gymDisplayRefreshInput = v.strictObject({ displayId: lowerCasedUuid, expectedAssignmentId: lowerCasedUuid });

export const gymDisplayCloseInput = v.strictObject({ displayId: lowerCasedUuid, expectedAssignmentId: lowerCasedUuid });

export const gymDisplayStatusInput = v.strictObject({ displayId: lowerCasedUuid });

/**
 * The fields closedAt and closeReason are null together with no closing to report. The schema does
 * not tie them to status.
 */
export const gymDisplayOutput = v.object({
  displayId: uuidText,
  branchId: uuidText,
  branchName: v.string(),
  gymName: v.string(),
  status: v.picklist(["open", "closed"]),
  openedAt: instant,
  closedAt: v.nullable(instant),
  closeReason: v.nullable(gymDisplayCloseReasonSchema),
  /** The caller measures its own clock against it. */
  serverNow: instant,
});

/** An answer in which any of `token`, `issuedAt` and `expiresAt` is null carries no challenge. */
export const gymDisplayIssueOutput = v.object({
  display: gymDisplayOutput,
  token: v.nullable(gymDisplayTokenSchema),
  issuedAt: v.nullable(instant),
  expiresAt: v.nullable(instant),
  /** Counted from `issuedAt` in server time. */
  refreshAfterSeconds: integer,
});

/**
 * Leaves out the token on purpose of its shape: whoever reads the status sees when a challenge was
 * issued and expires, and whether it is live, but cannot show the code.
 */
export const gymDisplayStatusOutput = v.object({
  display: gymDisplayOutput,
  challenge: v.nullable(v.object({ issuedAt: instant, expiresAt: instant, live: v.boolean() })),
});

/**
 * Refreshing repeatedly is the normal course while a display is open, and the old and new
 * challenges overlap. Once the display has closed, refresh is refused, whereas close does not list
 * that refusal.
 */
export const gymDisplayContract = {
  open: declare({
    method: "POST",
    path: "/attendance/gym-display",
    successStatus: 201,
    summary: "Open a branch gym display with its first rotating challenge",
    input: gymDisplayOpenInput,
    output: gymDisplayIssueOutput,
    refuses: ["gym display already open", "invalid branch", "staff assignment changed", "this gym display has closed"],
  }),
  refresh: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/attendance/gym-display/refresh",
    successStatus: 201,
    summary: "Rotate the branch display challenge with overlap",
    input: gymDisplayRefreshInput,
    output: gymDisplayIssueOutput,
    refuses: ["gym display not found", "staff assignment changed", "this gym display has closed"],
  }),
  close: declare({
    method: "POST",
    path: "/attendance/gym-display/{displayId}/close",
    summary: "Close a branch gym display and revoke its challenges",
    input: gymDisplayCloseInput,
    output: gymDisplayStatusOutput,
    refuses: ["gym display not found", "staff assignment changed"],
  }),
  status: declare({
    method: "GET",
    path: "/attendance/gym-display/{displayId}",
    summary: "Read a branch gym display and its current challenge window",
    input: gymDisplayStatusInput,
    output: gymDisplayStatusOutput,
  }),
};
