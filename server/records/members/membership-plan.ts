import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { MembershipPlanScope, PlanKind } from "@/contracts/members/membership-plan-lists";
import { recordKind } from "@/server/store/record-kind";

export type MembershipPlan = {
  id: string;
  planKind: PlanKind;
  /** Each duration has one plan from the start, without a price until it gets its first revision. */
  legacyDefault: boolean;
  /** The name until the first revision gives one. */
  firstLabel: string;
  createdAt: string;
};

/** What a plan was from one moment on; the latest revision holds. A period names the revision by which it was recorded. */
export type PlanRevision = {
  id: string;
  planId: string;
  label: string;
  offered: boolean;
  priceMinor: number;
  currency: CurrencyCode;
  scope: MembershipPlanScope;
  branchIds: readonly string[];
  reason: string | null;
  createdAt: string;
};

export const membershipPlans = recordKind<MembershipPlan>("membershipPlans");
export const planRevisions = recordKind<PlanRevision>("planRevisions", { indexes: ["planId"] });
