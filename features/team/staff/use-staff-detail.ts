import { gymApi } from "@/api/gym-api";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** Read again on every return: the permissions page changes what stands here. */
export function useStaffDetail(businessId: string) {
  const query = useOnlineQuery(() => readStaffDetail(businessId), [businessId]);
  useFocusReload(query.reload);
  return query;
}

export type StaffDetailData = Awaited<ReturnType<typeof readStaffDetail>>;

async function readStaffDetail(businessId: string) {
  const api = gymApi(businessId);
  const [list, branchAdmin, measurement, announcement] = await Promise.all([
    api.teamStaff.list(),
    api.branches.manage(),
    api.measurementPermissions.list(),
    api.announcements.permissions(),
  ]);
  return { list, branchAdmin, measurement, announcement };
}
