/*
 * Answers calls on suppliers and their bills: allow decides on the right, then run checks the
 * input against the stored rows and writes. enterAmount and adjust first store a row of their own
 * as history and then hand the changed bill to changeAmount, which shares out payouts and applied
 * credit again. Disputes leave the amount alone; they are tied to it by the count of
 * amountChanges, which tells whether an agreement has been recorded since.
 */
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { GymCall } from "@/server/calls/call";
import { readable } from "@/server/finance/finance-registers";
import { branches } from "@/server/records/gyms";
import {
  type SupplierBill,
  type SupplierPayout,
  supplierBillAdjustments,
  supplierBillAmounts,
  supplierBillDisputes,
  supplierBills,
  supplierCreditApplications,
  supplierPayouts,
  suppliers,
} from "@/server/records/suppliers";
import { amountText } from "@/server/store/amount-text";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { holdsOneOf, SUPPLIER_RIGHTS } from "@/server/team/finance-rights";
import {
  billAmounts,
  billAnswer,
  creditOf,
  listed,
  moneyAnswer,
  type SupplierProcedures,
  supplierPermissions,
  worksWithSuppliers,
  worksWithSuppliersOrClaims,
} from "./supplier-answers";

export const supplierRegister: SupplierProcedures["suppliers"] = {
  list: {
    allow: worksWithSuppliersOrClaims,
    // Who may claim but not read suppliers passes allow and gets an empty list instead of a
    // refusal.
    run: (call) => ({ suppliers: worksWithSuppliers(call) ? listed(call.records.all(suppliers)) : [] }),
  },

  create: {
    allow: worksWithSuppliers,
    key: { field: "requestKey", space: "supplierFinance.suppliers.create" },
    run: ({ records, now }, { name }) => {
      // Upper and lower case do not tell names apart: harbour prints is refused next to Harbour
      // Prints.
      const taken = records.all(suppliers).some((supplier) => supplier.name.toLowerCase() === name.toLowerCase());
      if (taken) refuse(409, "A supplier of this name is already registered.");
      return { supplier: records.put(suppliers, { id: crypto.randomUUID(), name, createdAt: now }), replayed: false };
    },
  },
};

