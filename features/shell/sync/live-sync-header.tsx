import { useRouter } from "expo-router";
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { useOutboxCounts } from "@/data/outbox/hooks";
import { loadFrontDesk } from "@/features/frame/load-screens";
import { type StaffSyncState, useStaffSync } from "./staff-sync";
import { SyncBar } from "./sync-bar";

type LiveSyncHeaderProps = {
  accountId: string | null | undefined;
  businessId: string | null | undefined;
  /** Hears of every change of the sync state. Keep its identity, or each drawing calls it again. */
  onSync?: (state: StaffSyncState) => void;
};

/** Keeps the gym's copy on this phone in step while it is shown, and says how it stands. What ends the session or the access is the live area's matter. */
export function LiveSyncHeader({ accountId, businessId, onSync }: LiveSyncHeaderProps) {
  const router = useRouter();
  const sync = useStaffSync(accountId, businessId);
  const counts = useOutboxCounts(accountId, businessId);
  useEffect(() => onSync?.(sync), [sync, onSync]);

  const isFilled = Boolean(sync.snapshot?.hasSnapshot) && !sync.syncing;
  useEffect(() => {
    if (isFilled) void loadFrontDesk();
  }, [isFilled]);

  if (!accountId || !businessId) return null;
  // The list has this header too, and must not open itself once more.
  const openNeedsAttention = () => router.navigate({ pathname: "/staff/live/needs-attention", params: { businessId } });
  // Its place is kept, so that nothing below jumps when the bar appears.
  return (
    <View style={styles.place}>
      <SyncBar
        status={sync.status}
        snapshot={sync.snapshot}
        pending={counts?.pending}
        needsAttention={counts?.needsAttention}
        resetLoss={sync.resetLoss}
        onSync={sync.refresh}
        syncing={sync.syncing}
        onNeedsAttention={counts && counts.needsAttention > 0 ? openNeedsAttention : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({ place: { minHeight: 46 } });
