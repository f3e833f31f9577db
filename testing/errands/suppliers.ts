import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { NEW_BILL_ACTION } from "@/features/finance/suppliers/bills/bill-actions";
import { useBillActions } from "@/features/finance/suppliers/bills/use-bill-actions";
import { useClaim } from "@/features/finance/suppliers/claims/use-claim";
import { creditSource } from "@/features/finance/suppliers/payouts/credit-actions";
import { useCreditAction } from "@/features/finance/suppliers/payouts/use-credit-action";
import { usePayout } from "@/features/finance/suppliers/payouts/use-payout";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type Errand, pickOne, type Trace, type Worker } from "./errand";
import { sendMoney } from "./money-form";

export const changeBill: Errand = async (worker) => {
  const { random, mark, amount, read } = worker;
  const { bills } = await read((api) => api.supplierFinance.bills.list());
  const bill = pickOne(worker, bills);
  const way = random.pick(["amount", "adjust", "dispute"] as const);
  const traces: Record<typeof way, Trace> = {
    amount: { kind: "supplierBillAmounts", where: { billId: bill.id, reason: mark } },
    adjust: { kind: "supplierBillAdjustments", where: { billId: bill.id, reason: mark } },
    dispute: { kind: "supplierBillDisputes", where: { billId: bill.id, reason: mark } },
  };
  await sendMoney(worker, {
    use: (host) => useBillActions(sectionOf(worker, host), bill),
    frame: ({ frame }) => frame,
    fill: [
      ({ change }) =>
        change({
          ...NEW_BILL_ACTION,
          billedAmount: amount,
          billedReason: mark,
          revisedAmount: "1",
          disputedAmount: "1",
          agreementReference: "A letter",
          reason: mark,
        }),
    ],
    press: ({ recordAmount, adjust, dispute }) => ({ amount: recordAmount, adjust, dispute })[way](),
    trace: traces[way],
  });
};

export const payOut: Errand = async (worker) => {
  const { random, mark, read } = worker;
  const { bills } = await read((api) => api.supplierFinance.bills.list());
  const { suppliers } = await read((api) => api.supplierFinance.suppliers.list());
  const { permissions } = await read((api) => api.supplierFinance.bills.list());
  const bill = pickOne(worker, bills);
  const billId = random.chance(0.7) ? bill.id : null;
  await sendMoney(worker, {
    use: (host) => usePayout({ section: sectionOf(worker, host), suppliers, bills, permissions }),
    frame: ({ frame }) => frame,
    fill: [
      ({ change }) => change({ supplierId: bill.supplier.id, branchId: bill.branchId }),
      ({ change }) => change({ billId, amount: "1", evidenceReference: "Statement", accountReference: "Current account", externalReference: mark }),
      ({ change }) => change({ dateText: "2031-03-01", timeText: "10:00" }),
    ],
    press: ({ record }) => record(),
    trace: { kind: "supplierPayouts", where: { externalReference: mark } },
  });
};

export const spendCredit: Errand = async (worker) => {
  const { random, mark, read } = worker;
  const { payouts } = await read((api) => api.supplierFinance.payouts.list());
  const payout = pickOne(
    worker,
    payouts.filter(({ remainingCreditMinor }) => remainingCreditMinor > 0),
  );
  const { bills } = await read((api) => api.supplierFinance.bills.list());
  const isWrittenOff = random.chance(0.5);
  const bill = pickOne(
    worker,
    bills.filter(({ supplier }) => supplier.id === payout.supplier.id),
  );
  await sendMoney(worker, {
    use: (host) => useCreditAction({ section: sectionOf(worker, host), bills }),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ source: creditSource(payout), billId: bill.id, amount: "0.10", reason: mark })],
    press: ({ apply, writeOff }) => (isWrittenOff ? writeOff() : apply()),
    trace: isWrittenOff
      ? { kind: "supplierWriteOffs", where: { sourcePayoutId: payout.payoutId, reason: mark } }
      : { kind: "supplierCreditApplications", where: { sourcePayoutId: payout.payoutId, billId: bill.id } },
  });
};

export const claimExpense: Errand = async (worker) => {
  const { mark, amount, read } = worker;
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  await sendMoney(worker, {
    use: (host) => useClaim(sectionOf(worker, host)),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ branchId, amount, description: mark, incurredOn: "2031-03-01" })],
    press: ({ record }) => record(),
    trace: { kind: "expenseClaims", where: { description: mark } },
  });
};

function sectionOf({ context }: Worker, host: FormHost): SupplierSection {
  const sheets = { openSheet: null, open: () => undefined, close: () => undefined };
  return { context, currency: "INR", timeZone: "Asia/Kolkata", signal: 0, ...sheets, hostOf: () => host };
}
