/*
 * Turns opening balance totals into one line of text and counts the records behind them.
 */
import type { OpeningBalanceKind } from "@/contracts/payments/opening-balance-kinds";

type OpeningTotal = { kind: OpeningBalanceKind; currency: string; amountMinor: number; count: number };

/**
 * The order here is the order in the line. A kind without totals adds nothing to it.
 */
const WORDS: readonly [kind: OpeningBalanceKind, words: string][] = [
  ["member_due", "member dues (owed to the gym)"],
  ["supplier_due", "supplier dues (owed by the gym)"],
  ["member_advance", "member advances (held by the gym)"],
  ["supplier_advance", "advances paid to suppliers"],
];

/** One line of all balances; neither dues and advances nor two currencies are ever added up. */
export function openingBalanceFigures(totals: readonly OpeningTotal[], formatMoney: (amountMinor: number, currency: string) => string): string {
  const figures = WORDS.flatMap(([kind, words]) => {
    const sums = new Map<string, number>();
    for (const total of totals) {
      // Totals of the same kind and currency become one sum: INR 100 and INR 50 give INR 150,
      // while USD keeps its own entry.
      if (total.kind === kind) sums.set(total.currency, (sums.get(total.currency) ?? 0) + total.amountMinor);
    }
    return Array.from(sums, ([currency, amountMinor]) => `${formatMoney(amountMinor, currency)} ${words}`);
  });
  return figures.join(" · ");
}

/**
 * Adds the counts across kinds and currencies; 0 for an empty list.
 */
export function openingBalanceRecordCount(totals: readonly OpeningTotal[]): number {
  return totals.reduce((records, { count }) => records + count, 0);
}
