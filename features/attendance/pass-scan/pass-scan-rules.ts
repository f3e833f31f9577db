/*
 * Holds the decisions behind scanning a pass: cleaning and checking the token, choosing between a
 * repeat and a new request, and turning failures and access states into words. A failure is first
 * read into a general kind and a reason; the reason then refines conflicts and invalid requests,
 * and a table covers the other kinds. The resulting kind is a key of the failure texts. Apart from
 * the new request key, results depend on the arguments alone.
 */
import type { InferOutput } from "valibot";
import { type FailureKind, readFailure } from "@/api/read-failure";
import { newRequestKey } from "@/api/request-key";
import type { attendanceEntitlementOutput } from "@/contracts/attendance/access-grants";
import type { RefusalOf } from "@/contracts/contract";
import { graceText } from "@/features/attendance/attendance-labels";
import { canRecordAttendance } from "@/features/frame/role-rights";

/**
 * Anchored at both ends and strict about case, so a link around a token or a prefix in capitals
 * does not match.
 */
export const passTokenPattern = /^tvkp1_[A-Za-z0-9_-]{43}$/;

/** One scan exactly as it is sent, and as it is sent again after a failure. */
export type PassScanIntent = { token: string; branchId: string; requestKey: string; expectedAssignmentId: string };

/** Scanners end with Enter. `trim` would cut more, and let through what is no token. iPhones make one dash of two typed hyphens. */
export function scanTokenInput(text: string): string {
  // Only blanks, tabs and line ends at the edges are cut. A no-break space stays, and the pattern
  // then refuses it. A long dash is never part of a token, so turning it into two hyphens cannot
  // damage a valid one.
  return text.replace(/^[ \t\r\n]+|[ \t\r\n]+$/g, "").replace(/—/g, "--");
}

export function scannedTokenLooksShaped(text: string): boolean {
  return passTokenPattern.test(scanTokenInput(text));
}

export function canUsePassScan(role: string): boolean {
  return canRecordAttendance(role);
}

type NextScan = { frozen: PassScanIntent | null; token: string; branchId: string; assignmentId: string };

/** The same pass at the same branch repeats the failed request, old staff assignment included. */
export function nextScanIntent({ frozen, token, branchId, assignmentId }: NextScan): PassScanIntent {
  // Returns the very same object, so key and assignment go out as they did the first time. Another
  // token or branch is a different scan and gets a key of its own.
  if (frozen && frozen.token === token && frozen.branchId === branchId) return frozen;
  return { token, branchId, requestKey: newRequestKey("pass-scan"), expectedAssignmentId: assignmentId };
}

export const passScanFailureCopy = {
  "pass-unavailable": "Pass not recognized. Ask the member to show the current pass and scan again.",
  "invalid-branch": "Choose a live branch of this gym before scanning.",
  invalid: "Tovrek did not accept this request.",
  "history-changed": "The pass changed in the meantime. Reload the panel, then try again with the current state.",
  "stale-key": "This request key was already answered, possibly by an earlier request that saved. Reload the panel before issuing another change.",
  "already-active": "This member already has an active pass. Reload the panel.",
  archived: "Archived members cannot receive pass changes. Restore the record first.",
  "assignment-changed": "Your staff assignment changed after this request was prepared.",
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot do this in this gym.",
  "rate-limited": "Too many pass requests. Wait a minute and try again.",
  server: "The pass scan could not complete this request. Try again.",
  network: "Tovrek could not be reached. Check your connection and try again.",
} as const;

/**
 * Taken from the texts, so a kind cannot exist without something to show for it.
 */
export type PassScanFailureKind = keyof typeof passScanFailureCopy;
type PassConflict = "history-changed" | "stale-key" | "already-active" | "archived" | "assignment-changed";

/** The first text that the reason contains decides. */
const CONFLICTS: readonly [words: string, kind: PassConflict][] = [
  ["pass history changed", "history-changed"],
  ["idempotency key", "stale-key"],
  ["an active member pass already exists", "already-active"],
  ["member is archived", "archived"],
  ["staff assignment changed", "assignment-changed"],
];

/**
 * Null means that the failure is no conflict at all. A conflict with an unlisted reason still gets
 * a kind, "history-changed".
 */
export function passConflict(error: unknown): PassConflict | null {
  const { kind, reason } = readFailure<RefusalOf<"attendanceVisits.scanPass">>(error);
  if (kind !== "conflict") return null;
  // The order of the list matters: "idempotency key already used; staff assignment changed"
  // contains two of the phrases and becomes "stale-key", whose entry comes first.
  return CONFLICTS.find(([words]) => reason.includes(words))?.[1] ?? "history-changed";
}

/**
 * The type demands an entry for each failure kind. The one for conflicts is there for
 * completeness, as `passConflict` answers those before the table is read.
 */
const KINDS: Record<FailureKind, PassScanFailureKind> = {
  "not-found": "pass-unavailable",
  invalid: "invalid",
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  conflict: "history-changed",
  "too-many": "rate-limited",
  server: "server",
  "no-answer": "network",
};

export function passScanFailure(error: unknown): PassScanFailureKind {
  const { kind, reason } = readFailure<RefusalOf<"attendanceVisits.scanPass">>(error);
  // Compares the whole reason, so "invalid branch id" remains plain "invalid". It must come before
  // the table, which cannot tell the two apart.
  if (kind === "invalid" && reason === "invalid branch") return "invalid-branch";
  return passConflict(error) ?? KINDS[kind];
}

/**
 * The intersection type guarantees that the `unavailable` text exists, so the fallback below is a
 * string for the compiler as well.
 */
const passEntitlementLabels: Record<string, string> & { unavailable: string } = {
  paid: "Paid membership",
  trial: "Free trial",
  grace: "Payment due — grace access. Please speak with reception before the deadline.",
  provisional: "Provisional access approved",
  expired: "Access expired",
  unknown: "Access evidence unknown",
  unavailable: "Access unavailable",
};

export function passEntitlementLabel({ state, paymentStatus }: Pick<InferOutput<typeof attendanceEntitlementOutput>, "state" | "paymentStatus">): string {
  // Sends nobody to reception, which may have the money already.
  if (state === "grace" && paymentStatus === "unknown") return `${graceText(paymentStatus)} — grace access.`;
  // A state without a label reads as unavailable, not as access.
  return passEntitlementLabels[state] ?? passEntitlementLabels.unavailable;
}

export const passBasisLabels = {
  covered: "Baseline: covered by membership or trial access",
  no_current_period: "Baseline: no current membership period",
  not_evaluated: "Baseline: not evaluated",
} as const;

/**
 * Expects a date that is already formatted; null stands for no expiry to show.
 */
export function basisExpiryLabel(formatted: string | null): string {
  return formatted === null ? "No access-expiry display" : `Access shown until ${formatted} (informational)`;
}
