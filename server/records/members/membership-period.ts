/*
 * Stores membership periods without their status, which depends on the day of asking, and works
 * out the last day that a period of a given plan kind covers.
 */
import type { InferOutput } from "valibot";
import type { membershipPeriodOutput } from "@/contracts/members/membership-periods";
import type { PlanKind } from "@/contracts/members/membership-plan-values";
import { addDays, type BusinessDate, dayOfLaterMonth } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";

export type MembershipPeriod = Omit<InferOutput<typeof membershipPeriodOutput>, "status">;

export const membershipPeriods = recordKind<MembershipPeriod>("membershipPeriods", {
  indexes: ["memberId"],
  feeds: { membershipPeriod: "id", member: "memberId" },
});

const MONTHS: Readonly<Record<PlanKind, number>> = { monthly: 1, quarterly: 3, half_yearly: 6, yearly: 12 };

/** The day before the next period would start. */
export function lastValidDateOf(startDate: BusinessDate, planKind: PlanKind, anchorDay: number): BusinessDate {
  // The result is inclusive: quarterly from 2026-03-15 with anchor day 15 leads to 2026-06-15, so
  // the last valid day is 2026-06-14.
  return addDays(dayOfLaterMonth(startDate, MONTHS[planKind], anchorDay), -1);
}
