import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** The member with exactly this number; a search also finds names and phone numbers that begin with it. */
export function useReportedMember(businessId: string, memberNumber: string) {
  const { data } = useOnlineQuery(() => requireBusinessApi(businessId).members.search({ query: memberNumber }), [businessId, memberNumber]);
  return data?.members.find((member) => member.memberNumber === memberNumber) ?? null;
}
