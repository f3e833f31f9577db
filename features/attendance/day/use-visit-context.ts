import type { ApiClient } from "@/api/staff-api";
import { learnGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** What the staff member may do with visits, and the gym's date, which is the one in UTC until the gym's zone is known. */
export function useVisitContext(api: ApiClient, businessId: string) {
  const read = async () => {
    const own = await api.attendanceVisits.context();
    learnGymTimeZone(businessId, own.businessTimezone);
    return own;
  };
  const context = useOnlineQuery(read, [businessId]);
  const today = useBusinessToday(context.data?.businessTimezone ?? "UTC");
  return { context, today };
}
