/*
 * Defines what is sent to record an expense claim and to reimburse one, and what comes back. The
 * claim row is the common piece: the list holds it, and both write answers return it, so a caller
 * can replace its copy after a write. Money fields and their proof rule come from
 * `supplier-fields`, shared with payouts and credit returns.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, isoDateSchema, nonNegativeInteger, uuidText } from "@/contracts/fields/fields";
import { amountMinor } from "@/contracts/payments/payment-fields";
import {
  isMoneyProven,
  movedMoney,
  nullableEvidence,
  nullableNote,
  nullableText,
  supplierCashLinkRequirementSchema,
  supplierFinanceCategorySchema,
  supplierFinancePermissionsOutput,
  verifiedMoneyFields,
} from "./supplier-fields";
import { SUPPLIER_LIST_LIMIT } from "./supplier-values";

/**
 * Both derived amounts admit 0, as an open claim has nothing reimbursed and a settled one nothing
 * outstanding.
 */
export const expenseClaimRowOutput = v.object({
  id: uuidText,
  branchId: uuidText,
  claimantAssignmentId: uuidText,
  category: supplierFinanceCategorySchema,
  currency: currencySchema,
  amountMinor,
  reimbursedAmountMinor: nonNegativeInteger,
  outstandingAmountMinor: nonNegativeInteger,
  incurredOn: isoDateSchema,
  status: v.picklist(["open", "partially_reimbursed", "reimbursed"]),
  description: nullableText,
  evidenceReference: nullableText,
  recordedByAssignmentId: uuidText,
  createdAt: instant,
});

export const expenseClaimCreateInput = v.strictObject({
  branchId: uuidText,
  /** Null for the caller's own claim. */
  claimantAssignmentId: v.nullable(uuidText),
  category: supplierFinanceCategorySchema,
  currency: currencySchema,
  amountMinor,
  incurredOn: isoDateSchema,
  description: nullableNote,
  evidenceReference: nullableEvidence,
  requestKey: clientRefSchema,
});

/**
 * The spread fields are each nullable, so the object alone would accept cash without a movement;
 * the check after it refuses that combination.
 */
export const expenseClaimReimburseInput = v.pipe(
  v.strictObject({
    claimId: uuidText,
    ...verifiedMoneyFields,
    requestKey: clientRefSchema,
  }),
  v.check((money) => isMoneyProven(money), "A cash reimbursement needs exactly one drawer outflow movement; non-cash needs independent evidence."),
);

export const expenseClaimListOutput = v.object({
  claims: v.pipe(v.array(expenseClaimRowOutput), v.maxLength(SUPPLIER_LIST_LIMIT)),
  permissions: supplierFinancePermissionsOutput,
});

export const expenseClaimCreateOutput = v.object({ claim: expenseClaimRowOutput, replayed: v.boolean() });

/**
 * `cashLink` is nullable because a payment by another method has no drawer movement to repeat.
 */
export const expenseClaimReimburseOutput = v.object({
  reimbursementId: uuidText,
  claimId: uuidText,
  ...movedMoney,
  paidByAssignmentId: uuidText,
  cashLink: v.nullable(supplierCashLinkRequirementSchema),
  claim: expenseClaimRowOutput,
  replayed: v.boolean(),
});
