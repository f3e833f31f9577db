/*
 * Turns what staff enter about a missed visit into the request for the server, and narrows the
 * branches they can pick. Nothing is kept between calls: today, the time zone and the clock are
 * handed in. The builder runs the validator, which checks the fields first and converts date and
 * time to an instant only when they pass, so an input exists only in a ready result. The way back,
 * from an instant to the date and time of the form, serves to reopen a recording that was left
 * unconfirmed.
 */
import { newRequestKey } from "@/api/request-key";
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { businessDateOf, daysBetween, formatBusinessDate, shiftDate } from "@/data/local/business-date";
import { businessLocalInstant, parseMissedVisitTime, type WallClock, wallClockAt } from "@/data/local/wall-clock";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";

/** The values of the form, as typed and chosen. */
export type MissedVisitDraft = { branchId: string; date: string; time: string; reason: string };

/** What the server says about the staff member's right to record missed visits. */
export type MissedVisitContext = { canRecordRetrospective: boolean; retrospectiveBusinessWide: boolean; retrospectiveBranchIds: readonly string[] };

export type BranchChoice = { id: string; name: string };

export const missedVisitWindowDays = 7;
export const missedVisitReasonLimit = REASON_MAX_LENGTH;

export const missedVisitCopy = {
  branch: "Choose a branch to record this missed visit.",
  date: "Choose a date within the past 7 days.",
  dateFuture: "Choose today or an earlier date.",
  time: "Enter the arrival time as HH:MM, 24-hour.",
  timeFuture: "The arrival time cannot be in the future. Check the time and try again.",
  reason: "Enter a reason of up to 500 characters.",
};

/**
 * For a fresh attempt only: the hook sends a held attempt again under the key it already has.
 */
export function newMissedVisitRequestKey(): string {
  return newRequestKey("retro");
}

/** Fails for a time zone that the phone does not know: hand in "UTC" for one. */
export function missedVisitToday(now: Date, timeZone: string): string {
  return businessDateOf(now, timeZone);
}

/** Today and the seven days before it. */
export function missedVisitDateOptions(today: string): { date: string; label: string }[] {
  // One more than the window, because today counts as well: a window of 7 gives eight entries, 0
  // to 7 days ago, the same range that errorOfDate accepts.
  return Array.from({ length: missedVisitWindowDays + 1 }, (_, daysAgo) => {
    const date = shiftDate(today, -daysAgo);
    // Only 0 and 1 find a word. From 2 on the lookup is undefined and the formatted date takes
    // over.
    return { date, label: ["Today", "Yesterday"][daysAgo] ?? formatBusinessDate(date) };
  });
}

export type MissedVisitErrors = Partial<Record<keyof MissedVisitDraft, string>>;
type InvalidMissedVisit = { kind: "invalid"; errors: MissedVisitErrors };

/**
 * `today` has to be the business day of `now` in `timezone`. The hook takes both from one clock
 * reading, so they cannot fall on either side of midnight.
 */
type DraftFacts = { draft: MissedVisitDraft; today: string; timezone: string; now: Date };

/** Finds every field error at once; the instant is looked at only when there is none. */
export function validateMissedVisitDraft({ draft, today, timezone, now }: DraftFacts): { kind: "ready"; arrivedAt: string } | InvalidMissedVisit {
  const time = parseMissedVisitTime(draft.time);
  // Trimmed before it is measured: blanks alone count as no reason, and blanks around the text do
  // not use up the limit.
  const reason = draft.reason.trim();
  const dateError = errorOfDate(draft.date.trim(), today);
  // Spreading false or null adds no key, so the object holds failed fields only. The key count
  // below relies on that.
  const errors: MissedVisitErrors = {
    ...(!draft.branchId.trim() && { branchId: missedVisitCopy.branch }),
    ...(dateError && { date: dateError }),
    ...(!time.ok && { time: time.error }),
    ...((!reason || reason.length > missedVisitReasonLimit) && { reason: missedVisitCopy.reason }),
  };
  if (Object.keys(errors).length > 0) return { kind: "invalid", errors };

  // A date and a time that each pass can still give no instant together. That is shown at the time
  // field.
  const arrivedAt = arrivalOf(draft, timezone);
  if (!arrivedAt) return { kind: "invalid", errors: { time: missedVisitCopy.time } };
  // The date check lets today through whatever the hour, so a later hour of today is caught here:
  // 18:00 entered at 17:00 is refused. An arrival at exactly `now` passes.
  if (Date.parse(arrivedAt) > now.getTime()) return { kind: "invalid", errors: { time: missedVisitCopy.timeFuture } };
  return { kind: "ready", arrivedAt };
}

