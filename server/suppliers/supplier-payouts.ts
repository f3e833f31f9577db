/*
 * Records money paid to suppliers and tracks what happens to any part a bill did not take. A
 * payout stores the amount paid and the part settled on its bill, and the surplus is credit that
 * can be applied to another bill, returned as cash or written off. These three uses each add a
 * record that points at the source payout, and they share the same check against the credit left.
 * In each procedure, allow decides on rights first, then run loads the records, makes its checks
 * and writes last.
 */
import type { GymCall } from "@/server/calls/call";
import { readable } from "@/server/finance/finance-registers";
import { branches } from "@/server/records/gyms";
import {
  type SupplierPayout,
  supplierCreditApplications,
  supplierCreditReturns,
  supplierPayouts,
  suppliers,
  supplierWriteOffs,
} from "@/server/records/suppliers";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import {
  billAmounts,
  cashLink,
  checkCashMovement,
  creditAnswer,
  creditOf,
  listed,
  moneyAnswer,
  payoutAnswer,
  type SupplierProcedures,
  supplierPermissions,
  worksWithSuppliers,
} from "./supplier-answers";
import { holdsAtBill, needStandingBill } from "./supplier-bills";

/**
 * Takes the call first and the payout second, so the inner function can be handed over as a plain
 * test on payouts. The credit is worked out anew for each payout tested.
 */
const hasCreditLeft =
  ({ records }: GymCall) =>
  (payout: SupplierPayout) =>
    creditOf(records, payout).remaining > 0;

export const supplierPayoutProcedures: SupplierProcedures["payouts"] = {
  list: {
    allow: worksWithSuppliers,
    run: (call) => ({
      payouts: listed(readable(call, "suppliers", call.records.all(supplierPayouts)), hasCreditLeft(call)).map((payout) => payoutAnswer(call.records, payout)),
      permissions: supplierPermissions(call),
    }),
  },

  record: {
    // What one branch pays for another needs the right at both.
    allow: (call, { branchId, billId }) => {
      const right = "finance.supplier.payout.verify";
      // Without a linked bill, the right at the paying branch is enough.
      return call.holds(right, branchId) && (billId === null || holdsAtBill(call, [right], billId));
    },
    key: { field: "requestKey", space: "supplierFinance.payouts.record" },
    // The request key is taken out here so that the spread into the stored payout does not carry
    // it along.
    run: ({ records, gym, assignment, now }, { requestKey: _, ...input }) => {
      records.need(suppliers, input.supplierId, "This supplier was not found.");
      records.need(branches, input.branchId, "This branch was not found.");
      const bill = input.billId === null ? null : needStandingBill(records, input.billId);
      if (bill && bill.supplierId !== input.supplierId) refuse(400, "This bill belongs to another supplier.");
      // The bill sets the currency when there is one; otherwise the gym's own currency applies.
      const currency = bill?.currency ?? gym.currency;
      if (input.currency !== currency) refuse(400, `This payout must be in ${currency}.`);
      // Null here means either no linked bill or a bill whose amount is not known. Both must pass
      // the next check, which is why it compares with 0 exactly instead of testing for a falsy
      // value.
      const owed = bill && billAmounts(records, bill).outstanding;
      if (owed === 0)
        refuse(400, "Nothing is owed on this bill: this payout may be recorded already. Record only what was paid beyond the bill without a linked bill.");
      checkCashMovement(records, input, "outflow");
      // What a bill does not take stays with the supplier as credit. One whose amount is not known yet takes all of it until then.
      const payout = records.put(supplierPayouts, {
        ...input,
        id: crypto.randomUUID(),
        settledMinor: bill ? Math.min(input.amountMinor, owed ?? input.amountMinor) : 0,
        verifiedByAssignmentId: assignment.id,
        recordedAt: now,
      });
      return payoutAnswer(records, payout);
    },
  },
};

