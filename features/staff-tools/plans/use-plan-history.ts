import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { sortHistory } from "./membership-plan-rules";

/** The prices that a plan has had, the newest first. */
export function usePlanHistory(businessId: string, planId: string) {
  return useOnlineQuery(async () => sortHistory((await gymApi(businessId).membershipPlans.planHistory({ planId })).entries), [businessId, planId]);
}
