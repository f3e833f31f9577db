/*
 * Works out again, from the stored records, what should still be outstanding, and compares it with
 * what the owner-side lists and summaries show. The lists come first, because the drawers' details
 * need the ids of open sessions; then the settling records are read and grouped by what they
 * settle. The reads follow one another and form no single snapshot, so a write in between can show
 * up as a difference. The result has one line for each figure that disagrees or has fallen below
 * zero, and is empty when all agree.
 */
import { sumOf } from "@/server/store/sums";
import type { Clerk } from "./clerk";
import { YEAR } from "./compare-reports";
import type { GymServer } from "./gym-server";

/** A record that settles a part of something else. */
type Settling = { amountMinor: number; settledMinor?: number } & Record<string, unknown>;

/**
 * What the screens call outstanding is what was agreed less all that has settled it, nothing was settled beyond its amount, and
 * the suppliers' summary gives the sums.
 */
export async function compareBalances(server: GymServer, { api }: Clerk): Promise<string[]> {
  const [{ bills }, { credits }, { claims }, { invoices }, { sessions }, summary, { months }] = await Promise.all([
    api.supplierFinance.bills.list(),
    api.supplierFinance.credits.list(),
    api.supplierFinance.claims.list(),
    api.membershipInvoices.list(),
    api.cashSessions.list(),
    api.supplierFinance.summary({ ...YEAR, currency: "INR" }),
    api.financeReports.spendingSummary(YEAR),
  ]);
  const open = sessions.filter(({ state }) => state === "open");
  const drawers = await Promise.all(open.map(({ id: sessionId }) => api.cashSessions.detail({ sessionId })));
  // Records that lack the field gather under a null or undefined key, which no lookup by id
  // reaches.
  const settling = async (kind: string, field: string) => Map.groupBy(await server.records<Settling>(kind), (record) => record[field]);
  // Credit applications are grouped twice, since one application lowers two balances: 300 applied
  // takes 300 off the bill and 300 off the credit of its source payout.
  const [payouts, applied, spent, returned, writtenOff, reimbursed, allocated] = await Promise.all([
    settling("supplierPayouts", "billId"),
    settling("supplierCreditApplications", "billId"),
    settling("supplierCreditApplications", "sourcePayoutId"),
    settling("supplierCreditReturns", "sourcePayoutId"),
    settling("supplierWriteOffs", "sourcePayoutId"),
    settling("claimReimbursements", "claimId"),
    settling("paymentAllocations", "invoiceId"),
  ]);
  // A settledMinor of 0 counts as 0; only a missing one falls back to the full amount. A bill of
  // 1000 with a payout of 400 and an applied credit of 250 is left with 350.
  const settledOf = (id: string, ...by: Map<unknown, Settling[]>[]) =>
    sumOf(
      by.flatMap((records) => records.get(id) ?? []),
      ({ settledMinor, amountMinor }) => settledMinor ?? amountMinor,
    );

  const balances = [
    ...bills.map(({ id, effectiveAmountMinor, outstandingAmountMinor }) => ({
      of: `bill ${id}`,
      shown: outstandingAmountMinor ?? 0,
      due: effectiveAmountMinor === null ? 0 : effectiveAmountMinor - settledOf(id, payouts, applied),
    })),
    ...credits.map(({ sourcePayoutId: id, amountMinor, remainingAmountMinor }) => ({
      of: `credit ${id}`,
      shown: remainingAmountMinor,
      due: amountMinor - settledOf(id, spent, returned, writtenOff),
    })),
    ...claims.map(({ id, amountMinor, outstandingAmountMinor }) => ({
      of: `claim ${id}`,
      shown: outstandingAmountMinor,
      due: amountMinor - settledOf(id, reimbursed),
    })),
    ...invoices
      .filter(({ status }) => status === "active")
      .map(({ id, amountMinor, outstandingAmountMinor }) => ({
        of: `invoice ${id}`,
        shown: outstandingAmountMinor,
        due: amountMinor - settledOf(id, allocated),
      })),
    ...drawers
      .flatMap(({ deposits }) => deposits)
      .filter(({ state }) => state !== "corrected")
      .map((deposit) => ({
        of: `deposit ${deposit.removalMovementId}`,
        shown: deposit.outstandingAmountMinor,
        due: deposit.amountMinor - deposit.verifiedAmountMinor - deposit.returnedAmountMinor - deposit.discrepancyAmountMinor,
      })),
    { of: "the summary of bills", shown: summary.obligations.billedOutstandingMinor, due: sumOf(bills, (bill) => bill.outstandingAmountMinor) },
    { of: "the summary of credits", shown: summary.credit.remainingMinor, due: sumOf(credits, (credit) => credit.remainingAmountMinor) },
    { of: "the summary of claims", shown: summary.claims.outstandingMinor, due: sumOf(claims, (claim) => claim.outstandingAmountMinor) },
    { of: "the summary of spending", shown: summary.netSpendMinor, due: sumOf(months, (month) => month.moneyOutMinor - month.cashExpenseMinor) },
  ];
  // Equal figures are not enough: a bill of 1000 settled with 1050 comes to -50, and is reported
  // even if the screen shows -50 too.
  return balances.flatMap(({ of, shown, due }) => (shown === due && due >= 0 ? [] : `${of} shows ${shown}, but it comes to ${due}`));
}
