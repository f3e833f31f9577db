/*
 * Works out what is owed, what credit is left and how a bill or claim stands, from the stored rows
 * each time it is asked; nothing here writes. billAmounts feeds billStatus and billAnswer,
 * creditOf feeds payoutAnswer and creditAnswer. Both rest on settledMinor, the part of a payout or
 * application that counts for its bill; the rest of a payout is credit. checkCashMovement stands
 * apart as a guard that refuses a cash payment its movement cannot cover.
 */
import { PAYING_MOVEMENT_KINDS } from "@/contracts/cash/cash-values";
import { SUPPLIER_LIST_LIMIT, type SupplierBillStatus } from "@/contracts/suppliers/supplier-values";
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { GymCall } from "@/server/calls/call";
import type { family } from "@/server/calls/family";
import { unlinkedAmount } from "@/server/cash/cash-answers";
import { readsRegister } from "@/server/finance/finance-registers";
import { cashMovements } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import {
  claimReimbursements,
  type ExpenseClaim,
  type SupplierBill,
  type SupplierPayout,
  supplierBillDisputes,
  supplierCreditApplications,
  supplierCreditReturns,
  supplierPayouts,
  suppliers,
  supplierWriteOffs,
  type VerifiedMoney,
} from "@/server/records/suppliers";
import { amountText } from "@/server/store/amount-text";
import { newestAndOpen } from "@/server/store/newest-first";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { sumOf, totalOf } from "@/server/store/sums";
import { CLAIM_RIGHTS, holdsAnywhere, SUPPLIER_RIGHTS } from "@/server/team/finance-rights";

/* What the procedures of supplier finance answer, computed from what was recorded. */

export type SupplierProcedures = Required<Parameters<typeof family<"supplierFinance">>[1]>;

export const worksWithSuppliers = (call: GymCall) => readsRegister(call, "suppliers");

/** The lists of suppliers and bills open the whole section, claims included: whoever may claim gets them empty. */
export const worksWithSuppliersOrClaims = (call: GymCall) => holdsAnywhere(call, ...SUPPLIER_RIGHTS, ...CLAIM_RIGHTS);

/**
 * The can flags say that a right is held at some branch, which tells what to offer and not where:
 * the bill procedures check the branch again. Own claims are told exactly, as all branches or as a
 * list of active ones.
 */
export function supplierPermissions(call: GymCall) {
  const can = (right: FinanceCapability) => holdsAnywhere(call, right);
  const ownClaims = "finance.claim.submit_self";
  return {
    canRecordBill: can("finance.supplier.bill.record"),
    canAdjustBill: can("finance.supplier.bill.adjust"),
    canDisputeBill: can("finance.supplier.bill.dispute"),
    canVerifyPayout: can("finance.supplier.payout.verify"),
    canApplyCredit: can("finance.supplier.credit.apply"),
    canVerifyReturn: can("finance.supplier.return.verify"),
    canWriteOff: can("finance.supplier.writeoff"),
    canRecordClaim: can("finance.claim.record"),
    canReimburse: can("finance.claim.reimburse"),
    selfClaimAllBranches: call.holds(ownClaims, null),
    selfClaimBranchIds: call.records.where(branches, { status: "active" }).flatMap(({ id }) => (call.holds(ownClaims, id) ? [id] : [])),
  };
}

/**
 * Rows name their time either createdAt or recordedAt; listed takes whichever field the row has.
 */
type Recorded = { id: string; createdAt: string } | { id: string; recordedAt: string };

/** The newest rows, as many as a list holds. Open are those with which something is still to be done. */
export function listed<T extends Recorded>(rows: readonly T[], isOpen: (row: T) => boolean = () => false): T[] {
  return newestAndOpen(rows, (row) => ({ at: "createdAt" in row ? row.createdAt : row.recordedAt, id: row.id }), { limit: SUPPLIER_LIST_LIMIT, isOpen });
}

/**
 * A supplier that is not found gets an empty name, so the answer around it still goes out.
 */
function supplierOf(records: Records, supplierId: string) {
  return { id: supplierId, name: records.get(suppliers, supplierId)?.name ?? "" };
}

/**
 * Example: 1_000 billed, 700 settled and 600 in open disputes leave 300 outstanding, of which 300
 * count as disputed and 0 are left for a reminder. While the amount is unknown, outstanding and
 * reminderEligible are null and disputed is 0.
 */
export function billAmounts(records: Records, bill: SupplierBill) {
  // settledMinor and not amountMinor: a payment of 1_600 on a bill that owes 600 counts here with
  // 600.
  const paid = sumOf(records.where(supplierPayouts, { billId: bill.id }), ({ settledMinor }) => settledMinor);
  const applied = sumOf(records.where(supplierCreditApplications, { billId: bill.id }), ({ settledMinor }) => settledMinor);
  const outstanding = bill.effectiveAmountMinor === null ? null : bill.effectiveAmountMinor - paid - applied;
  // Resolved disputes drop out here, because their resolution is no longer null.
  const open = records.where(supplierBillDisputes, { billId: bill.id, resolution: null });
  // Nobody argues about more than is still owed.
  const disputed = Math.min(
    sumOf(open, ({ disputedAmountMinor }) => disputedAmountMinor),
    outstanding ?? 0,
  );
  return { paid, applied, disputed, outstanding, reminderEligible: outstanding === null ? null : outstanding - disputed };
}

/**
 * The amounts are read once and passed on to billStatus, so the status and the sums of one answer
 * agree.
 */
