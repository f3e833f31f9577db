/*
 * Acts out payouts, supplier credit and expense claims through the hooks that the screens use. An
 * errand first reads the current records and picks a fitting one, because the hooks and the trace
 * are both built from what was read. It then hands sendMoney the form, its filling, the press and
 * a trace by which the written record can be found. Errands where money has changed hands get
 * their form fields and their proof from one movedMoney call, so the two agree on the amount.
 */
import { useClaim } from "@/features/finance/suppliers/claims/use-claim";
import { useReimbursement } from "@/features/finance/suppliers/claims/use-reimbursement";
import { creditSource } from "@/features/finance/suppliers/payouts/credit-actions";
import { useCreditAction } from "@/features/finance/suppliers/payouts/use-credit-action";
import { usePayout } from "@/features/finance/suppliers/payouts/use-payout";
import { useSupplierReturn } from "@/features/finance/suppliers/payouts/use-supplier-return";
import { movementsToLink } from "@/features/finance/suppliers/use-drawer";
import { openSession } from "./cash";
import { type Errand, pickOne, type Worker } from "./errand";
import { minorOf, sendMoney, someOf } from "./money-form";
import { sectionOf } from "./suppliers";

export const payOut: Errand = async (worker) => {
  const { random, read } = worker;
  const { bills, permissions } = await read((api) => api.supplierFinance.bills.list());
  const { suppliers } = await read((api) => api.supplierFinance.suppliers.list());
  // Only a settled bill, with exactly 0 outstanding, is left out. A bill whose outstanding amount
  // is null passes this test, and movedMoney accepts that null.
  const bill = pickOne(
    worker,
    bills.filter(({ outstandingAmountMinor }) => outstandingAmountMinor !== 0),
  );
  // About three payouts in ten name no bill. Supplier, branch and the sum owed still come from the
  // picked bill, and the trace then looks for a payout whose billId is null.
  const billId = random.chance(0.7) ? bill.id : null;
  const { money, proof } = await movedMoney(worker, "outflow", bill.outstandingAmountMinor);
  await sendMoney(worker, {
    use: (host) => usePayout({ section: sectionOf(worker, host), suppliers, bills, permissions }),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ supplierId: bill.supplier.id, branchId: bill.branchId }), ({ change }) => change({ billId, ...money })],
    press: ({ record }) => record(),
    trace: { kind: "supplierPayouts", where: { billId, ...proof } },
  });
};

/**
 * The word passed here is also the name of the form's method that spendCredit presses, so it can't
 * be renamed on its own.
 */
export const applyCredit: Errand = (worker) => spendCredit(worker, "apply");
export const writeOffCredit: Errand = (worker) => spendCredit(worker, "writeOff");

/**
 * Both ways share the reading, the picking and the filling. They part only at the press and at the
 * kind of record the trace expects.
 */
async function spendCredit(worker: Worker, way: "apply" | "writeOff"): Promise<void> {
  const { mark, read } = worker;
  const { payouts } = await read((api) => api.supplierFinance.payouts.list());
  const payout = pickOne(
    worker,
    payouts.filter(({ remainingCreditMinor }) => remainingCreditMinor > 0),
  );
  const { bills } = await read((api) => api.supplierFinance.bills.list());
  const { credits } = await read((api) => api.supplierFinance.credits.list());
  // The bill must belong to the supplier who holds the credit. A write-off picks one too, since
  // the filling is shared, but its trace leaves the bill out and relies on the reason instead.
  const bill = pickOne(
    worker,
    bills.filter(({ supplier, outstandingAmountMinor }) => supplier.id === payout.supplier.id && outstandingAmountMinor !== 0),
  );
  // The figure comes from the credit left on the payout, not from what the bill still owes.
  const amount = someOf(worker, payout.remainingCreditMinor);
  // The form takes the amount as entered, while the record is sought in minor units, so both must
  // derive from the same value.
  const spent = { sourcePayoutId: payout.payoutId, amountMinor: minorOf(amount) };
  await sendMoney(worker, {
    use: (host) => useCreditAction({ section: sectionOf(worker, host), bills, credits }),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ source: creditSource(payout), billId: bill.id, amount, reason: mark })],
    press: (form) => form[way](),
    trace:
      way === "apply"
        ? { kind: "supplierCreditApplications", where: { ...spent, billId: bill.id } }
        : { kind: "supplierWriteOffs", where: { ...spent, reason: mark } },
  });
}

