/*
 * Builds the valibot schemas for cash taken out of a drawer for the bank: its verification,
 * correction, return, discrepancy and reclassification. Requests are strict objects, so an unknown
 * key fails the parse; answers are plain objects, which drop unknown keys. Fields that several
 * records need are kept as bare objects and spread into each schema. Schemas are built while the
 * module loads, so a shared constant has to stand above its first use. The id of the removal
 * movement ties most of these records together.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, lowerCasedUuid, nonNegativeInteger, positiveInteger, uuidText } from "@/contracts/fields/fields";
import { amountMinor } from "@/contracts/payments/payment-fields";
import { cashNote, cashReference, optionalId, optionalNote } from "./cash-fields";
import { cashBetweenSessionChangeOutput, cashHandoverOutput, cashMovementOutput } from "./cash-movements";
import { cashCountOutput, cashSessionSummaryOutput } from "./cash-sessions";
import {
  CASH_DEPOSIT_EVIDENCE_KINDS,
  CASH_DEPOSIT_LIST_LIMIT,
  CASH_DEPOSIT_STATES,
  CASH_RECLASSIFICATION_KINDS,
  CASH_RECLASSIFICATION_STATUSES,
  CASH_SESSION_HANDOVER_LIMIT,
  CASH_SESSION_MOVEMENT_LIMIT,
} from "./cash-values";

const evidenceKind = v.picklist(CASH_DEPOSIT_EVIDENCE_KINDS);
const reclassificationKind = v.picklist(CASH_RECLASSIFICATION_KINDS);
const requestStatus = v.picklist(CASH_RECLASSIFICATION_STATUSES);
const nullableText = v.nullable(v.string());
/**
 * A missing key, undefined and null all pass and stay as they are, because no default is given.
 */
const optionalInstant = v.nullish(instant);

/**
 * The texts are plain strings here, although the requests bound them with cashNote and
 * cashReference: the limits apply when a record is made, not when it is read back.
 */
const depositVerification = v.object({
  id: uuidText,
  amountMinor: positiveInteger,
  accountReference: v.string(),
  bankTransactionReference: v.string(),
  evidenceKind,
  evidenceReference: v.string(),
  creditedAt: v.nullable(instant),
  verifiedBy: uuidText,
  verifiedAt: instant,
  /** A corrected verification stays listed; its amount is unresolved again. */
  correction: v.nullable(v.object({ reason: v.string(), correctedBy: uuidText, correctedAt: instant })),
});

const depositReturn = v.object({
  movementId: uuidText,
  amountMinor: positiveInteger,
  handlerAssignmentId: uuidText,
  recordedBy: uuidText,
  recordedAt: instant,
  evidenceReference: nullableText,
});

/**
 * The reclassification is null until there is one. It has no amount of its own, so readers take
 * the amount of the discrepancy around it.
 */
export const cashDepositDiscrepancyOutput = v.object({
  id: uuidText,
  removalMovementId: uuidText,
  currency: currencySchema,
  amountMinor: positiveInteger,
  reason: v.string(),
  reference: nullableText,
  resolvedBy: uuidText,
  resolvedAt: instant,
  reclassification: v.nullable(
    v.object({ kind: reclassificationKind, reason: v.string(), reference: nullableText, reclassifiedBy: uuidText, reclassifiedAt: instant }),
  ),
});

/** One removal of cash for the bank, with everything that accounts for it. */
export const cashDepositOutput = v.object({
  removalMovementId: uuidText,
  branchId: uuidText,
  canResolveDiscrepancy: v.boolean(),
  currency: currencySchema,
  amountMinor: positiveInteger,
  handlerAssignmentId: uuidText,
  recordedBy: uuidText,
  recordedAt: instant,
  returnedAmountMinor: nonNegativeInteger,
  allocatedAmountMinor: nonNegativeInteger,
  verifiedAmountMinor: nonNegativeInteger,
  discrepancyAmountMinor: nonNegativeInteger,
  outstandingAmountMinor: nonNegativeInteger,
  state: v.picklist(CASH_DEPOSIT_STATES),
  verifications: v.array(depositVerification),
  returns: v.array(depositReturn),
  discrepancies: v.array(cashDepositDiscrepancyOutput),
});

