import type { ApiClient } from "@/api/staff-api";
import { formatMinorCurrency, formatNumber } from "@/ui/text/money-format";
import type { FinanceReadScope } from "./money-access";

export type InvoiceAnswer = Awaited<ReturnType<ApiClient["membershipInvoices"]["list"]>>;
export type QueueAnswer = Awaited<ReturnType<ApiClient["membershipPayments"]["queue"]>>;

type Amount = { currency: string; amountMinor: number };
type Owed = { outstandingByCurrency: readonly Pick<InvoiceAnswer["outstandingByCurrency"][number], "currency" | "outstandingAmountMinor" | "invoiceCount">[] };
type Reported = { reports: readonly Pick<QueueAnswer["reports"][number], "currency" | "remainingAmountMinor">[] };
type Collected = { access: { payments: boolean }; rows: readonly (Amount & { metric: string })[] };

/** The money that the overview tells of; null until it is read. */
export type MoneyAnswers = { invoices: Owed | null; queue: Reported | null; collections: Collected | null };

/** Money of a usual length: rows made of it are as high as those that are still to come. */
export const USUAL_MONEY: MoneyAnswers = {
  invoices: { outstandingByCurrency: [{ currency: "INR", outstandingAmountMinor: 8_000_000, invoiceCount: 500 }] },
  queue: { reports: [{ currency: "INR", remainingAmountMinor: 3_000_000 }] },
  collections: { access: { payments: true }, rows: [] },
};

/** What members owe. `empty`: nothing is outstanding, whether or not invoices were issued. */
export function outstandingMoneyCard({ outstandingByCurrency }: Owed, scope: FinanceReadScope) {
  const issued = outstandingByCurrency.reduce((sum, { invoiceCount }) => sum + invoiceCount, 0);
  const empty = outstandingByCurrency.every(({ outstandingAmountMinor }) => outstandingAmountMinor <= 0);
  const amounts = outstandingByCurrency.map(({ outstandingAmountMinor, currency }) => formatMinorCurrency(outstandingAmountMinor, currency)).join(" · ");
  const noInvoices = scope === "all" ? "No invoices issued yet" : "No invoices issued yet for the branches you can view";
  return {
    value: empty && issued === 0 ? noInvoices : amounts,
    detail: `Issued amounts less payments confirmed in Tovrek, across ${formatNumber(issued)} issued ${issued === 1 ? "invoice" : "invoices"}. Pending reports do not reduce a balance.`,
    empty,
  };
}

/** What the desk reported and nobody has confirmed yet. */
export function paymentReportsMoneyCard({ reports }: Reported, scope: FinanceReadScope) {
  const amounts = amountsByCurrency(reports.map(({ currency, remainingAmountMinor }) => ({ currency, amountMinor: remainingAmountMinor })));
  const isLimited = scope !== "all" && scope !== "none";
  const empty = reports.length === 0;
  const noneWaiting = scope === "all" ? "None waiting for this gym." : "None waiting for the branches you can view.";
  return {
    label: isLimited ? "Payments to confirm for the branches you can view; other branches are excluded" : "Payments to confirm",
    detail: empty
      ? noneWaiting
      : `${amounts} remaining across pending or partly confirmed reports. These are reports, not debts, and they do not prove money reached the gym.`,
    empty,
  };
}

/** The day's confirmed money; null for who may not read payments. */
export function collectedToday(report: Collected | null): string | null {
  if (!report?.access.payments) return null;
  return amountsByCurrency(report.rows.filter(({ metric }) => metric === "collected")) || "No collections yet";
}

/** Currencies in the order in which they first occur. */
function amountsByCurrency(amounts: readonly Amount[]): string {
  const totals = new Map<string, number>();
  for (const { currency, amountMinor } of amounts) totals.set(currency, (totals.get(currency) ?? 0) + amountMinor);
  return Array.from(totals, ([currency, total]) => formatMinorCurrency(total, currency)).join(" · ");
}