/**
 * Money comes back from the supplier here, hence "inflow": in cash, the drawer movement must be an
 * incoming one.
 */
export const takeBackCredit: Errand = async (worker) => {
  const { read } = worker;
  const { credits } = await read((api) => api.supplierFinance.credits.list());
  const { payouts } = await read((api) => api.supplierFinance.payouts.list());
  const { sourcePayoutId, remainingAmountMinor } = pickOne(
    worker,
    credits.filter((credit) => credit.remainingAmountMinor > 0),
  );
  const { money, proof } = await movedMoney(worker, "inflow", remainingAmountMinor);
  await sendMoney(worker, {
    use: (host) => useSupplierReturn({ section: sectionOf(worker, host), credits, payouts }),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ sourcePayoutId, ...money })],
    // This form is sent with verify, where payouts, claims and reimbursements use record.
    press: ({ verify }) => verify(),
    trace: { kind: "supplierCreditReturns", where: { sourcePayoutId, ...proof } },
  });
};

/**
 * No money has moved yet, so movedMoney plays no part. The mark goes in as the description, which
 * is what the trace finds the claim by.
 */
export const claimExpense: Errand = async (worker) => {
  const { mark, amount, read } = worker;
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  await sendMoney(worker, {
    use: (host) => useClaim(sectionOf(worker, host)),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ branchId, amount, description: mark, incurredOn: "2031-03-01" })],
    press: ({ record }) => record(),
    trace: { kind: "expenseClaims", where: { branchId, description: mark, amountMinor: minorOf(amount) } },
  });
};

export const reimburseClaim: Errand = async (worker) => {
  const { claims } = await worker.read((api) => api.supplierFinance.claims.list());
  const { id: claimId, outstandingAmountMinor } = pickOne(
    worker,
    claims.filter((claim) => claim.outstandingAmountMinor > 0),
  );
  // What is still outstanding on the claim caps the cash amount, so a claim that is partly repaid
  // isn't repaid beyond its rest.
  const { money, proof } = await movedMoney(worker, "outflow", outstandingAmountMinor);
  await sendMoney(worker, {
    use: (host) => useReimbursement(sectionOf(worker, host), claims),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ claimId, ...money })],
    press: ({ record }) => record(),
    trace: { kind: "claimReimbursements", where: { claimId, ...proof } },
  });
};

/** What a form is told of money that has moved: cash stands in a drawer already, all other money on a statement. */
async function movedMoney(worker: Worker, direction: "inflow" | "outflow", owedMinor: number | null) {
  const { random, mark } = worker;
  const at = { dateText: "2031-03-01", timeText: "10:00" };
  // Six times in ten the money is on a statement. The mark serves as the external reference there
  // and so becomes part of the proof. An unknown debt counts as 0 when the amount is chosen.
  if (random.chance(0.6)) {
    const amount = someOf(worker, owedMinor ?? 0);
    const money = { ...at, amount, evidenceReference: "Statement", accountReference: "Current account", externalReference: mark };
    return { money, proof: { externalReference: mark, amountMinor: minorOf(amount) } };
  }
  const { session, movements } = await openSession(worker);
  const { id: cashMovementId, amountMinor } = pickOne(worker, movementsToLink(movements, direction));
  // A cash amount is bounded by the movement and by the debt. With a movement of 5000 and 3000
  // owed, someOf gets 3000; with null owed, it gets the whole 5000.
  const amount = someOf(worker, Math.min(amountMinor, owedMinor ?? amountMinor));
  // Nothing in the cash fields carries the mark, so the proof rests on the id of the linked
  // movement.
  const money = { ...at, method: "cash" as const, cashSessionId: session.id, cashMovementId, amount };
  return { money, proof: { cashMovementId, amountMinor: minorOf(amount) } };
}
