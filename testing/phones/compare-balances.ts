import { sumOf } from "@/server/store/sums";
import type { Clerk } from "./clerk";
import type { GymServer } from "./gym-server";

/** A record that settles a part of something else. */
type Settling = { amountMinor: number; settledMinor?: number } & Record<string, unknown>;

/** What the screens call outstanding is what was agreed less all that has settled it, and nothing was settled beyond its amount. */
export async function compareBalances(server: GymServer, { api }: Clerk): Promise<string[]> {
  const [{ bills }, { credits }, { claims }, { invoices }, { sessions }] = await Promise.all([
    api.supplierFinance.bills.list(),
    api.supplierFinance.credits.list(),
    api.supplierFinance.claims.list(),
    api.membershipInvoices.list(),
    api.cashSessions.list(),
  ]);
  const open = sessions.filter(({ state }) => state === "open");
  const drawers = await Promise.all(open.map(({ id: sessionId }) => api.cashSessions.detail({ sessionId })));
  const settling = async (kind: string, field: string) => Map.groupBy(await server.records<Settling>(kind), (record) => record[field]);
  const [payouts, applied, spent, returned, writtenOff, reimbursed, allocated] = await Promise.all([
    settling("supplierPayouts", "billId"),
    settling("supplierCreditApplications", "billId"),
    settling("supplierCreditApplications", "sourcePayoutId"),
    settling("supplierCreditReturns", "sourcePayoutId"),
    settling("supplierWriteOffs", "sourcePayoutId"),
    settling("claimReimbursements", "claimId"),
    settling("paymentAllocations", "invoiceId"),
  ]);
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
  ];
  return balances.flatMap(({ of, shown, due }) => (shown === due && due >= 0 ? [] : `${of} shows ${shown} outstanding, but ${due} is due`));
}
