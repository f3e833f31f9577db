/*
 * Gathers four answers about one gym into a single online query. They are requested side by side,
 * so the wait is that of the slowest.
 */
import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";

export function useStaffDetail(businessId: string) {
  return useOnlineQuery(() => readStaffDetail(businessId), [businessId]);
}

export type StaffDetailData = Awaited<ReturnType<typeof readStaffDetail>>;

async function readStaffDetail(businessId: string) {
  const api = gymApi(businessId);
  // One failed request rejects the whole read, so no part arrives without the others.
  const [list, branchAdmin, measurement, announcement] = await Promise.all([
    api.teamStaff.list(),
    api.branches.manage(),
    api.measurementPermissions.list(),
    api.announcements.permissions(),
  ]);
  return { list, branchAdmin, measurement, announcement };
}
