/*
 * Turns one spending answer into the figures and sentences that the panels print, each for a
 * single currency. Totals and the two month-based notes go through monthsIn and sum, while the
 * category functions filter byCategory themselves. Rows leave negative amounts out, so the note
 * functions tell where that happened and give null when there is nothing to tell. Nothing is kept
 * between calls and the summary is left unchanged.
 */
import type { CategoryRow } from "@/features/finance/kit/figures/category-rows";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { SpendingSummary } from "./spending-year";

/**
 * Partial types a lookup as possibly undefined, so a reader of this table or of DETAILS has to
 * supply a fallback for an unlisted category.
 */
const CATEGORIES: Partial<Record<string, string>> = {
  cash: "Cash expenses",
  salary: "Salaries",
  equipment: "Equipment",
  maintenance: "Maintenance",
  gym_subscription: "Gym subscriptions",
  water: "Water",
  electricity: "Electricity",
  cleaning: "Cleaning",
  other: "Other supplier spend",
};

const DETAILS: Partial<Record<string, string>> = {
  cash: "Cash expenses, uncategorised in Tovrek",
  other: "Supplier advances and uncategorised spend",
};

/** Months that returned more than they spent count with their sign. */
export function spendingTotals(summary: SpendingSummary, currency: string) {
  const months = monthsIn(summary, currency);
  const inMinor = sum(months.map(({ moneyInMinor }) => moneyInMinor));
  const outMinor = sum(months.map(({ moneyOutMinor }) => moneyOutMinor));
  // Net comes from the two sums, not from the months' own netMinor. Out of -55,000 and 23,000 is
  // -32,000, so with 1,000 in the net is 33,000.
  return { inMinor, outMinor, netMinor: inMinor - outMinor };
}

/** The largest first; what was returned on balance has no row. */
export function spendingCategories(summary: SpendingSummary, currency: string): CategoryRow[] {
  // The filter makes a new array, so the in-place sort does not reorder summary.byCategory. Equal
  // amounts are ordered by category key, not by label.
  return summary.byCategory
    .filter((row) => row.currency === currency && row.amountMinor > 0)
    .sort((a, b) => b.amountMinor - a.amountMinor || a.category.localeCompare(b.category))
    .map(({ category, amountMinor }) => ({
      key: category,
      label: spendingCategoryLabel(category),
      amountMinor,
      detail: DETAILS[category] ?? "Supplier payouts and reimbursements",
    }));
}

export function spendingCategoryLabel(category: string): string {
  // An unlisted category such as "laundry" shows its raw key.
  return CATEGORIES[category] ?? category;
}

export function hasOtherCurrencySpending({ months, byCategory }: SpendingSummary, currency: string): boolean {
  // Compared with zero instead of tested for being positive, so a foreign refund counts too, while
  // a foreign month of zeros does not.
  return (
    months.some((month) => month.currency !== currency && (month.moneyInMinor !== 0 || month.moneyOutMinor !== 0)) ||
    byCategory.some((row) => row.currency !== currency && row.amountMinor !== 0)
  );
}

/** The sign is written by hand: script engines differ in theirs. */
export function formatSpendingMoney(amountMinor: number, currency: string): string {
  // Zero gets no sign. The formatter receives the absolute value, so it has no minus of its own to
  // add.
  const sign = amountMinor > 0 ? "+" : amountMinor < 0 ? "-" : "";
  return sign + formatMinorCurrency(Math.abs(amountMinor), currency);
}

/** Why the category list has no cash, or less than the total. */
export function spendingCashReturnNote(summary: SpendingSummary, currency: string): string | null {
  const months = monthsIn(summary, currency);
  // The amount is negated to state the return as a gain: -50,000 prints as +₹500.00.
  const returned = months
    .filter(({ cashExpenseMinor }) => cashExpenseMinor < 0)
    .map(({ month, cashExpenseMinor }) => `${month} (${formatSpendingMoney(-cashExpenseMinor, currency)} more returns than expenses)`);
  const total = sum(months.map(({ cashExpenseMinor }) => cashExpenseMinor));
  // A total below zero needs at least one month below zero, so the second clause does not occur
  // alone. Months of -50,000 and 60,000 give just the first.
  const clauses = [
    ...(returned.length > 0 ? [`net cash returned in ${returned.join(", ")}`] : []),
    ...(total < 0 ? [`returns exceeded expenses across the range by ${formatSpendingMoney(-total, currency)}`] : []),
  ].join("; ");
  if (!clauses) return null;
  return `${clauses.charAt(0).toUpperCase()}${clauses.slice(1)}; the category chart omits the negative cash slice while money out keeps it.`;
}

export function spendingSupplierRefundNote(summary: SpendingSummary, currency: string): string | null {
  // Equal payouts and returns are no refund. 10,000 paid against 15,000 returned is reported as
  // 5,000.
  const refunded = monthsIn(summary, currency)
    .filter(({ supplierPayoutMinor, supplierReturnMinor }) => supplierPayoutMinor < supplierReturnMinor)
    .map(({ month, supplierPayoutMinor, supplierReturnMinor }) => `${month}: ${formatSpendingMoney(supplierReturnMinor - supplierPayoutMinor, currency)}`);
  if (refunded.length === 0) return null;
  return `Supplier refunds exceeded payouts in ${refunded.join(", ")}; the money-out chart shows those payout bars as zero while money out keeps the refund.`;
}

export function spendingNegativeCategoryNote({ byCategory }: SpendingSummary, currency: string): string | null {
  const returned = byCategory
    .filter((row) => row.currency === currency && row.amountMinor < 0)
    .map(({ category, amountMinor }) => `${spendingCategoryLabel(category)} (${formatSpendingMoney(-amountMinor, currency)} net returned)`);
  if (returned.length === 0) return null;
  return `Refunds exceeded spend in ${returned.join(", ")}; the category list shows positive entries only while money out keeps the refund.`;
}

/**
 * These constants are read when a function above runs, after the module has loaded; a top-level
 * call placed above them would throw.
 */
const monthsIn = ({ months }: SpendingSummary, currency: string) => months.filter((month) => month.currency === currency);
/**
 * The initial 0 makes an empty list total zero, where reduce would otherwise throw.
 */
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);