function errorOfDate(date: string, today: string): string | null {
  if (!isRealCalendarDate(date)) return missedVisitCopy.date;
  const daysAgo = daysBetween(date, today);
  // Negated so that a NaN day count is refused too. With `daysAgo < 0` it would slip through both
  // comparisons and count as valid.
  if (!(daysAgo >= 0)) return missedVisitCopy.dateFuture;
  // Seven days ago is still accepted, eight is not.
  return daysAgo > missedVisitWindowDays ? missedVisitCopy.date : null;
}

/** What is sent to the server. */
export type MissedVisitInput = {
  memberId: string;
  branchId: string;
  expectedAssignmentId: string;
  arrivedAt: string;
  reason: string;
  requestKey: string;
};

type InputFacts = DraftFacts & Pick<MissedVisitInput, "memberId" | "expectedAssignmentId" | "requestKey">;

export function buildMissedVisitInput({
  memberId,
  expectedAssignmentId,
  requestKey,
  ...facts
}: InputFacts): { kind: "ready"; arrivedAt: string; reason: string; input: MissedVisitInput } | InvalidMissedVisit {
  const checked = validateMissedVisitDraft(facts);
  if (checked.kind === "invalid") return checked;
  const { arrivedAt } = checked;
  // The validator hands back the arrival only, so branch and reason are trimmed again here, to
  // send the same text that was checked.
  const branchId = facts.draft.branchId.trim();
  const reason = facts.draft.reason.trim();
  return { kind: "ready", arrivedAt, reason, input: { memberId, branchId, expectedAssignmentId, arrivedAt, reason, requestKey } };
}

/** An arrival as the form shows it; nothing for a text that is no instant. */
export function missedVisitArrivalDraft(instant: string, timeZone: string): WallClock | null {
  const instantMs = Date.parse(instant);
  return Number.isNaN(instantMs) ? null : wallClockAt(instantMs, timeZone);
}

/** The instant of a draft's date and time; nothing when they are none. */
export function arrivalOf({ date, time }: Pick<MissedVisitDraft, "date" | "time">, timeZone: string): string | null {
  // A throw from the conversion becomes null, so callers have one kind of failure to handle.
  try {
    return businessLocalInstant(date.trim(), time, timeZone);
  } catch {
    return null;
  }
}

export function canRecordMissedVisit(context: MissedVisitContext): boolean {
  // The right alone is not enough: it must hold for the whole business or for at least one listed
  // branch.
  return context.canRecordRetrospective && (context.retrospectiveBusinessWide || context.retrospectiveBranchIds.length > 0);
}

export function missedVisitBranchOptions(branches: readonly BranchChoice[], context: MissedVisitContext): BranchChoice[] {
  // With the business-wide right the list of ids is not consulted. The copy keeps id and name
  // only, whatever else the given branches carry.
  return branches.filter(({ id }) => context.retrospectiveBusinessWide || context.retrospectiveBranchIds.includes(id)).map(({ id, name }) => ({ id, name }));
}

export function missedVisitDefaultBranch(branches: readonly BranchChoice[], current = ""): string {
  return defaultBranchChoice(branches, current);
}
