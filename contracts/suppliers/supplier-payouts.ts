/*
 * Defines the money paid to suppliers and what becomes of the part left as credit. A payout is the
 * source record: applying credit to a bill, returning it and writing it off all name it by
 * `sourcePayoutId`, and the credit row totals these three uses beside what remains. Payouts and
 * returns move real money, so both spread `verifiedMoneyFields` and check the proof; applying and
 * writing off move none and ask for no method or evidence.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, nonNegativeInteger, uuidText } from "@/contracts/fields/fields";
import { amountMinor } from "@/contracts/payments/payment-fields";
import {
  isMoneyProven,
  longReason,
  movedMoney,
  supplierCashLinkRequirementSchema,
  supplierFinancePermissionsOutput,
  supplierName,
  verifiedMoneyFields,
} from "./supplier-fields";
import { SUPPLIER_LIST_LIMIT } from "./supplier-values";

/**
 * For cash, `cashMovementId` must be set and the four evidence fields null; a bank transfer needs
 * the reverse. One filled evidence field beside a cash movement is enough to fail.
 */
export const supplierPayoutInput = v.pipe(
  v.strictObject({
    supplierId: uuidText,
    /** Null for an advance. */
    billId: v.nullable(uuidText),
    branchId: uuidText,
    ...verifiedMoneyFields,
    requestKey: clientRefSchema,
  }),
  v.check((money) => isMoneyProven(money), "Cash needs exactly one cash-session movement; non-cash needs independent evidence and no cash movement."),
);

/** The answer of a recorded payout and the row of the list alike, so rows carry `replayed` too. */
export const supplierPayoutOutput = v.object({
  payoutId: uuidText,
  supplier: supplierName,
  billId: v.nullable(uuidText),
  branchId: uuidText,
  ...movedMoney,
  verifiedByAssignmentId: uuidText,
  remainingCreditMinor: nonNegativeInteger,
  cashLink: v.nullable(supplierCashLinkRequirementSchema),
  replayed: v.boolean(),
});

/** What one payout left with the supplier. */
export const supplierCreditRowOutput = v.object({
  sourcePayoutId: uuidText,
  supplier: supplierName,
  billId: v.nullable(uuidText),
  currency: currencySchema,
  amountMinor,
  appliedAmountMinor: nonNegativeInteger,
  returnedAmountMinor: nonNegativeInteger,
  writtenOffAmountMinor: nonNegativeInteger,
  remainingAmountMinor: nonNegativeInteger,
  recordedAt: instant,
});

/**
 * Here `billId` cannot be null, unlike in a payout: credit is applied to a definite bill.
 */
export const supplierCreditApplyInput = v.strictObject({
  sourcePayoutId: uuidText,
  billId: uuidText,
  amountMinor,
  currency: currencySchema,
  requestKey: clientRefSchema,
});

/**
 * Follows the same proof rule as a payout, with a message of its own. It takes no `billId`, and
 * being strict it refuses one.
 */
export const supplierCreditReturnInput = v.pipe(
  v.strictObject({
    sourcePayoutId: uuidText,
    supplierId: uuidText,
    branchId: uuidText,
    ...verifiedMoneyFields,
    requestKey: clientRefSchema,
  }),
  v.check((money) => isMoneyProven(money), "A cash return needs exactly one receiving cash-session movement; non-cash needs independent evidence."),
);

/**
 * Carries a mandatory reason in place of proof. There is no currency field, and sending one fails
 * the parse.
 */
export const supplierWriteOffInput = v.strictObject({
  sourcePayoutId: uuidText,
  amountMinor,
  reason: longReason,
  requestKey: clientRefSchema,
});

export const supplierPayoutListOutput = v.object({
  payouts: v.pipe(v.array(supplierPayoutOutput), v.maxLength(SUPPLIER_LIST_LIMIT)),
  permissions: supplierFinancePermissionsOutput,
});

export const supplierCreditListOutput = v.object({
  credits: v.pipe(v.array(supplierCreditRowOutput), v.maxLength(SUPPLIER_LIST_LIMIT)),
  permissions: supplierFinancePermissionsOutput,
});

export const supplierCreditApplyOutput = v.object({
  applicationId: uuidText,
  sourcePayoutId: uuidText,
  billId: uuidText,
  amountMinor,
  currency: currencySchema,
  recordedAt: instant,
  replayed: v.boolean(),
});

/**
 * `cashLink` is null when no cash session movement has to be matched.
 */
export const supplierCreditReturnOutput = v.object({
  returnId: uuidText,
  sourcePayoutId: uuidText,
  supplierId: uuidText,
  branchId: uuidText,
  ...movedMoney,
  verifiedByAssignmentId: uuidText,
  cashLink: v.nullable(supplierCashLinkRequirementSchema),
  replayed: v.boolean(),
});

/**
 * Returns `remainingCreditMinor`, which may be 0 once the credit is used up.
 */
export const supplierWriteOffOutput = v.object({
  writeOffId: uuidText,
  sourcePayoutId: uuidText,
  amountMinor,
  reason: v.string(),
  approvedByAssignmentId: uuidText,
  recordedAt: instant,
  remainingCreditMinor: nonNegativeInteger,
  replayed: v.boolean(),
});