export const supplierBillProcedures: SupplierProcedures["bills"] = {
  list: {
    allow: worksWithSuppliersOrClaims,
    run: (call) => {
      const { records } = call;
      // An awaited bill has null outstanding, which is not 0, so it counts as open like one with
      // money due.
      const isOpen = (bill: SupplierBill) => !bill.cancelled && billAmounts(records, bill).outstanding !== 0;
      // The bills the caller may read are picked before the list is cut to its limit, so bills of
      // other branches take no place in it.
      const bills = listed(readable(call, "suppliers", records.all(supplierBills)), isOpen);
      return { bills: bills.map((bill) => billAnswer(records, bill)), permissions: supplierPermissions(call) };
    },
  },

  create: {
    allow: ({ holds }, { branchId }) => holds("finance.supplier.bill.record", branchId),
    key: { field: "requestKey", space: "supplierFinance.bills.create" },
    // amountMinor is stored under the name effectiveAmountMinor and is null for an awaited bill;
    // the request key is kept out of the row.
    run: ({ records, gym, assignment, now }, { requestKey: _, amountMinor, ...input }) => {
      records.need(suppliers, input.supplierId, "This supplier was not found.");
      records.need(branches, input.branchId, "This branch was not found.");
      if (input.currency !== gym.currency) refuse(400, `This gym records its bills in ${gym.currency}.`);
      const bill = records.put(supplierBills, {
        ...input,
        id: crypto.randomUUID(),
        effectiveAmountMinor: amountMinor,
        cancelled: false,
        recordedByAssignmentId: assignment.id,
        createdAt: now,
      });
      return billAnswer(records, bill);
    },
  },

  enterAmount: {
    allow: (call, { billId }) => holdsAtBill(call, ["finance.supplier.bill.record"], billId),
    key: { field: "requestKey", space: "supplierFinance.bills.enterAmount" },
    run: ({ records, assignment, now }, { requestKey: _, ...entry }) => {
      const bill = needStandingBill(records, entry.billId);
      // knowledge stays awaiting_bill after an amount was entered, which is what lets a later
      // entry correct it.
      if (bill.knowledge !== "awaiting_bill")
        refuse(400, "This bill was recorded with its amount. Adjust it to a lower one; what was billed beyond it is another bill.");
      if (entry.currency !== bill.currency) refuse(400, `This bill is in ${bill.currency}.`);
      // Of two who enter the first amount, the second hears of the other.
      if (bill.effectiveAmountMinor !== null && entry.reason === null)
        refuse(400, `The amount of this bill is recorded already: ${amountText(bill.effectiveAmountMinor, bill.currency)}. Correcting it needs a reason.`);
      // Entries add up instead of replacing one another: history lists them and amountChanges
      // counts them.
      records.put(supplierBillAmounts, { ...entry, id: crypto.randomUUID(), enteredByAssignmentId: assignment.id, recordedAt: now });
      changeAmount(records, { ...bill, effectiveAmountMinor: entry.amountMinor });
      return { billId: bill.id, amountMinor: entry.amountMinor, currency: bill.currency, recordedAt: now, replayed: false };
    },
  },

  adjust: {
    allow: (call, { billId }) => holdsAtBill(call, ["finance.supplier.bill.adjust"], billId),
    key: { field: "requestKey", space: "supplierFinance.bills.adjust" },
    run: ({ records, assignment, now }, { requestKey: _, ...input }) => {
      const bill = needStandingBill(records, input.billId);
      // Without an amount the bill counts as 0, so no revised amount of 0 or more passes the check
      // below; such a bill can still be cancelled.
      const inEffect = bill.effectiveAmountMinor ?? 0;
      // Of two people who both see 1_000, the first reduces it to 500; the second still sends
      // 1_000 and is refused instead of changing an amount they have not seen.
      if (input.previousAmountMinor !== inEffect) refuse(409, "The amount of this bill has changed meanwhile.");
      if (input.revisedAmountMinor !== null && input.revisedAmountMinor >= inEffect) {
        if (bill.knowledge === "awaiting_bill") refuse(400, "A reduction must be lower than the amount in effect. Enter a higher one as the billed amount.");
        refuse(400, "A reduction must be lower than the amount in effect. What was billed beyond it is another bill.");
      }
      // The answer renames id to adjustmentId and keeps back who approved.
      const {
        id,
        approvedByAssignmentId: _by,
        ...adjustment
      } = records.put(supplierBillAdjustments, {
        ...input,
        id: crypto.randomUUID(),
        approvedByAssignmentId: assignment.id,
        recordedAt: now,
      });
      // A cancellation puts the amount to 0, which frees what was settled on the bill as credit.
      changeAmount(records, { ...bill, effectiveAmountMinor: input.revisedAmountMinor ?? 0, cancelled: input.outcome === "cancellation" });
      return { ...adjustment, adjustmentId: id, replayed: false };
    },
  },

  dispute: {
    allow: (call, { billId }) => holdsAtBill(call, ["finance.supplier.bill.dispute"], billId),
    key: { field: "requestKey", space: "supplierFinance.bills.dispute" },
    run: ({ records, assignment, now }, { requestKey: _, ...input }) => {
      const bill = needStandingBill(records, input.billId);
      if (input.currency !== bill.currency) refuse(400, `This bill is in ${bill.currency}.`);
      const { reminderEligible } = billAmounts(records, bill);
      if (reminderEligible === null) refuse(400, "The amount of this bill is not known yet.");
      // With 1_000 owed and 600 disputed, another 400 can be disputed but not 401.
      if (input.disputedAmountMinor > reminderEligible) refuse(400, "The disputed amount is higher than the undisputed unpaid part of this bill.");
      // changesBefore keeps the number of amount changes so far, for resolveDispute to compare
      // with.
      const dispute = records.put(supplierBillDisputes, {
        ...input,
        id: crypto.randomUUID(),
        recordedByAssignmentId: assignment.id,
        recordedAt: now,
        changesBefore: amountChanges(records, bill.id),
        resolution: null,
      });
      const { billId, disputedAmountMinor, currency, reason, recordedAt } = dispute;
      return { disputeId: dispute.id, billId, disputedAmountMinor, currency, reason, recordedAt, replayed: false };
    },
  },

  resolveDispute: {
    allow: (call, { billId }) => holdsAtBill(call, ["finance.supplier.bill.dispute"], billId),
    key: { field: "requestKey", space: "supplierFinance.bills.resolveDispute" },
    run: ({ records, assignment, now }, { disputeId, billId, outcome, agreedAmountMinor, reason, evidenceReference }) => {
      const dispute = records.get(supplierBillDisputes, disputeId);
      // Covers an unknown dispute and one of another bill. allow looked at the branch of billId
      // alone, so the two must belong together.
      if (dispute?.billId !== billId) refuse(404, "This dispute was not found on this bill.");
      if (dispute.resolution) refuse(409, "This dispute is already resolved.");
      // An equal count means that neither an adjustment nor an entry came after the dispute. With
      // one entry before it, changesBefore is 1, and a new amount makes 2.
      if (outcome === "supplier_agreement" && amountChanges(records, billId) === dispute.changesBefore)
        refuse(400, "Record the agreed adjustment of the bill first.");
      const resolution = {
        id: crypto.randomUUID(),
        outcome,
        agreedAmountMinor,
        reason,
        evidenceReference,
        resolvedByAssignmentId: assignment.id,
        recordedAt: now,
      };
      // Stored under the same id, so the open dispute is replaced and billAmounts stops counting
      // it.
      records.put(supplierBillDisputes, { ...dispute, resolution });
      return { resolutionId: resolution.id, disputeId, billId, outcome, agreedAmountMinor, reason, recordedAt: now, replayed: false };
    },
  },

  history: {
    allow: (call, { billId }) => worksWithSuppliers(call) && holdsAtBill(call, SUPPLIER_RIGHTS, billId),
    run: ({ records }, { billId }) => {
      const bill = records.need(supplierBills, billId, "This bill was not found.");
      // Takes the last rows, last one first: of 1, 2, 3 with a limit of 2 it gives 3, 2.
      // toReversed copies, so the array passed in keeps its order.
      const latest = <T>(entries: readonly T[], limit: number) => entries.toReversed().slice(0, limit);
      return {
        bill: billAnswer(records, bill),
        amountEntries: latest(records.where(supplierBillAmounts, { billId }), 100).map(({ billId: _, ...entry }) => entry),
        adjustments: latest(records.where(supplierBillAdjustments, { billId }), 100).map(({ billId: _, ...adjustment }) => adjustment),
        disputes: latest(records.where(supplierBillDisputes, { billId }), 100).map(({ billId: _, changesBefore: _count, resolution, ...dispute }) => {
          // An open dispute is answered with null as its resolution; a resolved one is told
          // without the evidence reference.
          if (!resolution) return { ...dispute, resolution };
          const { evidenceReference: _evidence, ...told } = resolution;
          return { ...dispute, resolution: told };
        }),
        payouts: latest(records.where(supplierPayouts, { billId }), 200).map((payout) => ({
          id: payout.id,
          ...moneyAnswer(payout),
          verifiedByAssignmentId: payout.verifiedByAssignmentId,
        })),
        creditApplications: latest(records.where(supplierCreditApplications, { billId }), 200).map(
          ({ billId: _, settledMinor: _settled, ...application }) => application,
        ),
      };
    },
  },
};

