/*
 * Turns what staff type for a membership period into either a server request or one message per
 * field, and turns a failed recording into a sentence for the form. The form hook runs its entries
 * through periodIssueRequest on each submit, and compares periodEntryKey of the current entries
 * with the key stored beside a preview to tell whether that preview still counts.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { PERIOD_REASON_MAX_LENGTH, PLAN_KINDS, type PlanKind } from "@/contracts/members/membership-plan-values";

export type PeriodEntries = { planKind: string; startDate: string; reason: string };
export type PeriodErrors = { planKind?: string; startDate?: string; reason?: string };
export type PeriodRequest = { memberId: string; planKind: PlanKind; startDate?: string; reason?: string };

export const periodPlanKinds = PLAN_KINDS;

/**
 * The 200 is written out here while the check uses PERIOD_REASON_MAX_LENGTH, so both have to
 * change together.
 */
export const periodReasonCopy = "Enter a reason of 1 to 200 characters.";
export const periodReasonWithoutStartCopy = "Clear the reason, or enter the start date it explains.";
export const periodOverlapCopy = "This period overlaps an existing period. Check the dates and try another start.";
export const periodDatesMovedCopy = "The dates have changed since they were checked. Nothing was recorded: look at the new ones first.";
export const periodArchivedCopy = "Archived members cannot receive membership periods.";

export const canManagePeriods = (role: string | null) => role === "owner" || role === "admin";

/** What the server is asked for, or what is wrong with it. A start date needs a reason, and a reason a start date. */
export function periodIssueRequest(
  memberId: string,
  entries: PeriodEntries,
): { kind: "ready"; request: PeriodRequest } | { kind: "invalid"; errors: PeriodErrors } {
  const errors: PeriodErrors = {};
  const planKind = PLAN_KINDS.find((kind) => kind === entries.planKind);
  if (!planKind) errors.planKind = "Choose a plan: monthly, quarterly, half-yearly or yearly.";
  const typedDate = entries.startDate.trim();
  const reason = entries.reason.trim();
  const startDate = isStartDate(typedDate) ? typedDate : null;
  if (typedDate && !startDate) errors.startDate = "Enter the start as YYYY-MM-DD.";
  // A date that fails the check counts as no date here: "2031-13-01" with a reason puts an error
  // on both fields.
  if (!startDate && reason) errors.reason = periodReasonWithoutStartCopy;
  if (startDate && (reason.length < 1 || reason.length > PERIOD_REASON_MAX_LENGTH)) errors.reason = periodReasonCopy;
  // A missing plan has already left an error, but testing planKind itself is what narrows its type
  // for the request below.
  if (!planKind || Object.keys(errors).length > 0) return { kind: "invalid", errors };
  // Spreading null adds no keys, so a request carries both startDate and reason or neither. A
  // recording relies on that: without a startDate it asks for the dates again before it writes.
  return { kind: "ready", request: { memberId, planKind, ...(startDate && { startDate, reason }) } };
}

/** Names the values that a preview was computed for. */
export function periodEntryKey({ planKind, startDate, reason }: PeriodEntries): string {
  // Trimmed as in the request, so a stray space does not make a preview stale. A plan alone gives
  // "quarterly||".
  return [planKind, startDate.trim(), reason.trim()].join("|");
}

const NOT_RECORDED = "The membership period could not be recorded. Try again.";

const FAILURES: Record<FailureKind, string> = {
  conflict: periodOverlapCopy,
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot record membership periods in this gym.",
  invalid: "Check the values and try again.",
  "no-answer": "Tovrek could not be reached. Check your connection and try again.",
  "not-found": NOT_RECORDED,
  "too-many": NOT_RECORDED,
  server: NOT_RECORDED,
};

export function periodIssueFailureCopy(error: unknown): string {
  const { kind, reason } = readFailure(error);
  // The text goes before the kind, as the kind alone would give a more general sentence. It has to
  // match the server's wording.
  return reason.includes("member is archived") ? periodArchivedCopy : FAILURES[kind];
}

function isStartDate(text: string): boolean {
  const year = Number(text.slice(0, 4));
  // Both end years are allowed: 1900-01-01 passes, 2101-01-01 does not.
  return isRealCalendarDate(text) && year >= 1900 && year <= 2100;
}
