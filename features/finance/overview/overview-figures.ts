import { type CurrencyTotal, totalByCurrency } from "@/features/finance/kit/figures/total-by-currency";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { formatMinorCurrency } from "@/ui/text/money-format";

type Report = { access: { payments: boolean }; rows: readonly ReportRow[]; waiting: readonly WaitingPayment[] };
type ReportRow = { metric: string; method: string | null; currency: string; amountMinor: number };
type WaitingPayment = { currency: string; remainingAmountMinor: number };

export type OverviewFigures = {
  /** Each currency by itself; zero in the gym's own when nothing came in. Null for staff who may not see it. */
  collected: string | null;
  /** A currency in which nothing waits has no figure, not a zero. */
  pending: CurrencyTotal[];
  outstanding: CurrencyTotal[];
  /** In the gym's currency, the largest first. */
  byMethod: ReturnType<typeof collectedByMethod>;
};

export function readOverviewFigures({ access, rows, waiting }: Report, currency: string): OverviewFigures {
  const collected = totalByCurrency(rows, ["collected"]).map((total) => formatMinorCurrency(total.amountMinor, total.currency));
  return {
    collected: access.payments ? collected.join(" · ") || formatMinorCurrency(0, currency) : null,
    pending: totalByCurrency(waiting.map(({ currency, remainingAmountMinor }) => ({ currency, amountMinor: remainingAmountMinor }))),
    outstanding: totalByCurrency(rows, ["outstanding_current"]),
    byMethod: collectedByMethod(rows, currency),
  };
}

/** What was collected in one currency by each method, the largest first. */
export function collectedByMethod(rows: readonly ReportRow[], currency: string): { label: string; amountMinor: number }[] {
  const byMethod = new Map<string, number>();
  for (const row of rows) {
    if (row.metric !== "collected" || row.currency !== currency) continue;
    const label = moneyMethodLabel(row.method);
    byMethod.set(label, (byMethod.get(label) ?? 0) + row.amountMinor);
  }
  return Array.from(byMethod, ([label, amountMinor]) => ({ label, amountMinor })).sort((a, b) => b.amountMinor - a.amountMinor);
}
