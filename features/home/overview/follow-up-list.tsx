/*
 * Lists what needs attention today and keeps places for money rows that are still being read. It
 * builds the list twice with the same rules: once from the real facts, and once with usual amounts
 * of money in their place. The second list sets the order and says which rows could appear; the
 * first fills them. A row thus turns from place to figure without moving those below it.
 */
import type { ReactNode } from "react";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { type AttentionItem, attentionLabel, type FollowUpFacts, overviewAttentionItems } from "./attention-items";
import { FigurePlace, FigureRow, FigureRows } from "./figure-row";
import { USUAL_MONEY } from "./money-cards";
import type { OverviewLink } from "./overview-link";
import type { useMoneyReads } from "./use-money-reads";

type FollowUpListProps = {
  facts: FollowUpFacts;
  /** Money is read later than the rest: its rows have their places, and nothing is called clear before it is there. */
  money: Pick<ReturnType<typeof useMoneyReads>, "expected" | "isSettled">;
  onOpen: (link: OverviewLink) => void;
  /** Stands below an empty list. */
  children?: ReactNode;
};

/** What is to be done today, or that nothing is. */
export function FollowUpList({ facts, money: { expected, isSettled }, onOpen, children }: FollowUpListProps) {
  const items = overviewAttentionItems(facts);
  // Just the two money rows can be on their way. The others come from the summary, which is the
  // same in both lists, so they are found among the real items whenever the usual list has them.
  const isExpected = (id: AttentionItem["id"]) =>
    (id === "attention-payments" && expected.paymentReports) || (id === "attention-outstanding" && expected.outstanding);
  // An empty list alone is not enough: until the money is settled the caption shows "…", since a
  // payment may still turn up.
  const isClear = items.length === 0 && isSettled;
  return (
    <>
      <Note kind="caption" text={isClear ? "Nothing pending" : items.length === 0 ? "…" : `${items.length} ${items.length === 1 ? "item" : "items"}`} />
      <FigureRows>
        {overviewAttentionItems({ ...facts, ...USUAL_MONEY }).map((usual) => {
          // Matched by id and not by position, because the real list is shorter while money is
          // missing. With payments unread and two other items, the usual list may hold four rows
          // against two real ones.
          const item = items.find(({ id }) => id === usual.id);
          if (item) return <FollowUpRow key={usual.id} item={item} onOpen={onOpen} />;
          return isExpected(usual.id) ? <FigurePlace key={usual.id} label={attentionLabel(usual.id)} value={usual.count} detail={usual.sentence} /> : null;
        })}
      </FigureRows>
      {isClear ? <ThemedText kind="caption">All clear for today. New arrivals still appear in the visit log.</ThemedText> : null}
      {items.length === 0 ? children : null}
    </>
  );
}

/**
 * The link's label is not shown on the row but given as the hint of what a press does. A neutral
 * item takes the accent colour.
 */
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
