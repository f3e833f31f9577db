/*
 * Acts out the life of a supplier's bill, from registering the supplier to settling a dispute. The
 * errands on an existing bill find it with openBill, which reads the list anew on each call, and
 * share one form through actionsOf; they differ in the fields they fill and the method they press.
 * The mark goes into a name, reference or reason, and the trace looks for it there. sectionOf
 * supplies the surroundings that the hooks expect from a screen, and the supplier money errands
 * use it too.
 */
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useBillActions } from "@/features/finance/suppliers/bills/use-bill-actions";
import { useBillRecord } from "@/features/finance/suppliers/bills/use-bill-record";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { useSupplierRegister } from "@/features/finance/suppliers/use-supplier-register";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { type Errand, pickOne, type Worker } from "./errand";
import { minorOf, sendMoney, someOf } from "./money-form";

export const registerSupplier: Errand = async (worker) => {
  const { mark } = worker;
  await sendMoney(worker, {
    use: (host) => useSupplierRegister(sectionOf(worker, host)),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ name: mark })],
    press: ({ register }) => register(),
    trace: { kind: "suppliers", where: { name: mark } },
  });
};

export const recordBill: Errand = async (worker) => {
  const { random, mark, amount, read } = worker;
  const { suppliers } = await read((api) => api.supplierFinance.suppliers.list());
  const { id: supplierId } = pickOne(worker, suppliers);
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  // This one draw sets both the form's flag and the knowledge that the trace expects: true gives
  // "billed", false gives "awaiting_bill". The amount is filled in either way, but the trace
  // doesn't check it.
  const known = random.chance(0.6);
  await sendMoney(worker, {
    use: (host) => useBillRecord(sectionOf(worker, host), suppliers),
    frame: ({ frame }) => frame,
    fill: [({ change }) => change({ supplierId, branchId, known, amount, reference: mark })],
    press: ({ record }) => record(),
    trace: { kind: "supplierBills", where: { supplierId, branchId, knowledge: known ? "billed" : "awaiting_bill", reference: mark } },
  });
};

export const enterBilledAmount: Errand = async (worker) => {
  const { mark, amount } = worker;
  // Only a bill that still waits for its amount will do here.
  const bill = await openBill(worker, ({ status }) => status === "awaiting_bill");
  await sendMoney(worker, {
    ...actionsOf(worker, bill),
    fill: [({ change }) => change({ billedAmount: amount, billedReason: mark })],
    press: ({ recordAmount }) => recordAmount(),
    trace: { kind: "supplierBillAmounts", where: { billId: bill.id, reason: mark, amountMinor: minorOf(amount) } },
  });
};

/** Reduces a bill or cancels it. */
export const adjustBill: Errand = async (worker) => {
  const { random, mark } = worker;
  const bill = await openBill(worker, ({ outstandingAmountMinor }) => outstandingAmountMinor !== 0);
  // An empty amount stands for cancelling, about three times in ten. The trace then expects null,
  // and minorOf is not called on the empty text. Otherwise the new amount is drawn from the bill's
  // effective amount, with null counted as 0.
  const revisedAmount = random.chance(0.3) ? "" : someOf(worker, bill.effectiveAmountMinor ?? 0);
  await sendMoney(worker, {
    ...actionsOf(worker, bill),
    fill: [({ change }) => change({ revisedAmount, agreementReference: "A letter", reason: mark })],
    press: ({ adjust }) => adjust(),
    trace: { kind: "supplierBillAdjustments", where: { billId: bill.id, reason: mark, revisedAmountMinor: revisedAmount ? minorOf(revisedAmount) : null } },
  });
};

export const disputeBill: Errand = async (worker) => {
  const { mark } = worker;
  // A null amount passes this test as well, which is why the next line needs its fallback to 0.
  const bill = await openBill(worker, ({ reminderEligibleAmountMinor }) => reminderEligibleAmountMinor !== 0);
  const disputedAmount = someOf(worker, bill.reminderEligibleAmountMinor ?? 0);
  await sendMoney(worker, {
    ...actionsOf(worker, bill),
    fill: [({ change }) => change({ disputedAmount, reason: mark })],
    press: ({ dispute }) => dispute(),
    trace: { kind: "supplierBillDisputes", where: { billId: bill.id, reason: mark, disputedAmountMinor: minorOf(disputedAmount) } },
  });
};

export const resolveDispute: Errand = async (worker) => {
  const { random, mark, read } = worker;
  // An open disputed amount is required, so that the history read next can hold a dispute to
  // resolve.
  const bill = await openBill(worker, ({ disputedOpenAmountMinor }) => disputedOpenAmountMinor > 0);
  const { disputes } = await read((api) => api.supplierFinance.bills.history({ billId: bill.id }));
  // The history may also list disputes that are settled already; a null resolution marks those
  // still open.
  const { id } = pickOne(
    worker,
    disputes.filter(({ resolution }) => resolution === null),
  );
  const outcome = random.pick(["supplier_agreement", "evidence_unchanged"] as const);
  // The agreed amount is filled in for both outcomes and stays out of the trace. The trace names
  // the dispute by its id and expects the resolution on that same record, so it has the same kind
  // as in disputeBill.
  await sendMoney(worker, {
    ...actionsOf(worker, bill),
    fill: [({ change }) => change({ disputeId: id, outcome, agreedAmount: "1", reason: mark })],
    press: ({ resolve }) => resolve(),
    trace: { kind: "supplierBillDisputes", where: { id, resolution: { outcome, reason: mark } } },
  });
};

async function openBill(worker: Worker, isSuitable: (bill: SupplierBill) => boolean): Promise<SupplierBill> {
  const { bills } = await worker.read((api) => api.supplierFinance.bills.list());
  return pickOne(worker, bills.filter(isSuitable));
}

/**
 * Meant to be spread into a sendMoney call, which adds fill, press and trace. The hook is called
 * inside the use function, so that it runs while the form renders, and it keeps working on the
 * bill that was read before.
 */
function actionsOf(worker: Worker, bill: SupplierBill) {
  return {
    use: (host: FormHost) => useBillActions(sectionOf(worker, host), bill),
    frame: ({ frame }: ReturnType<typeof useBillActions>) => frame,
  };
}

/**
 * Sheets never open here, branch names are unknown and amended bills are dropped. Whatever host a
 * form asks for, hostOf returns the one passed in, so the form's reports reach the code that is
 * sending it.
 */
export function sectionOf({ context }: Worker, host: FormHost): SupplierSection {
  const sheets = { openSheet: null, open: () => undefined, close: () => undefined };
  return { context, currency: "INR", timeZone: "Asia/Kolkata", branchName: () => undefined, ...sheets, hostOf: () => host, amendBills: () => undefined };
}
