/*
 * Defines what happens to a payment report after it was recorded: closing it as not paid or
 * duplicate, correcting that when the money arrives after all, and reading the history of a report
 * or a member. A resolution's id is what a late arrival must quote, which ties the correction to
 * the outcome it overturns. The confirmation shapes are borrowed from the payments module, so a
 * late arrival is entered with the same fields as an ordinary confirmation.
 */
import * as v from "valibot";
import { currencySchema, instant, integerFrom, positiveInteger, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import {
  membershipPaymentConfirmInput,
  membershipPaymentConfirmOutput,
  membershipPaymentRecordedMethodSchema,
  membershipPaymentReportInputOutput,
} from "./membership-payments";
import { requestKeyWithoutNul, trimmedTextWithoutNul } from "./payment-fields";

const NUL_MESSAGE = "text cannot contain NUL";

const reason = trimmedTextWithoutNul(1000, NUL_MESSAGE);

const evidenceReference = trimmedTextWithoutNul(160, NUL_MESSAGE);

const resolutionOutcome = v.picklist(["not_paid", "duplicate"]);

const notPaidEvidenceKind = v.picklist(["failed", "cancelled", "not_sent"]);

/**
 * Fields common to both kinds of resolution, spread into each branch below.
 */
const resolvedReport = { reportId: uuidText, assignmentId: uuidText, requestKey: requestKeyWithoutNul(NUL_MESSAGE) };

/**
 * The outcome selects the branch, and each branch is strict. A not_paid resolution needs evidence
 * and its kind, and a duplicate needs the other report's id; sending one branch's extra fields
 * with the other outcome is refused.
 */
export const membershipPaymentResolutionInput = v.variant("outcome", [
  v.strictObject({ ...resolvedReport, outcome: v.literal("not_paid"), reason, evidenceReference, evidenceKind: notPaidEvidenceKind }),
  v.strictObject({ ...resolvedReport, outcome: v.literal("duplicate"), reason, duplicateOfReportId: uuidText }),
]);

/**
 * The stored event is flat where the input is split, so fields belonging to the other outcome are
 * nullable. A duplicate, for example, can carry null evidence.
 */
export const membershipPaymentResolutionEvent = v.object({
  id: uuidText,
  reportId: uuidText,
  outcome: resolutionOutcome,
  reason: v.string(),
  evidenceReference: v.nullable(v.string()),
  evidenceKind: v.nullable(notPaidEvidenceKind),
  duplicateOfReportId: v.nullable(uuidText),
  duplicateOfAcknowledgementReference: v.nullable(v.string()),
  recordedByAssignmentId: uuidText,
  recordedAt: instant,
});

export const membershipPaymentResolutionOutput = v.object({ resolution: membershipPaymentResolutionEvent, replayed: v.boolean() });

/**
 * Spreading entries brings over the confirm fields only, not any check piped onto that schema. The
 * added check demands equal amounts: 5000 paid with a reported portion of 5000 passes, while 5000
 * with 3000 is refused.
 */
export const membershipPaymentLateArrivalInput = v.pipe(
  v.strictObject({
    ...membershipPaymentConfirmInput.entries,
    assignmentId: uuidText,
    resolutionId: uuidText,
    correctionReason: reason,
    correctionEvidenceReference: evidenceReference,
  }),
  v.check(
    ({ paymentAmountMinor, reportedPortionMinor }) => paymentAmountMinor === reportedPortionMinor,
    "Late arrival must confirm the same actual and reported portion amount",
  ),
);

/** Money that arrived after its report had been resolved. */
export const membershipPaymentArrivalCorrectionEvent = v.object({
  id: uuidText,
  reportId: uuidText,
  resolutionId: uuidText,
  paymentId: uuidText,
  reason: v.string(),
  evidenceReference: v.string(),
  recordedByAssignmentId: uuidText,
  recordedAt: instant,
});

export const membershipPaymentReportHistoryInput = v.strictObject({ reportId: uuidText });

/**
 * Each capped list has its own truncated flag, because duplicates stop at 100 and confirmations at
 * 50. The resolution and its correction are separate fields, so a correction does not displace the
 * outcome it corrects.
 */
export const membershipPaymentReportHistoryOutput = v.object({
  report: membershipPaymentReportInputOutput,
  assignmentId: uuidText,
  canCorrectLateArrival: v.boolean(),
  resolution: v.nullable(membershipPaymentResolutionEvent),
  arrivalCorrection: v.nullable(membershipPaymentArrivalCorrectionEvent),
  linkedDuplicates: v.pipe(v.array(v.object({ reportId: uuidText, acknowledgementReference: v.string() })), v.maxLength(100)),
  confirmations: v.pipe(v.array(membershipPaymentConfirmOutput), v.maxLength(50)),
  duplicatesTruncated: v.boolean(),
  confirmationsTruncated: v.boolean(),
});

export const membershipPaymentResolvedReportsOutput = v.object({
  reports: v.pipe(
    v.array(v.object({ reportId: uuidText, acknowledgementReference: v.string(), memberName: v.string(), outcome: resolutionOutcome, recordedAt: instant })),
    v.maxLength(100),
  ),
  truncated: v.boolean(),
});

export const membershipPaymentHistoryStatusSchema = v.picklist(["pending", "confirmed", "resolved", "voided"]);

/**
 * One row can describe a report with or without a payment, so paymentId and both references may be
 * null while reportId is required.
 */
export const membershipPaymentHistoryRowOutput = v.object({
  reportId: uuidText,
  paymentId: v.nullable(uuidText),
  acknowledgementReference: text(1, 80),
  occurredAt: instant,
  amountMinor: positiveInteger,
  currency: currencySchema,
  method: membershipPaymentRecordedMethodSchema,
  receivingBranchId: uuidText,
  receivingBranchName: text(1, 120),
  status: membershipPaymentHistoryStatusSchema,
  externalReference: v.nullable(text(0, 128)),
  receiptReference: v.nullable(text(0, 80)),
});

/**
 * An omitted limit becomes 25; 0 and 101 are refused. The upper bound matches the cap on the rows
 * returned.
 */
export const membershipPaymentMemberHistoryInput = v.strictObject({
  memberId: uuidText,
  cursor: v.optional(trimmedText(1, 400)),
  limit: v.optional(integerFrom(1, 100), 25),
});

/**
 * nextCursor has the same 400-character ceiling as the cursor input, so a returned cursor is not
 * too long to send back.
 */
export const membershipPaymentMemberHistoryOutput = v.object({
  payments: v.pipe(v.array(membershipPaymentHistoryRowOutput), v.maxLength(100)),
  nextCursor: v.nullable(text(0, 400)),
});