export const supplierCreditProcedures: SupplierProcedures["credits"] = {
  list: {
    allow: worksWithSuppliers,
    run: (call) => {
      const payouts = readable(call, "suppliers", call.records.all(supplierPayouts));
      // Compares the two stored figures, so a payout of 100 with 60 settled passes even if its
      // surplus has been used since. What is left now is the concern of hasCreditLeft below.
      const withCredit = payouts.filter(({ amountMinor, settledMinor }) => amountMinor > settledMinor);
      return { credits: listed(withCredit, hasCreditLeft(call)).map((payout) => creditAnswer(call.records, payout)), permissions: supplierPermissions(call) };
    },
  },

  apply: {
    // The credit may be that of another branch.
    allow: (call, { sourcePayoutId, billId }) => {
      const right = "finance.supplier.credit.apply";
      // The right is needed twice: at the branch that made the payout and for the bill that
      // receives the credit.
      return holdsAtPayout(call, right, sourcePayoutId) && holdsAtBill(call, [right], billId);
    },
    key: { field: "requestKey", space: "supplierFinance.credits.apply" },
    run: ({ records, assignment, now }, { sourcePayoutId, billId, amountMinor, currency }) => {
      const payout = needPayout(records, sourcePayoutId);
      const bill = needStandingBill(records, billId);
      if (bill.supplierId !== payout.supplierId) refuse(400, "Credit can only be applied to a bill of the same supplier.");
      if (currency !== payout.currency || currency !== bill.currency) refuse(400, "The credit and the bill must be in the same currency.");
      // Two limits hold: the credit left and the amount the bill still owes. With 50 of credit and
      // 30 owed, 40 passes here but is refused below, while 30 passes both.
      checkRemaining(records, payout, amountMinor);
      const { outstanding } = billAmounts(records, bill);
      // An unknown amount gives no limit to compare with, so it must be refused before the next
      // check. This differs from recording a payout, which accepts such a bill.
      if (outstanding === null) refuse(400, "The amount of this bill is not known yet.");
      if (amountMinor > outstanding) refuse(400, "The amount is higher than what this bill still owes.");
      // The checks above ensure that the bill can take the whole amount, so settledMinor equals
      // amountMinor and no new surplus arises.
      const application = records.put(supplierCreditApplications, {
        id: crypto.randomUUID(),
        sourcePayoutId,
        billId,
        amountMinor,
        settledMinor: amountMinor,
        currency,
        appliedByAssignmentId: assignment.id,
        recordedAt: now,
      });
      return { applicationId: application.id, sourcePayoutId, billId, amountMinor, currency, recordedAt: now, replayed: false };
    },
  },

  verifyReturn: {
    allow: (call, { sourcePayoutId }) => holdsAtPayout(call, "finance.supplier.return.verify", sourcePayoutId),
    key: { field: "requestKey", space: "supplierFinance.credits.verifyReturn" },
    run: ({ records, assignment, now }, { requestKey: _, ...input }) => {
      const payout = needPayout(records, input.sourcePayoutId);
      if (input.supplierId !== payout.supplierId) refuse(400, "This payout went to another supplier.");
      // Allow checked the right at the payout's branch, not at the branch in the input. Requiring
      // both to be the same keeps that check valid for the branch that receives the money.
      if (input.branchId !== payout.branchId) refuse(400, "The money must come back to the branch that paid.");
      if (input.currency !== payout.currency) refuse(400, `This credit is in ${payout.currency}.`);
      // Both the credit limit and the cash details must pass before the return is stored, since
      // the stored record is what the answer is built from.
      checkRemaining(records, payout, input.amountMinor);
      checkCashMovement(records, input, "inflow");
      const returned = records.put(supplierCreditReturns, { ...input, id: crypto.randomUUID(), verifiedByAssignmentId: assignment.id, recordedAt: now });
      return {
        returnId: returned.id,
        sourcePayoutId: returned.sourcePayoutId,
        supplierId: returned.supplierId,
        branchId: returned.branchId,
        ...moneyAnswer(returned),
        verifiedByAssignmentId: returned.verifiedByAssignmentId,
        cashLink: cashLink(returned, "inflow"),
        replayed: false,
      };
    },
  },

  writeOff: {
    allow: (call, { sourcePayoutId }) => holdsAtPayout(call, "finance.supplier.writeoff", sourcePayoutId),
    key: { field: "requestKey", space: "supplierFinance.credits.writeOff" },
    run: ({ records, assignment, now }, { sourcePayoutId, amountMinor, reason }) => {
      const payout = needPayout(records, sourcePayoutId);
      checkRemaining(records, payout, amountMinor);
      const writeOff = { id: crypto.randomUUID(), sourcePayoutId, amountMinor, reason, approvedByAssignmentId: assignment.id, recordedAt: now };
      const { id, ...recorded } = records.put(supplierWriteOffs, writeOff);
      // The remaining credit is read after the write-off is stored, not before, so that the answer
      // can take it into account. The record's id is handed out as writeOffId.
      return { ...recorded, writeOffId: id, remainingCreditMinor: creditOf(records, payout).remaining, replayed: false };
    },
  },
};

/**
 * Checks the right at the branch that made the payout. An unknown payout passes, so that run can
 * answer through needPayout that it was not found, instead of the caller being told that a right
 * is missing.
 */
function holdsAtPayout({ records, holds }: GymCall, right: string, payoutId: string): boolean {
  const payout = records.get(supplierPayouts, payoutId);
  return !payout || holds(right, payout.branchId);
}

function needPayout(records: Records, payoutId: string): SupplierPayout {
  return records.need(supplierPayouts, payoutId, "This payout was not found.");
}

/**
 * Shared by apply, verifyReturn and writeOff, and must run before their record is stored. Using
 * exactly what is left is allowed: with 40 remaining, 40 passes and 41 is refused.
 */
function checkRemaining(records: Records, payout: SupplierPayout, amountMinor: number): void {
  if (amountMinor > creditOf(records, payout).remaining) refuse(400, "The amount is higher than the credit that is left.");
}
