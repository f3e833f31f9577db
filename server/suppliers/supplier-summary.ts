/*
 * Answers one request with the gym's supplier and claim money figures, in a single currency. Each
 * list is first cut to what the caller may read; payouts, reimbursements and returns are then cut
 * to the range and branch. The currency is picked from that spending, so it has to be settled
 * before any total is made. The per-record answers for bills, credits and claims are worked out
 * elsewhere and only summed here.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { SUPPLIER_FINANCE_CATEGORIES, type SupplierFinanceCategory } from "@/contracts/suppliers/supplier-values";
import { readable, readsRegister } from "@/server/finance/finance-registers";
import {
  claimReimbursements,
  expenseClaims,
  moneyTime,
  supplierBills,
  supplierCreditReturns,
  supplierPayouts,
  type VerifiedMoney,
} from "@/server/records/suppliers";
import { businessDateAt } from "@/server/store/business-dates";
import { sumOf, totalOf } from "@/server/store/sums";
import { billAnswer, claimAnswer, creditOf, type SupplierProcedures, supplierPermissions } from "./supplier-answers";

/**
 * Spending and returns are those of the range and branch; what is owed, credited and claimed stands as of now. All of it at the
 * branches that the caller may read.
 */
export const supplierSummary: SupplierProcedures["summary"] = {
  // Either register opens the summary, so a caller may hold just one of them; that is why each
  // list below passes through `readable` under its own register's name.
  allow: (call) => readsRegister(call, "suppliers") || readsRegister(call, "claims"),
  run: (call, { from, to, branchId = null, currency: asked = null }) => {
    const { records, gym, now, today } = call;
    // The day is the gym's own and both ends count. In Kolkata, money moved at 18:31 UTC on 10
    // March belongs to 11 March, so a range ending on the 10th leaves it out.
    const inRange = (money: VerifiedMoney & { branchId: string }) => {
      const date = businessDateAt(moneyTime(money), gym.timezone);
      return date >= from && date <= to && (branchId === null || money.branchId === branchId);
    };
    // Kept apart from the ranged list because credits are worked out from every readable payout:
    // one paid before `from` may still have credit left.
    const allPayouts = readable(call, "suppliers", records.all(supplierPayouts));
    const payouts = allPayouts.filter(inRange);
    const reimbursements = readable(call, "claims", records.all(claimReimbursements)).filter(inRange);
    const returns = readable(call, "suppliers", records.all(supplierCreditReturns)).filter(inRange);
    // A payout or reimbursement takes its category from the bill or claim it paid, and counts as
    // "other" when that record is not found.
    const spent = [
      ...payouts.map((payout) => ({ ...payout, category: records.get(supplierBills, payout.billId)?.category ?? ("other" as const) })),
      ...reimbursements.map((paid) => ({ ...paid, category: records.get(expenseClaims, paid.claimId)?.category ?? ("other" as const) })),
    ];

    const currencies = [...new Set(spent.map(({ currency }) => currency))];
    // With no currency asked for, spending in USD alone is shown in USD, while spending in USD and
    // INR, or none at all, falls back to the gym's currency.
    const onlyOne = currencies.length === 1 ? currencies[0] : undefined;
    // Amounts of several currencies are never added up.
    const currency = asked ?? onlyOne ?? (gym.currency as CurrencyCode);
    const ofCurrency = <T extends { currency: CurrencyCode }>(rows: readonly T[]) => rows.filter((row) => row.currency === currency);

    const bills = ofCurrency(readable(call, "suppliers", records.all(supplierBills))).map((bill) => billAnswer(records, bill));
    const credits = ofCurrency(allPayouts).map((payout) => creditOf(records, payout));
    const claims = ofCurrency(readable(call, "claims", records.all(expenseClaims))).map((claim) => claimAnswer(records, claim));
    const totalMinor = totalOf(ofCurrency(spent));
    const returnsMinor = totalOf(ofCurrency(returns));
    // `byCurrency` is built from the unfiltered spending, so it also shows the currencies that the
    // other totals leave out. Net spend goes below zero when more came back in the range than was
    // spent: 1000 spent and 1500 returned gives -500.
    return {
      generatedAt: now,
      businessDate: today,
      scope: { from, to, branchId, currency },
      spend: {
        totalMinor,
        supplierPayoutMinor: totalOf(ofCurrency(payouts)),
        reimbursementMinor: totalOf(ofCurrency(reimbursements)),
        byCategory: byCategory(ofCurrency(spent)),
        byCurrency: currencies.map((code) => ({ currency: code, amountMinor: totalOf(spent.filter((row) => row.currency === code)) })),
      },
      returnsMinor,
      netSpendMinor: totalMinor - returnsMinor,
      obligations: {
        awaitingBillCount: bills.filter(({ status }) => status === "awaiting_bill").length,
        billedOutstandingMinor: sumOf(bills, ({ outstandingAmountMinor }) => outstandingAmountMinor),
        disputedOpenMinor: sumOf(bills, ({ disputedOpenAmountMinor }) => disputedOpenAmountMinor),
        reminderEligibleMinor: sumOf(bills, ({ reminderEligibleAmountMinor }) => reminderEligibleAmountMinor),
      },
      credit: {
        remainingMinor: sumOf(credits, ({ remaining }) => remaining),
        appliedMinor: sumOf(credits, ({ applied }) => applied),
        writtenOffMinor: sumOf(credits, ({ writtenOff }) => writtenOff),
      },
      claims: {
        outstandingMinor: sumOf(claims, ({ outstandingAmountMinor }) => outstandingAmountMinor),
        reimbursedMinor: sumOf(claims, ({ reimbursedAmountMinor }) => reimbursedAmountMinor),
      },
      permissions: supplierPermissions(call),
    };
  },
};

/** The highest first. */
function byCategory(spent: readonly { category: SupplierFinanceCategory; amountMinor: number }[]) {
  // Mapping makes a new array, so sorting it in place leaves the shared category list as it was.
  // Equal amounts keep the order of that list.
  return SUPPLIER_FINANCE_CATEGORIES.map((category) => ({ category, amountMinor: totalOf(spent.filter((row) => row.category === category)) }))
    .filter(({ amountMinor }) => amountMinor > 0)
    .sort((a, b) => b.amountMinor - a.amountMinor);
}
