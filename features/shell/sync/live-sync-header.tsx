import { useIsFocused, useRouter } from "expo-router";
import { useEffect, useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { noteOutdated } from "@/api/saves";
import { consumeDataResetLoss } from "@/data/local/scopes/scope-wipes";
import { useOutboxCounts } from "@/data/outbox/use-outbox";
import { loadFrontDesk } from "@/features/frame/load-screens";
import { isInForeground, subscribeForeground } from "@/platform/device/application-state";
import type { StaffSyncState } from "./staff-sync";
import { SyncBar } from "./sync-bar";
import { isResetTold } from "./sync-line";

type LiveSyncHeaderProps = {
  accountId: string | null | undefined;
  businessId: string | null | undefined;
  /** Of `useStaffSync`, which the screen calls for the same gym. */
  sync: StaffSyncState;
};

/** Says how the gym's copy on this phone stands. What ends the session or the access is the live area's matter. */
export function LiveSyncHeader({ accountId, businessId, sync }: LiveSyncHeaderProps) {
  const router = useRouter();
  const counts = useOutboxCounts(accountId, businessId);

  const isFilled = Boolean(sync.snapshot?.hasSnapshot) && !sync.syncing;
  useEffect(() => {
    if (isFilled) void loadFrontDesk();
  }, [isFilled]);

  const isFocused = useIsFocused();
  const isInFront = useSyncExternalStore(subscribeForeground, isInForeground);
  // Only what stood before somebody's eyes goes off the record: the next start says it again otherwise.
  const isLossTold = isResetTold(sync) && isFocused && isInFront;
  useEffect(() => {
    if (isLossTold && accountId && businessId) consumeDataResetLoss({ accountId, businessId }, accountId);
  }, [isLossTold, accountId, businessId]);

  if (!accountId || !businessId) return null;
  // The list has this header too, and must not open itself once more.
  const openNeedsAttention = () => router.navigate({ pathname: "/staff/live/needs-attention", params: { businessId } });
  const syncNow = () => {
    // What stands below doesn't wait for the pull, which may take long or fail.
    noteOutdated(performance.now());
    sync.refresh();
  };
  // Its place is kept, so that nothing below jumps when the bar appears.
  return (
    <View style={styles.place}>
      <SyncBar
        status={sync.status}
        snapshot={sync.snapshot}
        pending={counts?.pending}
        needsAttention={counts?.needsAttention}
        resetLoss={sync.resetLoss}
        onSync={syncNow}
        syncing={sync.syncing}
        onNeedsAttention={counts && counts.needsAttention > 0 ? openNeedsAttention : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({ place: { minHeight: 46 } });
