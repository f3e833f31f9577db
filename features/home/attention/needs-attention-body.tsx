import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import { untilPaused } from "@/data/local/retry-pause";
import type { Scope } from "@/data/local/scope-store";
import { pullNow } from "@/data/local/sync-engine";
import { triggerOutboxReplay } from "@/data/outbox/outbox-db";
import { useBannerRoom } from "@/features/frame/banner-place";
import { BottomBar } from "@/features/frame/bottom-bar";
import { TextPanel } from "@/features/frame/text-panel";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { VirtualList } from "@/ui/blocks/virtual-list";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { PullRefreshControl } from "@/ui/loading/pull-refresh-control";
import { runRefreshTasks } from "@/ui/loading/refresh-tasks";
import { usePullToRefresh } from "@/ui/loading/screen-refresh";
import { spacingTokens } from "@/ui/theme/tokens";
import { AttentionHeading, attentionColumnStyle } from "./attention-column";
import { AttentionPanel } from "./attention-panel";
import { RefusedCard } from "./refused-card";
import { useMemberNames } from "./use-member-names";
import { useRefusedSaves } from "./use-refused-saves";

/** The day's follow-ups, then one card for each refused save. */
export function NeedsAttentionBody({ accountId, businessId }: Scope) {
  const router = useRouter();
  const scope = { accountId, businessId };
  const saves = useRefusedSaves(scope);
  const { refused, busyId, confirmingId, actionError, refresh } = saves;
  const memberNameOf = useMemberNames(scope, refused);
  useFocusReload(refresh);
  const { refreshing, onRefresh } = usePullToRefresh(() =>
    runRefreshTasks([() => triggerOutboxReplay(scope), () => untilPaused(scope, pullNow(scope)), refresh]),
  );

  const header = (
    <View style={styles.part}>
      <AttentionHeading />
      <AttentionPanel businessId={businessId} />
      <LiveSyncHeader accountId={accountId} businessId={businessId} />
      <StatusLine tone="danger" message={actionError} />
      {saves.isUnreadable ? (
        <TextPanel title="Unsent saves could not be read" text="Saves may still be waiting on this phone.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      ) : null}
      {saves.isAllClear ? <TextPanel title="All clear" text="Nothing needs attention. Queued saves send on their own when this phone is online." /> : null}
    </View>
  );
  return (
    <>
      <VirtualList
        data={refused}
        keyExtractor={({ id }) => id}
        extraData={`${busyId} ${confirmingId}`}
        renderItem={({ item }) => (
          <View style={styles.card}>
            <RefusedCard
              key={item.id}
              item={item}
              memberName={memberNameOf(item)}
              busy={item.id === busyId}
              busyAny={busyId !== null}
              confirming={item.id === confirmingId}
              onRetry={() => saves.retry(item)}
              onDiscard={() => saves.discard(item)}
              onConfirmDiscard={() => saves.setConfirmingId(item.id)}
              onKeep={() => saves.setConfirmingId(null)}
            />
          </View>
        )}
        ListHeaderComponent={header}
        refreshControl={<PullRefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
        contentContainerStyle={{ ...attentionColumnStyle, gap: 0, paddingBottom: spacingTokens.lg + useBannerRoom() }}
      />
      <BottomBar>
        <ActionButton label="Back to live staff home" variant="quiet" onPress={() => router.dismissTo("/staff/live")} />
      </BottomBar>
    </>
  );
}

const styles = StyleSheet.create({
  part: { gap: spacingTokens.md },
  card: { paddingTop: spacingTokens.md },
});
