/*
 * Sets the money that a gym spent against the money that came in from members, by month and by
 * category. Cash movements, supplier payouts and returns, reimbursements and collections all
 * become entries, each dated in the gym's time zone and limited to what the caller may read. Both
 * tables are made from the same list of entries, so what went out agrees between them. Cash paid
 * to a supplier or for a claim exists in two records, and `cashExpenses` leaves out the part that
 * the other record covers.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { GymCall } from "@/server/calls/call";
import { cashMovements, effectiveAmount } from "@/server/records/cash";
import { claimReimbursements, expenseClaims, linkedAmount, moneyTime, supplierBills, supplierCreditReturns, supplierPayouts } from "@/server/records/suppliers";
import { type BusinessDate, businessDateAt } from "@/server/store/business-dates";
import { sumOf } from "@/server/store/sums";
import { collections } from "./collections";
import { readable } from "./finance-registers";

/**
 * These names are also the keys of the monthly sums. A supplier return is kept as a positive
 * amount and subtracted by whoever adds up, whereas cash that was returned is already negative
 * within `cashExpenseMinor`.
 */
type Source = "cashExpenseMinor" | "supplierPayoutMinor" | "supplierReturnMinor" | "reimbursementMinor" | "moneyInMinor";

/** Money that moved on one day. The category is null for money that came from members. */
type Entry = { source: Source; date: BusinessDate; currency: CurrencyCode; amountMinor: number; category: string | null };

/**
 * A `branchId` of null stands for all branches.
 */
type Asked = { from: BusinessDate; to: BusinessDate; branchId: string | null };

export function spendingSummary(call: GymCall, { from, to, branchId }: Asked) {
  // Dates are text with the year first, so they compare like days, with both ends included.
  const spent = [...cashExpenses(call, branchId), ...supplierMoney(call, branchId)].filter(({ date }) => from <= date && date <= to);
  // Collections are picked by the range already. Payments without a known day of arrival are not
  // among them, so they are missing from the money in.
  const entries = [...spent, ...moneyIn(call, { from, to, branchId })];
  return { months: monthRows(entries), byCategory: categoryRows(entries) };
}

function monthRows(entries: readonly Entry[]) {
  // "2031-04-02" falls under "2031-04". A month with two currencies gives two rows.
  const months = [...Map.groupBy(entries, ({ date, currency }) => `${date.slice(0, 7)}/${currency}`)].sort(([a], [b]) => (a < b ? -1 : 1));
  return months.map(([, group]) => {
    const { date, currency } = group[0] as Entry;
    // Starting from 0 gives each row all five sums, even where a month has no entry of that
    // source.
    const sums = { cashExpenseMinor: 0, supplierPayoutMinor: 0, supplierReturnMinor: 0, reimbursementMinor: 0, moneyInMinor: 0 };
    for (const { source, amountMinor } of group) sums[source] += amountMinor;
    // For example 800 in cash + 5,400 to suppliers - 2,000 returned + 300 reimbursed = 4,500.
    // Returns lower the spending and do not count as money in.
    const moneyOutMinor = sums.cashExpenseMinor + sums.supplierPayoutMinor - sums.supplierReturnMinor + sums.reimbursementMinor;
    return { month: date.slice(0, 7), currency, ...sums, moneyOutMinor, netMinor: sums.moneyInMinor - moneyOutMinor };
  });
}

/** What each category cost, less what came back; the highest first. */
function categoryRows(entries: readonly Entry[]) {
  // Money from members has no category and would otherwise be shown as a cost.
  const spent = entries.filter(({ category }) => category !== null);
  const rows = [...Map.groupBy(spent, ({ category, currency }) => `${category}/${currency}`).values()].map((group) => ({
    category: group[0]?.category ?? "other",
    currency: (group[0] as Entry).currency,
    amountMinor: sumOf(group, ({ source, amountMinor }) => (source === "supplierReturnMinor" ? -amountMinor : amountMinor)),
  }));
  // A category can fall below 0 if more came back in the range than was paid; it then stands at
  // the end.
  return rows.sort((a, b) => b.amountMinor - a.amountMinor);
}

/**
 * Gives a filter for rows; with null each row passes.
 */
const atBranch =
  (branchId: string | null) =>
  (row: { branchId: string }): boolean =>
    branchId === null || row.branchId === branchId;

/** What a supplier or a claim was paid from the drawer is counted there; here the rest. */
function cashExpenses(call: GymCall, branchId: string | null): Entry[] {
  const { records, gym } = call;
  // A movement whose whole amount is linked to payouts drops out here: 5,000 paid as 3,000 and
  // 2,000 to a supplier leaves no cash expense.
  const expenses = records
    .all(cashMovements)
    .filter(({ id, kind, amountMinor }) => (kind === "expense" || kind === "expense_return") && linkedAmount(records, id) !== amountMinor);
  return readable(call, "cash", expenses.filter(atBranch(branchId))).map((movement) => {
    // Only the rest counts: an expense of 700 with 400 linked to a payout leaves 300. One that was
    // corrected has an effective amount of 0.
    const amountMinor = effectiveAmount(movement) - linkedAmount(records, movement.id);
    return {
      source: "cashExpenseMinor",
      date: businessDateAt(movement.recordedAt, gym.timezone),
      currency: movement.currency,
      amountMinor: movement.kind === "expense" ? amountMinor : -amountMinor,
      category: "cash",
    };
  });
}

/** A payout without a bill is an advance, of no category of its own. */
function supplierMoney(call: GymCall, branchId: string | null): Entry[] {
  const { records, gym } = call;
  const isThere = atBranch(branchId);
  // A missing bill, or one that isn't found, falls under "other".
  const categoryOfBill = (billId: string | null | undefined) => records.get(supplierBills, billId)?.category ?? "other";
  const payouts = readable(call, "suppliers", records.all(supplierPayouts).filter(isThere));
  // A return takes its category from the bill of the payout that it gives back, so it lowers the
  // category that bore the cost.
  const returns = readable(call, "suppliers", records.all(supplierCreditReturns).filter(isThere));
  // Reimbursements have a register of their own; a caller with supplier rights alone gets none of
  // them.
  const reimbursements = readable(call, "claims", records.all(claimReimbursements).filter(isThere));
  // The three kinds of record differ only in how they find their category. The last step dates
  // them all alike.
  return [
    ...payouts.map((money) => ({ source: "supplierPayoutMinor" as const, money, category: categoryOfBill(money.billId) })),
    ...returns.map((money) => ({
      source: "supplierReturnMinor" as const,
      money,
      category: categoryOfBill(records.get(supplierPayouts, money.sourcePayoutId)?.billId),
    })),
    ...reimbursements.map((money) => ({
      source: "reimbursementMinor" as const,
      money,
      category: records.get(expenseClaims, money.claimId)?.category ?? "other",
    })),
  ].map(({ source, money, category }) => ({
    source,
    date: businessDateAt(moneyTime(money), gym.timezone),
    currency: money.currency,
    amountMinor: money.amountMinor,
    category,
  }));
}

function moneyIn(call: GymCall, { branchId, ...range }: Asked): Entry[] {
  // The branch of a collection is the one that received the money.
  return collections(call, range)
    .filter(atBranch(branchId))
    .map(({ date, currency, amountMinor }) => ({ source: "moneyInMinor", date, currency, amountMinor, category: null }));
}
