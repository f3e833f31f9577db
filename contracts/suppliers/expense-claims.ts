import * as v from "valibot";
import { LARGEST_AMOUNT_MINOR } from "@/contracts/fields/currency-digits";
import { clientRefSchema, currencySchema, instant, integerFrom, isoDateSchema, nonNegativeInteger, uuidText } from "@/contracts/fields/fields";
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
import { SUPPLIER_LIST_LIMIT } from "./supplier-lists";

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

export const expenseClaimReimburseOutput = v.object({
  reimbursementId: uuidText,
  claimId: uuidText,
  ...movedMoney,
  paidByAssignmentId: uuidText,
  cashLink: v.nullable(supplierCashLinkRequirementSchema),
  claim: expenseClaimRowOutput,
  replayed: v.boolean(),
});

/** The one input of supplier finance that drops fields it does not know, and whose nullable fields may be left out. */
export const supplierFinanceSummaryInput = v.object({
  from: isoDateSchema,
  to: isoDateSchema,
  branchId: v.nullish(uuidText),
  currency: v.nullish(currencySchema),
});

export const supplierFinanceSummaryOutput = v.object({
  generatedAt: instant,
  businessDate: isoDateSchema,
  scope: v.object({ from: isoDateSchema, to: isoDateSchema, branchId: v.nullable(uuidText), currency: v.nullable(currencySchema) }),
  spend: v.object({
    totalMinor: nonNegativeInteger,
    supplierPayoutMinor: nonNegativeInteger,
    reimbursementMinor: nonNegativeInteger,
    byCategory: v.array(v.object({ category: supplierFinanceCategorySchema, amountMinor: nonNegativeInteger })),
    byCurrency: v.array(v.object({ currency: currencySchema, amountMinor: nonNegativeInteger })),
  }),
  returnsMinor: nonNegativeInteger,
  /** Negative when suppliers returned more than was spent. */
  netSpendMinor: integerFrom(-LARGEST_AMOUNT_MINOR, LARGEST_AMOUNT_MINOR),
  obligations: v.object({
    awaitingBillCount: nonNegativeInteger,
    billedOutstandingMinor: nonNegativeInteger,
    disputedOpenMinor: nonNegativeInteger,
    reminderEligibleMinor: nonNegativeInteger,
  }),
  credit: v.object({ remainingMinor: nonNegativeInteger, appliedMinor: nonNegativeInteger, writtenOffMinor: nonNegativeInteger }),
  claims: v.object({ outstandingMinor: nonNegativeInteger, reimbursedMinor: nonNegativeInteger }),
  permissions: supplierFinancePermissionsOutput,
});
