/*
 * Defines what is sent and answered for suppliers and for their bills, from creation through
 * amounts, adjustments and disputes to the full history. Three inputs tie a picked value to a
 * nullable amount by comparing two booleans, so a mismatch in either direction is refused with one
 * message. Inputs are strict: unknown fields fail, and a nullable field must still be present.
 * Answers drop unknown fields and take stored texts without the length limits of the inputs.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, isoDateSchema, nameText, nonNegativeInteger, trimmedText, uuidText } from "@/contracts/fields/fields";
import { amountMinor, amountMinorOrZero } from "@/contracts/payments/payment-fields";
import {
  longReason,
  movedMoney,
  nullableEvidence,
  nullableNote,
  nullableText,
  supplierFinanceCategorySchema,
  supplierFinancePermissionsOutput,
  supplierName,
} from "./supplier-fields";
import { SUPPLIER_BILL_KNOWLEDGE, SUPPLIER_BILL_STATUSES, SUPPLIER_LIST_LIMIT } from "./supplier-values";

export const supplierBillKnowledgeSchema = v.picklist(SUPPLIER_BILL_KNOWLEDGE);

export const supplierBillStatusSchema = v.picklist(SUPPLIER_BILL_STATUSES);

/**
 * Shared by the input, the answer and the history entry, so a new outcome reaches all three; the
 * check in the adjust input must then decide whether it carries an amount.
 */
const adjustmentOutcome = v.picklist(["reduction", "cancellation"]);
/**
 * Only `supplier_agreement` goes with an amount; the check in the resolve input depends on this
 * exact spelling.
 */
const disputeOutcome = v.picklist(["supplier_agreement", "evidence_unchanged"]);
/**
 * Accepts 0 as well as null, and they differ: an outstanding amount of 0 is settled, while null
 * means that the amount is not known yet.
 */
const nullableAmount = v.nullable(nonNegativeInteger);
/**
 * Built on `amountMinor`, not on `amountMinorOrZero`: the absence of an amount is told by null,
 * not by 0.
 */
const nullablePositiveAmount = v.nullable(amountMinor);

export const supplierCreateInput = v.strictObject({ name: nameText(120), requestKey: clientRefSchema });

export const supplierOutput = v.object({ id: uuidText, name: v.string(), createdAt: instant });

export const supplierCreateOutput = v.object({ supplier: supplierOutput, replayed: v.boolean() });

/**
 * `maxLength` refuses a longer list rather than cutting it, so 501 suppliers would fail the whole
 * answer.
 */
export const supplierListOutput = v.object({ suppliers: v.pipe(v.array(supplierOutput), v.maxLength(SUPPLIER_LIST_LIMIT)) });

/** While a bill is awaited, its effective, outstanding and reminder-eligible amounts are null. */
export const supplierBillRowOutput = v.object({
  id: uuidText,
  supplier: supplierName,
  branchId: uuidText,
  category: supplierFinanceCategorySchema,
  currency: currencySchema,
  effectiveAmountMinor: v.nullable(amountMinorOrZero),
  paidAmountMinor: nonNegativeInteger,
  appliedAmountMinor: nonNegativeInteger,
  outstandingAmountMinor: nullableAmount,
  disputedOpenAmountMinor: nonNegativeInteger,
  reminderEligibleAmountMinor: nullableAmount,
  status: supplierBillStatusSchema,
  reference: nullableText,
  description: nullableText,
  dueOn: v.nullable(isoDateSchema),
  createdAt: instant,
});

export const supplierBillListOutput = v.object({
  bills: v.pipe(v.array(supplierBillRowOutput), v.maxLength(SUPPLIER_LIST_LIMIT)),
  permissions: supplierFinancePermissionsOutput,
});

/**
 * The two sides of the check must agree. "billed" with null gives true against false and fails,
 * "awaiting_bill" with 500 gives false against true and fails, and "awaiting_bill" with null gives
 * false on both sides and passes.
 */
export const supplierBillCreateInput = v.pipe(
  v.strictObject({
    supplierId: uuidText,
    branchId: uuidText,
    category: supplierFinanceCategorySchema,
    currency: currencySchema,
    knowledge: supplierBillKnowledgeSchema,
    amountMinor: nullablePositiveAmount,
    reference: v.nullable(trimmedText(1, 120)),
    description: nullableNote,
    dueOn: v.nullable(isoDateSchema),
    requestKey: clientRefSchema,
  }),
  v.check((bill) => (bill.knowledge === "billed") === (bill.amountMinor !== null), "A billed obligation needs an amount; awaiting-bill must be unknown."),
);

/**
 * Takes no `knowledge` field, and its amount cannot be null: whoever sends this knows the amount.
 */
export const supplierBillAmountInput = v.strictObject({
  billId: uuidText,
  amountMinor,
  currency: currencySchema,
  evidenceReference: nullableEvidence,
  reason: nullableNote,
  requestKey: clientRefSchema,
});

/**
 * A reduction to 1 passes as true equals true. A cancellation with 1 fails, because it must send
 * null instead of leaving the field out. `previousAmountMinor` may be 0, unlike the revised
 * amount.
 */
