/*
 * Holds the rules for correcting a visit: which kinds are offered, how a typed draft becomes a
 * request, what a failed save means and how a preview reads. A draft goes through
 * buildCorrectionInput, which returns either the input to send or a message for the user. When a
 * save fails, the error is sorted into a kind, which picks the text and tells whether the
 * correction may have been applied after all. No state is kept here, and the request key comes
 * from the caller.
 */
import type { InferInput, InferOutput } from "valibot";
import { type FailureKind, readFailure } from "@/api/read-failure";
import type { visitCorrectionInput, visitCorrectionPreviewOutput } from "@/contracts/attendance/attendance-visits";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { formatDuration } from "@/data/local/business-date";
import { businessWallClockToIso, formatGymDateTime } from "./gym-wall-clock";

/**
 * These types follow the valibot schemas, so a change to the contract surfaces as type errors
 * here. InferInput is the shape before parsing, InferOutput the one after it.
 */
export type CorrectionInput = InferInput<typeof visitCorrectionInput>;
export type CorrectionPreview = InferOutput<typeof visitCorrectionPreviewOutput>;
export type CorrectionKind = CorrectionInput["kind"];

/**
 * needsTime has to agree with buildCorrectionInput, which tests the kinds by name: a kind marked
 * false here but not named there would still be refused without a valid date and time.
 */
export const correctionKinds: readonly { id: CorrectionKind; label: string; detail: string; needsTime: boolean }[] = [
  { id: "arrival", label: "Correct arrival time", detail: "Moves the arrival on the same business date.", needsTime: true },
  { id: "checkout_set", label: "Set check-out", detail: "Records the check-out time the desk missed.", needsTime: true },
  { id: "checkout_remove", label: "Remove check-out", detail: "Reopens a visit that was checked out by mistake.", needsTime: false },
  { id: "invalidate", label: "Invalidate visit", detail: "Marks a mistaken visit invalid; it no longer counts.", needsTime: false },
];

export const defaultCorrectionKind: CorrectionKind = "invalidate";
export const correctionReasonLimit = REASON_MAX_LENGTH;

/** A correction as typed and chosen; date and time are those of the gym's clock. */
export type CorrectionDraft = { kind: CorrectionKind; reason: string; date: string; time: string };

/**
 * Without the right to correct arrivals just that one kind drops out, so the default kind is
 * offered either way.
 */
export function offeredCorrectionKinds(canCorrectArrival: boolean) {
  return correctionKinds.filter(({ id }) => canCorrectArrival || id !== "arrival");
}

/**
 * Takes any string; one that is no known kind needs no time.
 */
export function correctionKindNeedsTime(kind: string): boolean {
  return correctionKinds.some(({ id, needsTime }) => id === kind && needsTime);
}

type RequestFacts = {
  draft: CorrectionDraft;
  memberId: string;
  visitId: string;
  expectedAssignmentId: string;
  requestKey: string;
  timezone: string;
};

/**
 * The draft and the timezone are taken out by name, so the rest, the three ids and the request
 * key, goes into the input as it is.
 */
export function buildCorrectionInput({ draft, timezone, ...visit }: RequestFacts): { ok: true; input: CorrectionInput } | { ok: false; message: string } {
  const reason = draft.reason.trim();
  // Checked before the time, so a draft with both wrong reports the reason first. A reason of
  // spaces alone counts as empty.
  if (!reason) return { ok: false, message: "Add a reason for this correction." };
  // Only visits without a correction are offered one.
  const common = { ...visit, reason, expectedRevisionId: null };
  const { kind } = draft;
  // Returns before the date and time are looked at, so leftovers in those fields can neither block
  // these two kinds nor be sent with them.
  if (kind === "checkout_remove" || kind === "invalidate") return { ok: true, input: { ...common, kind } };
  // For example, 2026-11-16 and 09:30 in Asia/Kolkata become 2026-11-16T04:00:00.000Z; null stands
  // for a date, time or zone that does not work out.
  const instant = businessWallClockToIso(draft.date, draft.time, timezone);
  if (!instant) return { ok: false, message: "Enter a valid date and time in the gym's timezone." };
  return { ok: true, input: kind === "arrival" ? { ...common, kind, correctedArrivedAt: instant } : { ...common, kind, correctedCheckedOutAt: instant } };
}

/** "ambiguous" alone leaves open whether the correction was saved. */
export type CorrectionFailureKind = "unauthorized" | "forbidden" | "notFound" | "conflict" | "invalid" | "ambiguous";

export const ambiguousCorrectionCopy = "We could not confirm whether the correction was saved. Retry sends the same request, so it cannot apply twice.";

export const correctionFailureCopy: Record<CorrectionFailureKind, string> = {
  unauthorized: "Your staff session has ended. Sign in again to continue.",
  forbidden: "You don't have permission to correct this visit.",
  notFound: "That visit or member was not found in this gym.",
  invalid: "The correction was not accepted. Check the fields.",
  conflict: "This visit changed since it was loaded. Refresh the arrivals log and try again.",
  ambiguous: ambiguousCorrectionCopy,
};

/**
 * "too-many" joins the definite kinds by way of "invalid", so no attempt is held after it. The two
 * that map to "ambiguous" are those where the correction may have gone through.
 */
const KINDS: Record<FailureKind, CorrectionFailureKind> = {
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  "not-found": "notFound",
  conflict: "conflict",
  invalid: "invalid",
  "too-many": "invalid",
  "no-answer": "ambiguous",
  server: "ambiguous",
};

export function classifyCorrectionFailure(error: unknown): CorrectionFailureKind {
  return KINDS[readFailure(error).kind];
}

/**
 * correctionAttemptAfterFailure builds on this: a definite failure leaves nothing to hold, an
 * ambiguous one keeps the input so that the same request can go out again.
 */
export function isDefiniteCorrectionFailure(kind: CorrectionFailureKind): boolean {
  return kind !== "ambiguous";
}

/** What the visit would be, and what that does to the day. */
export function previewSummaryLines({ effective, effect }: Pick<CorrectionPreview, "effective" | "effect">, timezone: string): string[] {
  // Without a check-out the visit reads "Open". The duration is compared with null, so one of 0
  // seconds is still formatted and not shown as a dash.
  const { arrivedAt, checkedOutAt, durationSeconds, invalid } = effective;
  return [
    `Arrival: ${formatGymDateTime(arrivedAt, timezone)}`,
    `Check-out: ${checkedOutAt ? formatGymDateTime(checkedOutAt, timezone) : "Open"}`,
    `Duration: ${durationSeconds === null ? "—" : formatDuration(durationSeconds)}`,
    ...(invalid ? ["This visit will no longer count."] : []),
    arrivalsLine(effect.visitCountDelta),
  ];
}

function arrivalsLine(delta: number): string {
  if (delta === 0) return "Arrivals for the day stay the same.";
  // A negative number brings its own sign, so a plus alone is added: 2 gives "+2 arrivals for the
  // day.", -1 gives "-1 arrival for the day."
  return `${delta > 0 ? "+" : ""}${delta} ${Math.abs(delta) === 1 ? "arrival" : "arrivals"} for the day.`;
}
