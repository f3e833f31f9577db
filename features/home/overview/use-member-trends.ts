/*
 * Reads a gym's member trends over a fixed span of months, again whenever the gym changes.
 */
import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { MEMBER_TRENDS_MONTHS } from "./growth-rules";

export function useMemberTrends(businessId: string) {
  return useOnlineQuery(() => gymApi(businessId).gymSummary.memberTrends({ months: MEMBER_TRENDS_MONTHS }), [businessId]);
}
