/*
 * Turns the day's summary and the money answers into a short list of things to follow up, each
 * with a count, a sentence and a link to the screen where it is dealt with. A kind with nothing to
 * do adds no item, so an empty list means that nothing is known to be pending. The items are
 * pushed in a fixed order, which is also the order on the screen. The functions keep no state, so
 * the same facts give the same list, and callers can run them on sample money as well.
 */
import type { ApiClient } from "@/api/staff-api";
import { formatNumber } from "@/ui/text/money-format";
import type { MoneyGate } from "./money-access";
import { type MoneyAnswers, outstandingMoneyCard, paymentReportsMoneyCard } from "./money-cards";
import type { OverviewLink } from "./overview-link";

type TodaySummary = Awaited<ReturnType<ApiClient["gymSummary"]["today"]>>;

/**
 * The keys are also the type of an item's id, so a new kind of item needs its label here before it
 * compiles.
 */
const LABELS = {
  "attention-payments": "Payments to confirm",
  "attention-expiring": "Expiring in 7 days",
  "attention-no-period": "No current period",
  "attention-outstanding": "Outstanding balances",
};

export type AttentionItem = {
  id: keyof typeof LABELS;
  tone: "neutral" | "warning";
  /**
   * Already formatted for display: a plain number for three of the kinds, an amount of money for
   * outstanding balances.
   */
  count: string;
  sentence: string;
  link: OverviewLink;
};

export function attentionLabel(id: AttentionItem["id"]): string {
  return LABELS[id];
}

/**
 * Asks for no more than the list uses, so that a caller can exchange the money answers and keep
 * the rest.
 */
export type FollowUpFacts = Pick<MoneyGate, "access" | "scopes"> &
  Pick<MoneyAnswers, "invoices" | "queue"> & {
    summary: { periods: Pick<TodaySummary["periods"], "expiringSoon" | "activeWithoutCurrentPeriod"> };
  };

/** What the gym should see to today, the money that waits for somebody first. */
export function overviewAttentionItems({ summary, invoices, queue, access, scopes }: FollowUpFacts): AttentionItem[] {
  const { expiringSoon, activeWithoutCurrentPeriod } = summary.periods;
  const items: AttentionItem[] = [];
  // The queue is null until it is read, so a missing item can mean "not known yet" as well as
  // "none waiting". Callers have to tell these apart themselves.
  if (access.paymentReports && queue && queue.reports.length > 0) {
    items.push({
      id: "attention-payments",
      tone: "neutral",
      count: formatNumber(queue.reports.length),
      sentence: firstSentence(paymentReportsMoneyCard(queue, scopes.paymentReports).detail),
      link: { kind: "finance", section: "payments", label: "Confirm payments" },
    });
  }
  if (expiringSoon > 0) {
    items.push({
      id: "attention-expiring",
      tone: "warning",
      count: formatNumber(expiringSoon),
      sentence: `${formatNumber(expiringSoon)} ${expiringSoon === 1 ? "membership ends" : "memberships end"} within the next 7 days.`,
      link: { kind: "members", membership: "expiring_soon", label: "Show expiring" },
    });
  }
  if (activeWithoutCurrentPeriod > 0) {
    items.push({
      id: "attention-no-period",
      tone: "neutral",
      count: formatNumber(activeWithoutCurrentPeriod),
      sentence: `${formatNumber(activeWithoutCurrentPeriod)} ${activeWithoutCurrentPeriod === 1 ? "member on roll has" : "members on roll have"} no current period`,
      link: { kind: "members", membership: "none", label: "Show without period" },
    });
  }
  // Null both without the right to see balances and before the invoices are read. The card counts
  // as empty when no currency has more than zero outstanding, so invoices that are paid in full
  // add no item.
  const balances = access.outstanding && invoices ? outstandingMoneyCard(invoices, scopes.outstanding) : null;
  if (balances && !balances.empty) {
    items.push({
      id: "attention-outstanding",
      tone: "neutral",
      count: balances.value,
      sentence: "Issued amounts less payments confirmed in Tovrek.",
      link: { kind: "finance", section: "invoices", label: "Open invoices" },
    });
  }
  return items;
}

/** Amounts hold full stops too, but none before a blank. */
export function firstSentence(detail: string): string {
  // Splitting at a full stop with a blank keeps an amount such as 1,200.50 whole. A detail of one
  // sentence has no such place and still ends in its own full stop, which is removed before one is
  // added, so "None waiting for this gym." comes out unchanged. A split gives at least one part
  // here, so the first is there even for an empty text.
  return `${detail.split(". ", 1)[0]!.replace(/\.$/, "")}.`;
}
