/*
 * Lays out the attention screen for one account and gym, from the day's follow-ups down to the
 * saves that were refused. The refused saves, the held payment and the names on the cards come
 * from separate hooks that share the same scope. Each card hands its actions back to the hook of
 * refused saves, which also says which card is busy or awaits confirmation. The panel that says
 * all is clear needs both that hook and the held payment to have nothing.
 */
import { StyleSheet, View } from "react-native";
import type { Scope } from "@/data/local/scopes/scope-store";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { BackHome } from "@/features/frame/back-home";
import { Rows } from "@/features/frame/screen";
import { TextPanel } from "@/features/frame/text-panel";
import { HeldPaymentPanel } from "@/features/front-desk/payment/held-payment-panel";
import { useHeldPayment } from "@/features/front-desk/payment/use-held-payment";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { useStaffSync } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { InOrder } from "@/ui/loading/in-order";
import { runRefreshTasks } from "@/ui/loading/refresh-tasks";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { spacingTokens } from "@/ui/theme/tokens";
import { AttentionPanel } from "./attention-panel";
import { RefusedCard } from "./refused-card";
import { useNamesOfSaves } from "./use-names-of-saves";
import { useRefusedSaves } from "./use-refused-saves";

/** The day's follow-ups, then a payment that may not have been saved, and one card for each refused save. */
export function NeedsAttentionBody({ accountId, businessId }: Scope) {
  const scope = { accountId, businessId };
  const sync = useStaffSync(accountId, businessId);
  const saves = useRefusedSaves(scope);
  // busyId and confirmingId each name at most one save. They are not part of the refused items, so
  // the list gets both as extraData and redraws its cards when only these change. While one save
  // is busy, the other cards learn of it through busyAny.
  const { refused, busyId, confirmingId, problem, refresh, resend } = saves;
  // Null has a meaning of its own here: "All clear" waits for exactly null. Any other empty value
  // shows neither that panel nor the payment.
  const heldPayment = useHeldPayment(scope);
  const { memberNameOf, branchNameOf } = useNamesOfSaves(scope, refused);
  // Coming back to the screen reads the saves again but sends nothing.
  useFocusReload(refresh);
  // A refresh of the screen goes further than a return to it, as it also sends the saves again.
  useScreenRefreshSlot({ reload: () => runRefreshTasks([resend, refresh]) });
  return (
    <InOrder>
      <AttentionPanel businessId={businessId} />

      <LiveSyncHeader accountId={accountId} businessId={businessId} sync={sync} />
      <OutcomeLine tone="danger" message={problem} />
      {saves.isUnreadable ? (
        <TextPanel title="Unsent saves could not be read" text="Saves may still be waiting on this phone.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      ) : null}
      {heldPayment ? <HeldPaymentPanel businessId={businessId} payment={heldPayment} /> : null}
      {saves.isAllClear && heldPayment === null ? (
        <TextPanel title="All clear" text="Nothing needs attention. Queued saves send on their own when this phone is online." />
      ) : null}
      <Rows
        data={refused}
        keyExtractor={idOf}
        extraData={`${busyId} ${confirmingId}`}
        renderItem={({ item }) => (
          <View style={styles.card}>
            <RefusedCard
              key={item.id}
              item={item}
              memberName={memberNameOf(item)}
              branchName={branchNameOf(item)}
              busy={item.id === busyId}
              busyAny={busyId !== null}
              confirming={item.id === confirmingId}
              onRetry={() => saves.retry(item, memberNameOf(item))}
              onDiscard={() => saves.discard(item, memberNameOf(item))}
              onConfirmDiscard={() => saves.setConfirmingId(item.id)}
              onKeep={() => saves.setConfirmingId(null)}
            />
          </View>
        )}
      />
      <PinnedBar>
        <BackHome variant="quiet" />
      </PinnedBar>
    </InOrder>
  );
}

/**
 * Stands outside the component, so the list gets the same function at each render.
 */
const idOf = ({ id }: OutboxItem) => id;

/**
 * The space belongs to each card's wrapper, so an empty list adds none.
 */
const styles = StyleSheet.create({ card: { paddingTop: spacingTokens.md } });
