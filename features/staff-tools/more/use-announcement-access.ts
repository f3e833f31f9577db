import { gymApi } from "@/api/gym-api";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";

/** False as long as the server has not said yes, and again after a read that failed. */
export function useAnnouncementAccess(businessId: string): boolean {
  const access = useOnlineQuery(() => gymApi(businessId).announcements.access(), [businessId]);
  useScreenRefreshSlot({ reload: access.reload });
  return access.data?.canSend === true;
}