/**
 * Unlike cashDepositOutput, this has a corrected amount and a reconciled flag, but no state and no
 * lists. Each amount is checked by itself: the schema does not compare the parts with amountMinor,
 * so whoever fills the record has to keep them consistent.
 */
export const cashDepositReconciliationOutput = v.object({
  removalMovementId: uuidText,
  branchId: uuidText,
  currency: currencySchema,
  amountMinor: positiveInteger,
  correctedAmountMinor: nonNegativeInteger,
  verifiedAmountMinor: nonNegativeInteger,
  returnedAmountMinor: nonNegativeInteger,
  discrepancyAmountMinor: nonNegativeInteger,
  outstandingAmountMinor: nonNegativeInteger,
  reconciled: v.boolean(),
});

/**
 * Kept as bare fields, not as a schema, because one answer nests it as it is and another spreads
 * it with extra fields. Who decided and when are both null-able, which leaves room for a request
 * that is still pending.
 */
const reclassificationRequest = {
  id: uuidText,
  discrepancyId: uuidText,
  kind: reclassificationKind,
  amountMinor: positiveInteger,
  status: requestStatus,
  requestedBy: uuidText,
  requestedAt: instant,
  decidedBy: v.nullable(uuidText),
  decidedAt: v.nullable(instant),
};

/**
 * The limits refuse a longer list; they do not shorten it. With 201 movements the parse fails, so
 * the list has to be cut to 200 beforehand and movementsTruncated set to tell the reader. Counts,
 * changes and deposits have no limit here.
 */
export const cashSessionDetailOutput = v.object({
  session: cashSessionSummaryOutput,
  counts: v.array(cashCountOutput),
  movements: v.pipe(v.array(cashMovementOutput), v.maxLength(CASH_SESSION_MOVEMENT_LIMIT)),
  movementsTruncated: v.boolean(),
  changes: v.array(cashBetweenSessionChangeOutput),
  handovers: v.pipe(v.array(cashHandoverOutput), v.maxLength(CASH_SESSION_HANDOVER_LIMIT)),
  deposits: v.array(cashDepositOutput),
});

/**
 * The evidence is required and has to hold text after trimming: a reference of " " is refused.
 * Only the time of the credit may be left out or null.
 */
const bankCredit = {
  accountReference: cashReference,
  bankTransactionReference: cashReference,
  evidenceKind,
  evidenceReference: cashNote,
  creditedAt: optionalInstant,
};

export const cashDepositVerifyInput = v.strictObject({
  removalMovementId: lowerCasedUuid,
  amountMinor,
  ...bankCredit,
  requestKey: clientRefSchema,
});

/**
 * A correction applies to the verification as a whole, so a request that also sends an amount is
 * refused as having an unknown key.
 */
export const cashDepositCorrectionInput = v.strictObject({ verificationId: lowerCasedUuid, reason: cashNote, requestKey: clientRefSchema });

export const cashDepositDiscrepancyInput = v.strictObject({
  removalMovementId: lowerCasedUuid,
  amountMinor,
  reason: cashNote,
  reference: optionalNote,
  requestKey: clientRefSchema,
});

const reclassification = {
  discrepancyId: lowerCasedUuid,
  amountMinor,
  reason: cashNote,
  reference: optionalNote,
  requestKey: clientRefSchema,
};

/**
 * The kind selects which strict object applies, so the fields of one kind are refused in the
 * other. A "verified_deposit" that sends sessionId fails, and so does a "physical_return" that
 * sends accountReference. A new field common to both belongs in the shared reclassification
 * object.
 */
