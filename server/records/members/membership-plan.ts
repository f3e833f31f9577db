import type { InferOutput } from "valibot";
import type { PlanKind } from "@/contracts/members/membership-plan-values";
import type { membershipPlanPriceOutput } from "@/contracts/members/membership-plans";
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
export type PlanRevision = Omit<InferOutput<typeof membershipPlanPriceOutput>, "planKind" | "legacyDefault">;

export const membershipPlans = recordKind<MembershipPlan>("membershipPlans");
export const planRevisions = recordKind<PlanRevision>("planRevisions", { indexes: ["planId"] });