export function billAnswer(records: Records, bill: SupplierBill) {
  const amounts = billAmounts(records, bill);
  return {
    id: bill.id,
    supplier: supplierOf(records, bill.supplierId),
    branchId: bill.branchId,
    category: bill.category,
    currency: bill.currency,
    effectiveAmountMinor: bill.effectiveAmountMinor,
    paidAmountMinor: amounts.paid,
    appliedAmountMinor: amounts.applied,
    outstandingAmountMinor: amounts.outstanding,
    disputedOpenAmountMinor: amounts.disputed,
    reminderEligibleAmountMinor: amounts.reminderEligible,
    status: billStatus(bill, amounts),
    reference: bill.reference,
    description: bill.description,
    dueOn: bill.dueOn,
    createdAt: bill.createdAt,
  };
}

/**
 * The order decides. A cancelled bill has an amount of 0 and would otherwise read as paid; an
 * unknown amount has to be out of the way before the comparisons; and a dispute outranks a partial
 * payment.
 */
function billStatus(bill: SupplierBill, { paid, applied, disputed, outstanding }: ReturnType<typeof billAmounts>): SupplierBillStatus {
  if (bill.cancelled) return "cancelled";
  if (outstanding === null) return "awaiting_bill";
  if (outstanding === 0) return "paid";
  if (disputed > 0) return "disputed";
  return paid + applied > 0 ? "partially_paid" : "unpaid";
}

/** What a payout left with the supplier, and what became of it. */
export function creditOf(records: Records, payout: SupplierPayout) {
  // An application counts with its settled part, so credit comes back when the bill it went to
  // shrinks. Returns and write-offs count in full.
  const applied = sumOf(records.where(supplierCreditApplications, { sourcePayoutId: payout.id }), ({ settledMinor }) => settledMinor);
  const returned = totalOf(records.where(supplierCreditReturns, { sourcePayoutId: payout.id }));
  const writtenOff = totalOf(records.where(supplierWriteOffs, { sourcePayoutId: payout.id }));
  // 1_600 paid with 600 settled leave 1_000; after 500 applied, 300 returned and 200 written off,
  // remaining is 0.
  const amount = payout.amountMinor - payout.settledMinor;
  return { amount, applied, returned, writtenOff, remaining: amount - applied - returned - writtenOff };
}

/**
 * This builds the answer of a first call, hence replayed is false; a repeated request key gets
 * that answer again with replayed set to true.
 */
export function payoutAnswer(records: Records, payout: SupplierPayout) {
  return {
    payoutId: payout.id,
    supplier: supplierOf(records, payout.supplierId),
    billId: payout.billId,
    branchId: payout.branchId,
    ...moneyAnswer(payout),
    verifiedByAssignmentId: payout.verifiedByAssignmentId,
    remainingCreditMinor: creditOf(records, payout).remaining,
    cashLink: cashLink(payout, "outflow"),
    replayed: false,
  };
}

export function creditAnswer(records: Records, payout: SupplierPayout) {
  const credit = creditOf(records, payout);
  return {
    sourcePayoutId: payout.id,
    supplier: supplierOf(records, payout.supplierId),
    billId: payout.billId,
    currency: payout.currency,
    amountMinor: credit.amount,
    appliedAmountMinor: credit.applied,
    returnedAmountMinor: credit.returned,
    writtenOffAmountMinor: credit.writtenOff,
    remainingAmountMinor: credit.remaining,
    recordedAt: payout.recordedAt,
  };
}

export function claimAnswer(records: Records, claim: ExpenseClaim) {
  const reimbursed = totalOf(records.where(claimReimbursements, { claimId: claim.id }));
  // For a claim of 900, nothing repaid is open, 500 is partially_reimbursed with 400 outstanding,
  // and 900 is reimbursed.
  const status = reimbursed === 0 ? ("open" as const) : reimbursed < claim.amountMinor ? ("partially_reimbursed" as const) : ("reimbursed" as const);
  return { ...claim, reimbursedAmountMinor: reimbursed, outstandingAmountMinor: claim.amountMinor - reimbursed, status };
}

/**
 * Leaves out the evidence and the account references, which the stored row keeps.
 */
export function moneyAnswer({ amountMinor, currency, method, actualMoneyAt, recordedAt }: VerifiedMoney) {
  return { amountMinor, currency, method, actualMoneyAt, recordedAt };
}

/** The movement of a drawer that a cash payment stands for. */
export function cashLink({ cashMovementId, amountMinor, currency }: VerifiedMoney, direction: "inflow" | "outflow") {
  return cashMovementId === null ? null : { direction, cashMovementId, amountMinor, currency };
}

/** `branchId` is missing where the cash of any branch may have been the payment. */
type CashPayment = Pick<VerifiedMoney, "cashMovementId" | "amountMinor" | "currency"> & { branchId?: string };

/** One movement may stand for several payments, as long as enough of it is left. */
export function checkCashMovement(records: Records, payment: CashPayment, direction: "inflow" | "outflow"): void {
  // A payment without a movement, such as a bank transfer, has nothing to check.
  if (payment.cashMovementId === null) return;
  const movement = records.get(cashMovements, payment.cashMovementId);
  // A movement at another branch gets the same answer as an unknown one. refuse does not return,
  // so the lines below can count on having a movement.
  if (!movement || (payment.branchId && movement.branchId !== payment.branchId)) refuse(400, "This cash movement was not found at the branch of the payment.");
  if (movement.direction !== direction || !PAYING_MOVEMENT_KINDS.includes(movement.kind)) refuse(400, "This cash movement cannot stand for the payment.");
  if (movement.currency !== payment.currency) refuse(400, "This cash movement has another currency.");
  if (movement.correction) refuse(400, "This cash movement was corrected as a recording error.");
  // From 700 taken out, 450 already paid leave 250: a payment of 250 passes, 251 is refused.
  const left = unlinkedAmount(records, movement);
  if (payment.amountMinor > left) refuse(400, `After returns and other payments, ${amountText(left, movement.currency)} of this cash is left.`);
}
