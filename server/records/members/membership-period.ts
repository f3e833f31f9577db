import type { MembershipPlanScope, PlanKind } from "@/contracts/members/membership-plan-lists";
import { addDays, type BusinessDate, dayOfLaterMonth } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";

export type MembershipPeriod = {
  id: string;
  memberId: string;
  planKind: PlanKind;
  startDate: BusinessDate;
  lastValidDate: BusinessDate;
  /** The day of the month to which the dates return after a shorter month. */
  anchorDay: number;
  reason: string | null;
  createdAt: string;
  planRevisionId: string | null;
  planLabel: string | null;
  branchScope: MembershipPlanScope;
  scopeHomeBranchId: string | null;
  scopeBranchIds: readonly string[];
};

export const membershipPeriods = recordKind<MembershipPeriod>("membershipPeriods", {
  indexes: ["memberId"],
  feeds: { membershipPeriod: "id", member: "memberId" },
});

const MONTHS: Readonly<Record<PlanKind, number>> = { monthly: 1, quarterly: 3, half_yearly: 6, yearly: 12 };

/** The day before the next period would start. */
export function lastValidDateOf(startDate: BusinessDate, planKind: PlanKind, anchorDay: number): BusinessDate {
  return addDays(dayOfLaterMonth(startDate, MONTHS[planKind], anchorDay), -1);
}