export const supplierBillAdjustInput = v.pipe(
  v.strictObject({
    billId: uuidText,
    outcome: adjustmentOutcome,
    /** The amount in effect as the caller read it. */
    previousAmountMinor: amountMinorOrZero,
    revisedAmountMinor: nullablePositiveAmount,
    reason: longReason,
    agreementReference: trimmedText(1, 200),
    requestKey: clientRefSchema,
  }),
  v.check(
    (adjustment) => (adjustment.outcome === "reduction") === (adjustment.revisedAmountMinor !== null),
    "A reduction needs a revised amount; a cancellation must not carry one.",
  ),
);

export const supplierBillDisputeInput = v.strictObject({
  billId: uuidText,
  disputedAmountMinor: amountMinor,
  currency: currencySchema,
  reason: longReason,
  evidenceReference: nullableEvidence,
  requestKey: clientRefSchema,
});

/**
 * The amount is compared with null and not tested for truth, since 0 is a valid agreement. Thus
 * "supplier_agreement" with 0 passes, while "evidence_unchanged" with 0 fails and needs null.
 */
export const supplierBillDisputeResolveInput = v.pipe(
  v.strictObject({
    disputeId: uuidText,
    billId: uuidText,
    outcome: disputeOutcome,
    agreedAmountMinor: v.nullable(amountMinorOrZero),
    reason: longReason,
    evidenceReference: nullableEvidence,
    requestKey: clientRefSchema,
  }),
  v.check(
    (resolution) => (resolution.outcome === "supplier_agreement") === (resolution.agreedAmountMinor !== null),
    "A supplier-agreement resolution needs the agreed amount.",
  ),
);

export const supplierBillIdInput = v.strictObject({ billId: uuidText });

export const supplierBillAmountOutput = v.object({
  billId: uuidText,
  amountMinor,
  currency: currencySchema,
  recordedAt: instant,
  replayed: v.boolean(),
});

/**
 * Echoes the adjustment with both amounts; `revisedAmountMinor` is null for a cancellation.
 */
export const supplierBillAdjustOutput = v.object({
  adjustmentId: uuidText,
  billId: uuidText,
  outcome: adjustmentOutcome,
  previousAmountMinor: nonNegativeInteger,
  revisedAmountMinor: nullablePositiveAmount,
  reason: v.string(),
  agreementReference: v.string(),
  recordedAt: instant,
  replayed: v.boolean(),
});

export const supplierBillDisputeOutput = v.object({
  disputeId: uuidText,
  billId: uuidText,
  disputedAmountMinor: amountMinor,
  currency: currencySchema,
  reason: v.string(),
  recordedAt: instant,
  replayed: v.boolean(),
});

/**
 * `agreedAmountMinor` keeps 0 and null apart, as the input does: agreed on nothing, or no
 * agreement.
 */
export const supplierBillDisputeResolveOutput = v.object({
  resolutionId: uuidText,
  disputeId: uuidText,
  billId: uuidText,
  outcome: disputeOutcome,
  agreedAmountMinor: nullableAmount,
  reason: v.string(),
  recordedAt: instant,
  replayed: v.boolean(),
});

const amountEntry = v.object({
  id: uuidText,
  amountMinor,
  currency: currencySchema,
  evidenceReference: nullableText,
  reason: nullableText,
  enteredByAssignmentId: uuidText,
  recordedAt: instant,
});

const adjustment = v.object({
  id: uuidText,
  outcome: adjustmentOutcome,
  previousAmountMinor: nonNegativeInteger,
  revisedAmountMinor: nullablePositiveAmount,
  reason: v.string(),
  agreementReference: v.string(),
  approvedByAssignmentId: uuidText,
  recordedAt: instant,
});

/**
 * The resolution is nested in its dispute, so the history needs no matching by id and a dispute
 * shows one resolution at most.
 */
const dispute = v.object({
  id: uuidText,
  disputedAmountMinor: amountMinor,
  currency: currencySchema,
  reason: v.string(),
  evidenceReference: nullableText,
  recordedByAssignmentId: uuidText,
  recordedAt: instant,
  /** Null while the dispute is open. */
  resolution: v.nullable(
    v.object({
      id: uuidText,
      outcome: disputeOutcome,
      agreedAmountMinor: nullableAmount,
      reason: v.string(),
      resolvedByAssignmentId: uuidText,
      recordedAt: instant,
    }),
  ),
});

/**
 * Spreads `movedMoney`, which leaves out the evidence fields and the cash movement.
 */
const payoutOfBill = v.object({
  id: uuidText,
  ...movedMoney,
  verifiedByAssignmentId: uuidText,
});

/**
 * `sourcePayoutId` names the payout whose leftover money was put towards this bill.
 */
const creditApplication = v.object({
  id: uuidText,
  sourcePayoutId: uuidText,
  amountMinor,
  currency: currencySchema,
  appliedByAssignmentId: uuidText,
  recordedAt: instant,
});

/**
 * Each list has its own cap, and exceeding one fails the whole history: 101 amount entries are
 * refused even when the other lists are empty.
 */
export const supplierBillHistoryOutput = v.object({
  bill: supplierBillRowOutput,
  amountEntries: v.pipe(v.array(amountEntry), v.maxLength(100)),
  adjustments: v.pipe(v.array(adjustment), v.maxLength(100)),
  disputes: v.pipe(v.array(dispute), v.maxLength(100)),
  payouts: v.pipe(v.array(payoutOfBill), v.maxLength(200)),
  creditApplications: v.pipe(v.array(creditApplication), v.maxLength(200)),
});
