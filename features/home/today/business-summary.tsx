/*
 * Lays out one gym's desk: the action tiles, the sync header, and below them the caller's children
 * and the branch's day. A single sync state from useStaffSync feeds the header, the branch day,
 * the pull to refresh and the reload on focus, so all of them speak of the same cycle. The
 * children and the branch day share one NewestSummaryProvider, which lets figures fetched by
 * either reach the other.
 */
import { useRouter } from "expo-router";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { useStaffSync } from "@/features/shell/sync/staff-sync";
import { ActionTile } from "@/ui/blocks/action-tile";
import { Panel } from "@/ui/blocks/panel";
import { StatusChip } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { Note } from "@/ui/text/note";
import { useIsLargeText } from "@/ui/text/text-scale";
import { spacingTokens } from "@/ui/theme/tokens";
import { BranchToday } from "./branch-today";
import { NewestSummaryProvider } from "./newest-summary";

type BusinessSummaryProps = {
  businessId: string;
  businessName: string;
  staffRole: string;
  accountId: string | null;
  /** Stands above the branch's day. */
  children?: ReactNode;
};

/** One gym's desk. Its sync header makes this gym the one that is kept in step. */
export function BusinessSummary({ businessId, businessName, staffRole, accountId, children }: BusinessSummaryProps) {
  const router = useRouter();
  const sync = useStaffSync(accountId, businessId);
  const isLargeText = useIsLargeText();
  // Returns the promise of the cycle, which the focus reload receives; the pull slot drops it with
  // void.
  const resync = () => sync.refreshAsync();
  // The pull indicator does not wait for the cycle; the sync bar shows it.
  useScreenRefreshSlot({ reload: () => void resync() });
  useFocusReload(resync);

  // Just the exact role "owner" counts. A role such as "manager" gets the "Staff" chip and "Find a
  // member" as its first tile.
  const isOwner = staffRole === "owner";
  // Two tiles of 46% fit on a line with room for a gap. With large text the later style wins, and
  // each tile asks for the whole line.
  const action = [styles.action, isLargeText && styles.wholeLine];
  // Every route opened from here takes the gym from these params, so a new tile has to pass them
  // too.
  const params = { businessId };
  // Shared by the first tile and the "Members" tile: "Check in" and "Find a member" both begin at
  // the member list and differ in wording and icon alone.
  const openMembers = () => router.push({ pathname: "/staff/live/members", params });
  return (
    <>
      <Panel title={businessName}>
        <View style={styles.head}>
          <StatusChip label={isOwner ? "Owner" : "Staff"} tone={isOwner ? "info" : "neutral"} />
          <Note text="Today" />
        </View>
        <WrapRow>
          <ActionTile
            primary
            icon={isOwner ? "log-in-outline" : "search-outline"}
            label={isOwner ? "Check in" : "Find a member"}
            onPress={openMembers}
            style={action}
          />
          <ActionTile icon="people-outline" label="Members" onPress={openMembers} style={action} />
          <ActionTile icon="qr-code-outline" label="QR display" onPress={() => router.push({ pathname: "/staff/live/display", params })} style={action} />
          <ActionTile icon="card-outline" label="Payment" onPress={() => router.push({ pathname: "/staff/live/payments/record", params })} style={action} />
        </WrapRow>
      </Panel>
      <LiveSyncHeader accountId={accountId} businessId={businessId} sync={sync} />
      <NewestSummaryProvider>
        {children}
        <BranchToday businessId={businessId} accountId={accountId} sync={sync} />
      </NewestSummaryProvider>
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: spacingTokens.sm },
  action: { flexBasis: "46%", minHeight: 82 },
  wholeLine: { flexBasis: "100%" },
});