export const cashDepositDiscrepancyReclassifyInput = v.variant("kind", [
  v.strictObject({ kind: v.literal("verified_deposit"), ...reclassification, ...bankCredit }),
  v.strictObject({
    kind: v.literal("physical_return"),
    ...reclassification,
    sessionId: lowerCasedUuid,
    description: cashNote,
    handlerAssignmentId: optionalId,
    evidenceReference: optionalNote,
  }),
]);

/**
 * An empty request {} comes out as { status: "pending" }. The default replaces a missing or
 * undefined status only; null is refused.
 */
export const cashDepositReclassificationRequestsInput = v.strictObject({
  removalMovementId: v.optional(lowerCasedUuid),
  status: v.optional(requestStatus, "pending"),
});

/**
 * The request has no verdict in it, so whether it means approval or rejection has to come from the
 * procedure that receives it.
 */
export const cashDepositDiscrepancyReclassificationDecisionInput = v.strictObject({ requestId: lowerCasedUuid });

export const cashDepositVerifyOutput = v.object({ deposit: cashDepositOutput, replayed: v.boolean() });

export const cashDepositCorrectionOutput = v.object({ deposit: cashDepositOutput, replayed: v.boolean() });

/**
 * Gives recording and reclassifying the same tail: the one discrepancy, the totals after it and
 * the list of discrepancies.
 */
const afterDiscrepancy = {
  discrepancy: cashDepositDiscrepancyOutput,
  reconciliation: cashDepositReconciliationOutput,
  discrepancies: v.array(cashDepositDiscrepancyOutput),
  replayed: v.boolean(),
};

export const cashDepositDiscrepancyRecordOutput = v.object(afterDiscrepancy);

export const cashDepositDiscrepancyReclassifyOutput = v.object({ request: v.object(reclassificationRequest), ...afterDiscrepancy });

export const cashDepositReclassificationRequestsOutput = v.object({
  requests: v.array(
    v.object({ ...reclassificationRequest, removalMovementId: uuidText, branchId: uuidText, canDecide: v.boolean(), raisedByViewer: v.boolean() }),
  ),
  truncated: v.boolean(),
});

// Records of procedures that the application does not call.

export const cashBankCreditRecordInput = v.strictObject({
  currency: currencySchema,
  amountMinor,
  accountReference: cashReference,
  bankTransactionReference: cashReference,
  creditedAt: optionalInstant,
  /** A corrected verification that this credit verifies again. */
  reverifiesVerificationId: v.optional(lowerCasedUuid),
  requestKey: clientRefSchema,
});

export const cashBankCreditRecordOutput = v.object({
  id: uuidText,
  currency: currencySchema,
  amountMinor: positiveInteger,
  accountReference: v.string(),
  bankTransactionReference: v.string(),
  creditedAt: v.nullable(instant),
  recordedBy: uuidText,
  recordedAt: instant,
});

/**
 * Only the allocation and the new removal are named. The removal that the amount comes from has to
 * be found through the allocation.
 */
export const cashDepositReassignmentInput = v.strictObject({
  allocationId: lowerCasedUuid,
  toRemovalMovementId: lowerCasedUuid,
  amountMinor,
  reason: cashNote,
  requestKey: clientRefSchema,
});

export const cashDepositReassignmentOutput = v.object({
  id: uuidText,
  allocationId: uuidText,
  toRemovalMovementId: uuidText,
  amountMinor: positiveInteger,
  reason: v.string(),
  reassignedBy: uuidText,
  reassignedAt: instant,
  replayed: v.boolean(),
});

/**
 * A list of 101 deposits fails the parse, so it has to be cut to 100 first, with truncated set.
 */
export const cashDepositsOutput = v.object({
  deposits: v.pipe(v.array(cashDepositOutput), v.maxLength(CASH_DEPOSIT_LIST_LIMIT)),
  truncated: v.boolean(),
});
