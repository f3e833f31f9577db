import { StyleSheet, View } from "react-native";
import { textOf } from "@/api/fields-of";
import { outboxKindLabel } from "@/data/outbox/kinds/offline-kinds";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { nextStepCopy } from "./next-step";

type RefusedCardProps = {
  item: OutboxItem;
  /** Null until it is read, and for one whom this phone does not know. */
  memberName: string | null;
  /** Null too for a save without a branch. */
  branchName: string | null;
  /** This save is being sent again or discarded. */
  busy: boolean;
  /** This or another one is. */
  busyAny: boolean;
  /** Staff are asked whether to discard it. */
  confirming: boolean;
  onRetry: () => void;
  onDiscard: () => void;
  onConfirmDiscard: () => void;
  onKeep: () => void;
};

/** One refused save: what it was, why it was refused, and the two ways to settle it. */
export function RefusedCard({ item, memberName, branchName, busy, busyAny, confirming, onRetry, onDiscard, onConfirmDiscard, onKeep }: RefusedCardProps) {
  const nextStep = nextStepCopy(item);
  return (
    <Panel title={outboxKindLabel(item.kind)} info={INFO}>
      <Note text={describeSave(item)} />
      <Row label="Member" value={memberName ?? "—"} />
      {branchName ? <Row label="Branch" value={branchName} /> : null}
      {detailsOf(item).map(([label, value]) => (
        <Row key={label} label={label} value={value} />
      ))}
      <View>
        <ThemedText kind="label" strong tone="muted">
          Server reason
        </ThemedText>
        <ThemedText kind="body">{item.lastError || "Not recorded"}</ThemedText>
      </View>
      <Row label="Attempts" value={String(item.attempts)} />
      {nextStep ? <ThemedText kind="label">{nextStep}</ThemedText> : null}
      <Revealed when={confirming}>
        {confirming ? (
          <ThemedText kind="label" aria-live="polite">
            Discard this save? It is removed from this phone and never sent.
          </ThemedText>
        ) : null}
        {/* Side by side, so that a second tap on "Discard…" cannot land on the button that discards. */}
        <WrapRow style={styles.actions}>
          <Share>
            {confirming ? (
              <ActionButton label={busy ? "Discarding…" : "Discard this save"} disabled={busyAny} onPress={onDiscard} />
            ) : (
              <ActionButton label={busy ? "Retrying…" : "Retry same save"} disabled={busyAny} onPress={onRetry} />
            )}
          </Share>
          <Share>
            {confirming ? (
              <ActionButton label="Keep it" variant="quiet" disabled={busyAny} onPress={onKeep} />
            ) : (
              <ActionButton label="Discard…" variant="quiet" disabled={busyAny} onPress={onConfirmDiscard} />
            )}
          </Share>
        </WrapRow>
      </Revealed>
    </Panel>
  );
}

const INFO = ["Retrying resends the same save — nothing is recorded twice.", "Discarding removes it from this phone and it is never sent."];

/** Whom it was for and when it was made. */
function describeSave({ kind, payload, occurredAt }: OutboxItem): string {
  const { memberDisplayName: name, memberId } = payload;
  const unnamed = isLocalOptimisticId(memberId) || typeof memberId !== "string" ? outboxKindLabel(kind) : `Member ${memberId.slice(0, 8)}…`;
  return `${typeof name === "string" && name ? name : unnamed} · ${occurredAt ? formatDateTime(occurredAt) : "unknown time"}`;
}

/** What nobody could enter again without reading it. */
function detailsOf({ payload }: OutboxItem): [label: string, value: string][] {
  const { amountMinor, currency, reportedMoneyAt, reportedExternalReference, phone, email, reason } = payload;
  const details = {
    "Reported amount": typeof amountMinor === "number" ? formatMinorCurrency(amountMinor, textOf(currency) || undefined) : "",
    "Money sent": reportedMoneyAt ? formatDateTime(textOf(reportedMoneyAt)) : "",
    Reference: textOf(reportedExternalReference),
    "Mobile number": textOf(phone),
    Email: textOf(email),
    Reason: textOf(reason),
  };
  return Object.entries(details).filter(([, value]) => value);
}

const styles = StyleSheet.create({
  // As in a sheet, the main action stands at the right.
  actions: { flexDirection: "row-reverse" },
});