/** For `allow`: an unknown bill lets the call pass, which then ends with "not found". */
export function holdsAtBill(call: GymCall, rights: readonly FinanceCapability[], billId: string): boolean {
  const bill = call.records.get(supplierBills, billId);
  return !bill || holdsOneOf(call, rights, bill.branchId);
}

/**
 * enterAmount, adjust and dispute start here, so a cancelled bill takes no further change through
 * them.
 */
export function needStandingBill(records: Records, billId: string): SupplierBill {
  const bill = records.need(supplierBills, billId, "This bill was not found.");
  return bill.cancelled ? refuse(400, "This bill was cancelled.") : bill;
}

/** An agreement may also have come as a new bill, whose amount was entered over the first. */
function amountChanges(records: Records, billId: string): number {
  return records.where(supplierBillAdjustments, { billId }).length + records.where(supplierBillAmounts, { billId }).length;
}

/**
 * Stores a bill with its new amount. What was paid on it or applied to it settles it anew, as far as nothing else has become of that
 * money; what the bill does not need is credit.
 */
function changeAmount(records: Records, bill: SupplierBill): void {
  records.put(supplierBills, bill);
  let owed = bill.effectiveAmountMinor ?? 0;
  const settle = <Part extends { amountMinor: number; settledMinor: number }>(part: Part, source: SupplierPayout): Part => {
    // Three limits: the size of the part itself, what it has settled plus what is still free of
    // its source, and what the bill still owes. A payout of 300 that settles 100 and has had 50
    // written off can give 100 + 150; with 500 owed it settles 250.
    const settledMinor = Math.min(part.amountMinor, part.settledMinor + creditOf(records, source).remaining, owed);
    owed -= settledMinor;
    return { ...part, settledMinor };
  };
  // Applied credit goes first, so a direct payout gives way: when 700 fall to 500, 400 applied
  // stay and a payout of 300 drops to 100. Each row is stored before the next is worked out,
  // because creditOf reads the stored applications; two from one payout could otherwise spend the
  // same credit.
  for (const application of records.where(supplierCreditApplications, { billId: bill.id })) {
    const source = records.get(supplierPayouts, application.sourcePayoutId);
    if (source) records.put(supplierCreditApplications, settle(application, source));
  }
  for (const payout of records.where(supplierPayouts, { billId: bill.id })) records.put(supplierPayouts, settle(payout, payout));
}
