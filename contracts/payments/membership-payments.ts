/*
 * Defines the shapes for taking membership payments that were made outside the online gateway. A
 * member's payment enters as a report, a confirmation turns a portion of it into a payment with
 * invoice allocations and a receipt, and receiving endpoints describe where money other than cash
 * arrives. Inputs are strict objects, so an unknown key is refused, while outputs are plain
 * objects, which drop unknown keys when parsed. Field groups that are spread into several schemas
 * keep the report, the confirmation and the receipt snapshot alike.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, nonNegativeInteger, positiveInteger, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import { amountMinor, amountMinorOrZero, reportedSourceTime } from "./payment-fields";
import { PAYMENT_ENDPOINT_KINDS, RECORDED_PAYMENT_METHODS, REPORTED_PAYMENT_METHODS } from "./payment-methods";

/**
 * For input only. Using it in an output would make records taken through the gateway fail.
 */
export const membershipPaymentMethodSchema = v.picklist(REPORTED_PAYMENT_METHODS);

/**
 * For output, where a record may also carry the gateway's method.
 */
export const membershipPaymentRecordedMethodSchema = v.picklist(RECORDED_PAYMENT_METHODS);

/**
 * Kinds are not payment methods, though "card_terminal" is in both lists. "upi" stands beside
 * "upi_merchant" and "bank_transfer" beside "bank_account", and cash has no kind at all, so the
 * two can't be compared as strings.
 */
export const membershipPaymentEndpointKindSchema = v.picklist(PAYMENT_ENDPOINT_KINDS);

/**
 * A literal, so a report or receipt with any other reference kind fails its schema.
 */
const internalReference = v.literal("internal_non_statutory");

// Reports: what a member says they paid.

export const membershipPaymentReportInput = v.strictObject({
  memberId: uuidText,
  receivingBranchId: uuidText,
  amountMinor,
  currency: currencySchema,
  method: membershipPaymentMethodSchema,
  reportedMoneyAt: v.nullable(reportedSourceTime),
  reportedExternalReference: v.nullable(trimmedText(1, 128)),
  requestKey: clientRefSchema,
});

/**
 * Spread into both the report and the receipt snapshot; a field added here becomes required in
 * both.
 */
const payerAndBranch = {
  memberId: uuidText,
  memberNumber: text(1, 32),
  memberName: text(1, 120),
  receivingBranchId: uuidText,
  receivingBranchName: text(1, 120),
};

/** A payment report as the server answers it. */
export const membershipPaymentReportInputOutput = v.object({
  id: uuidText,
  ...payerAndBranch,
  amountMinor: positiveInteger,
  confirmedAmountMinor: nonNegativeInteger,
  remainingAmountMinor: nonNegativeInteger,
  currency: currencySchema,
  method: membershipPaymentRecordedMethodSchema,
  reportedMoneyAt: v.nullable(instant),
  reportedExternalReference: v.nullable(text(0, 128)),
  acknowledgementReference: text(1, 80),
  referenceKind: internalReference,
  reportedAt: instant,
  status: v.picklist(["pending", "partially_confirmed", "resolved", "not_paid", "duplicate"]),
});

/**
 * The replayed flag stands beside the report and not in it, so queue entries, which copy the
 * report's fields, don't inherit it.
 */
export const membershipPaymentReportOutput = v.object({ report: membershipPaymentReportInputOutput, replayed: v.boolean() });

/** An open report with what the caller may do with it; the sync pull carries the same record. */
export const membershipPaymentReportQueueEntry = v.object({
  ...membershipPaymentReportInputOutput.entries,
  canConfirm: v.boolean(),
  canResolveNotPaid: v.boolean(),
  canLinkDuplicate: v.boolean(),
  assignmentId: uuidText,
});

export const membershipPaymentReportQueueOutput = v.object({ reports: v.array(membershipPaymentReportQueueEntry) });

// Confirmations: money that was verified, and the invoices that it settles.

const allocationRequest = v.strictObject({ invoiceId: uuidText, amountMinor });

/** Blanks around the reference are part of it, but it can't be made of blanks alone. */
const externalReference = v.pipe(
  text(1, 128),
  v.check((value) => value.trim() !== ""),
);

/**
 * Each amount is bounded on its own and no sums are compared: 50 allocations of 1 pass beside a
 * paymentAmountMinor of 1. An empty allocation list is valid too. The nullable fields must still
 * be sent, as null when there is nothing to say. The evidence reference goes through trimmedText,
 * but the external reference is kept as typed.
 */
export const membershipPaymentConfirmInput = v.strictObject({
  reportId: uuidText,
  requestKey: clientRefSchema,
  reportedPortionMinor: amountMinor,
  paymentAmountMinor: amountMinor,
  retainedAdvanceMinor: amountMinorOrZero,
  actualMoneyAt: v.nullable(reportedSourceTime),
  allocations: v.pipe(v.array(allocationRequest), v.maxLength(50)),
  evidenceKind: v.nullable(v.picklist(["bank_record", "merchant_record", "terminal_record"])),
  evidenceReference: v.nullable(trimmedText(1, 160)),
  receivingEndpointId: v.nullable(uuidText),
  externalReference: v.nullable(externalReference),
});

/**
 * Since outstandingBeforeMinor must be positive, a line for an invoice that had nothing left to
 * pay fails the output.
 */
