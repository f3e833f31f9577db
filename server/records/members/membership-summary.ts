/*
 * Derives a member's standing on a given day from their periods; nothing is stored. Each period is
 * first classed against the day, with both its ends included, and the summary then prefers a
 * current period to a scheduled one and a scheduled one to an ended one. The dates are compared as
 * text, which relies on the year-month-day form.
 */
import { EXPIRING_SOON_DAYS, type MembershipState } from "@/contracts/members/member-values";
import type { PlanKind } from "@/contracts/members/membership-plan-values";
import { addDays, type BusinessDate, daysBetween } from "@/server/store/business-dates";
import type { MembershipPeriod } from "./membership-period";

export type MembershipSummary = {
  state: MembershipState;
  expiringSoon: boolean;
  planKind: PlanKind | null;
  startDate: BusinessDate | null;
  lastValidDate: BusinessDate | null;
};

/** Whether a member has a membership on that day, and the period that says so. */
export function membershipOn(periods: readonly MembershipPeriod[], today: BusinessDate): MembershipSummary {
  const current = latestEnding(periods.filter((period) => periodStatusOn(period, today) === "current"));
  if (current) return summary("current", current, daysBetween(today, current.lastValidDate) <= EXPIRING_SOON_DAYS);
  // The filter makes a new array, so sorting it leaves the caller's periods in their order.
  const scheduled = periods.filter(({ startDate }) => startDate > today).sort((a, b) => (a.startDate < b.startDate ? -1 : 1))[0];
  if (scheduled) return summary("scheduled", scheduled);
  // Nothing is current or scheduled at this point, so whatever periods remain have ended.
  const ended = latestEnding(periods);
  return ended ? summary("ended", ended) : { state: "none", expiringSoon: false, planKind: null, startDate: null, lastValidDate: null };
}

export function periodStatusOn({ startDate, lastValidDate }: MembershipPeriod, today: BusinessDate): "scheduled" | "current" | "ended" {
  if (startDate > today) return "scheduled";
  return lastValidDate < today ? "ended" : "current";
}

/** The last day of a membership that goes on from that day without a break; null for whoever has none then. */
export function coveredUntil(periods: readonly MembershipPeriod[], day: BusinessDate): BusinessDate | null {
  // Looks again from the day after the period found, until a day is uncovered. With periods for
  // March and April, 10 March finds 31 March, then 1 April finds 30 April, then 1 May finds none
  // and 30 April stands. Each step moves past the period just used, so the recursion ends.
  const current = latestEnding(periods.filter((period) => periodStatusOn(period, day) === "current"));
  return current ? (coveredUntil(periods, addDays(current.lastValidDate, 1)) ?? current.lastValidDate) : null;
}

function summary(state: MembershipState, { planKind, startDate, lastValidDate }: MembershipPeriod, expiringSoon = false): MembershipSummary {
  return { state, expiringSoon, planKind, startDate, lastValidDate };
}

/** The period that lasts longest. */
export function latestEnding(periods: readonly MembershipPeriod[]): MembershipPeriod | undefined {
  return periods.reduce<MembershipPeriod | undefined>(
    (latest, period) => (latest && latest.lastValidDate >= period.lastValidDate ? latest : period),
    undefined,
  );
}
