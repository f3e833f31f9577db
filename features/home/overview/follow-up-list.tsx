import { StyleSheet, View } from "react-native";
import { ThemedText } from "@/ui/text/themed-text";
import { ATTENTION_IDS, type AttentionItem, attentionLabel } from "./attention-items";
import { FigureRow, TALL_ROW } from "./figure-row";
import type { OverviewLink } from "./overview-link";
import type { useMoneyReads } from "./use-money-reads";

type FollowUpListProps = {
  items: readonly AttentionItem[];
  /** Money is read later than the rest: its rows have their places, and nothing is called clear before it is there. */
  money: Pick<ReturnType<typeof useMoneyReads>, "expected" | "isSettled">;
  onOpen: (link: OverviewLink) => void;
};

/** What is to be done today, or that nothing is. */
export function FollowUpList({ items, money: { expected, isSettled }, onOpen }: FollowUpListProps) {
  const isExpected = (id: AttentionItem["id"]) =>
    (id === "attention-payments" && expected.paymentReports) || (id === "attention-outstanding" && expected.outstanding);
  const isClear = items.length === 0 && isSettled;
  return (
    <>
      <ThemedText kind="caption" tone="muted">
        {isClear ? "Nothing pending" : items.length === 0 ? "…" : `${items.length} ${items.length === 1 ? "item" : "items"}`}
      </ThemedText>
      <View>
        {ATTENTION_IDS.map((id) => {
          const item = items.find((one) => one.id === id);
          if (item) return <FollowUpRow key={id} item={item} onOpen={onOpen} />;
          return isExpected(id) ? <View key={id} style={styles.place} /> : null;
        })}
      </View>
      {isClear ? <ThemedText kind="caption">All clear for today. New arrivals still appear in the visit log.</ThemedText> : null}
    </>
  );
}

function FollowUpRow({ item: { id, tone, count, sentence, link }, onOpen }: { item: AttentionItem; onOpen: (link: OverviewLink) => void }) {
  return (
    <FigureRow
      label={attentionLabel(id)}
      value={count}
      tone={tone === "warning" ? "warning" : "accent"}
      detail={sentence}
      hint={link.label}
      onPress={() => onOpen(link)}
    />
  );
}

const styles = StyleSheet.create({ place: { minHeight: TALL_ROW } });