export const membershipPaymentAllocationOutput = v.object({
  invoiceId: uuidText,
  invoiceReference: text(1, 80),
  invoiceAmountMinor: positiveInteger,
  outstandingBeforeMinor: positiveInteger,
  amountMinor: positiveInteger,
  currency: currencySchema,
});

/**
 * Spread into the confirmation and into the receipt's snapshot, so both describe the money with
 * the same fields. A change here alters the form of receipts as well.
 */
const confirmedMoney = {
  amountMinor: positiveInteger,
  retainedAdvanceMinor: nonNegativeInteger,
  currency: currencySchema,
  method: membershipPaymentRecordedMethodSchema,
  actualMoneyAt: v.nullable(instant),
  recordedAt: instant,
  verifiedAt: instant,
  allocations: v.array(membershipPaymentAllocationOutput),
};

export const membershipPaymentReceiptOutput = v.object({
  id: uuidText,
  paymentId: uuidText,
  receiptReference: text(1, 80),
  referenceKind: internalReference,
  issuedAt: instant,
  /** The facts of the payment as they stood when the receipt was issued. */
  snapshot: v.object({ ...payerAndBranch, ...confirmedMoney }),
});

/**
 * A confirmation may cover less than the report, so the portion stands apart from the payment's
 * amount. The nullable ids must be present even when there is no such record.
 */
export const membershipPaymentConfirmOutput = v.object({
  paymentId: uuidText,
  reportId: uuidText,
  reportedPortionMinor: positiveInteger,
  ...confirmedMoney,
  receipt: membershipPaymentReceiptOutput,
  cashMovementId: v.nullable(uuidText),
  replayed: v.boolean(),
  arrivalCorrectionId: v.nullable(uuidText),
});

export const membershipPaymentEligibleInvoicesInput = v.strictObject({ reportId: uuidText });

/**
 * An invoice of 5000 with 3000 allocated and 2000 outstanding fits, as does one with 0 allocated,
 * but an outstanding amount of 0 is refused. The list is not cut at its bound: 201 invoices make
 * the whole answer invalid.
 */
export const membershipPaymentEligibleInvoicesOutput = v.object({
  reportId: uuidText,
  invoices: v.pipe(
    v.array(
      v.object({
        invoiceId: uuidText,
        invoiceReference: text(1, 80),
        branchId: uuidText,
        branchName: text(1, 120),
        currency: currencySchema,
        issuedAmountMinor: positiveInteger,
        allocatedAmountMinor: nonNegativeInteger,
        outstandingAmountMinor: positiveInteger,
      }),
    ),
    v.maxLength(200),
  ),
});

// Receiving endpoints: the accounts and terminals at which other money than cash arrives.

const ownerAttested = v.literal("owner_attested_unverified");

/**
 * The fingerprint is exactly 16 lower-case hex digits; capitals or another length fail.
 */
export const membershipPaymentEndpointOutput = v.object({
  id: uuidText,
  kind: membershipPaymentEndpointKindSchema,
  /** Stands for the account number, payment address or terminal, which no answer carries. */
  identityFingerprint: v.pipe(v.string(), v.regex(/^[0-9a-f]{16}$/)),
  identityReviewStatus: ownerAttested,
  label: text(1, 100),
  branchIds: v.array(uuidText),
  createdAt: instant,
});

export const membershipPaymentEndpointListOutput = v.object({ endpoints: v.array(membershipPaymentEndpointOutput) });

export const membershipPaymentEndpointsAvailableInput = v.strictObject({ reportId: uuidText });

/**
 * Unlike the full endpoint record, an entry names one branch and carries no fingerprint. More than
 * 100 entries fail the schema.
 */
export const membershipPaymentEndpointsAvailableOutput = v.object({
  endpoints: v.pipe(
    v.array(
      v.object({
        id: uuidText,
        kind: membershipPaymentEndpointKindSchema,
        label: text(1, 100),
        branchId: uuidText,
        identityReviewStatus: ownerAttested,
      }),
    ),
    v.maxLength(100),
  ),
});

/**
 * The inner kind selects one option, and that option is strict, so a bank account that also
 * carries a vpa is refused.
 */
const endpointIdentity = v.variant("kind", [
  v.strictObject({ kind: v.literal("bank_account"), bankIfsc: trimmedText(1, 32), accountNumber: trimmedText(1, 64) }),
  v.strictObject({ kind: v.literal("upi_merchant"), vpa: trimmedText(1, 128) }),
  v.strictObject({ kind: v.literal("card_terminal"), merchantId: trimmedText(1, 128), terminalId: trimmedText(1, 128) }),
]);

/**
 * The kind is given twice, outside and inside the identity, and the variant can't see the outer
 * one. The check compares them once the object has its declared types: "bank_account" outside with
 * "upi_merchant" inside fails, and v.forward puts the issue on identity instead of the whole
 * input. At least one branch is required.
 */
export const membershipPaymentEndpointCreateInput = v.pipe(
  v.strictObject({
    kind: membershipPaymentEndpointKindSchema,
    identity: endpointIdentity,
    label: trimmedText(1, 100),
    branchIds: v.pipe(v.array(uuidText), v.minLength(1), v.maxLength(50)),
    requestKey: clientRefSchema,
  }),
  v.forward(
    v.check(({ kind, identity }) => kind === identity.kind, "identity fields must match the receiving endpoint kind"),
    ["identity"],
  ),
);

export const membershipPaymentEndpointCreateOutput = v.object({ endpoint: membershipPaymentEndpointOutput, replayed: v.boolean() });
