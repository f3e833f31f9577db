/*
 * Defines the owner's Razorpay configuration and the path from a webhook event to an allocated
 * payment. Credentials go in through the save input, but the status output carries only flags and
 * the last four characters of the key id. Events may point to a capture, and allocating a capture
 * divides its money between invoices and an advance, giving a payment and a receipt. Configuration
 * and payments have separate contracts, which share the masked status.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, nonNegativeInteger, positiveInteger, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import { paymentCollectionModes } from "./payment-collection-modes";
import { amountMinor, amountMinorOrZero, currencyLetters } from "./payment-fields";
import { razorpayKeyIdSchema, razorpayModeSchema, razorpaySecretSchema } from "./razorpay-fields";

/**
 * Every field may be left out, so one secret can be sent without the others, but null is refused
 * and can't be used to clear a value. The secrets' pattern admits no blanks, so a pasted secret
 * with a blank at its end fails instead of being trimmed.
 */
export const razorpayConfigSaveInput = v.strictObject({
  mode: v.optional(razorpayModeSchema),
  keyId: v.optional(razorpayKeyIdSchema),
  keySecret: v.optional(razorpaySecretSchema),
  webhookSecret: v.optional(razorpaySecretSchema),
});

/**
 * Switching on and off has an input of its own; the save input is strict and would refuse an
 * enabled key.
 */
export const razorpayConfigEnabledInput = v.strictObject({ enabled: v.boolean() });

/** The configuration without its secrets: they are never answered. */
export const razorpayConfigStatus = v.object({
  configured: v.boolean(),
  mode: v.nullable(razorpayModeSchema),
  enabled: v.boolean(),
  keyIdLast4: v.nullable(text(4, 4)),
  hasKeySecret: v.boolean(),
  hasWebhookSecret: v.boolean(),
  hasWebhookToken: v.boolean(),
  updatedAt: v.nullable(v.string()),
});

export const razorpayConfigOutput = v.object({ config: razorpayConfigStatus, webhookPath: v.nullable(v.string()) });

/**
 * The provider's id needs 6 to 40 letters or digits after its prefix: "pay_ABC123" passes and
 * "pay_ABC12" doesn't. The currency may be any three capital letters, so a capture isn't refused
 * for a currency that gyms can't choose.
 */
export const razorpayPaymentCaptureRow = v.object({
  id: uuidText,
  providerPaymentId: v.pipe(v.string(), v.regex(/^pay_[A-Za-z0-9]{6,40}$/)),
  providerEventId: text(1, 200),
  amountMinor: positiveInteger,
  currency: currencyLetters,
  recordedAt: instant,
  allocated: v.boolean(),
  paymentId: v.nullable(uuidText),
  testMode: v.boolean(),
});

export const razorpayPaymentCaptureListOutput = v.object({ captures: v.array(razorpayPaymentCaptureRow) });

/**
 * At least one invoice is required, so a capture can't be kept wholly as advance, whereas a manual
 * confirmation may have no allocations. The input doesn't carry the captured amount, so the schema
 * can only bound each amount alone and can't compare their sum with it. The key needs 8 characters
 * after trimming: " abc1234 " has 7 left and is refused.
 */
export const razorpayAllocateInput = v.strictObject({
  captureId: uuidText,
  receivingBranchId: uuidText,
  allocations: v.pipe(v.array(v.strictObject({ invoiceId: uuidText, amountMinor })), v.minLength(1), v.maxLength(50)),
  retainedAdvanceMinor: amountMinorOrZero,
  idempotencyKey: trimmedText(8, 100),
});

/**
 * Carries a reportId as well as a paymentId, so an allocated capture can be followed through the
 * same report records as a manual payment.
 */
export const razorpayAllocateOutput = v.object({
  allocation: v.object({
    id: uuidText,
    captureId: uuidText,
    paymentId: uuidText,
    reportId: uuidText,
    providerPaymentId: v.string(),
    providerEventId: v.string(),
    amountMinor: positiveInteger,
    retainedAdvanceMinor: nonNegativeInteger,
    currency: currencyLetters,
    receiptReference: v.string(),
    allocations: v.array(v.object({ invoiceId: uuidText, amountMinor: positiveInteger })),
  }),
  replayed: v.boolean(),
});

/**
 * The event type is free text, so a type that the code doesn't know still fits. captureId is null
 * for an event without a capture.
 */
export const razorpayEventRow = v.object({
  id: uuidText,
  providerEventId: v.string(),
  eventType: v.string(),
  receivedAt: instant,
  captureId: v.nullable(uuidText),
});

export const razorpayEventListOutput = v.object({ events: v.array(razorpayEventRow) });

/**
 * The collection mode may be any of the modes, not just "razorpay", so a reader must look at it as
 * well as at the enabled flag.
 */
export const razorpayPaymentsStatusOutput = v.object({ config: razorpayConfigStatus, collectionMode: v.picklist(paymentCollectionModes) });

/**
 * All five calls answer with the same output, removal included, so a client can replace its copy
 * after each one. This is why the status has nullable fields: it must also describe a gym with no
 * stored credentials.
 */
export const razorpayConfigContract = {
  get: declare({ method: "GET", path: "/razorpay-config", summary: "Razorpay V2 configuration status, masked (owner only)", output: razorpayConfigOutput }),
  save: declare({
    method: "PUT",
    path: "/razorpay-config",
    summary: "Create or rotate Razorpay credentials (owner only)",
    input: razorpayConfigSaveInput,
    output: razorpayConfigOutput,
  }),
  rotateWebhookToken: declare({
    method: "POST",
    path: "/razorpay-config/webhook-token",
    summary: "Rotate the per-gym webhook path token (owner only)",
    output: razorpayConfigOutput,
  }),
  setEnabled: declare({
    method: "PUT",
    path: "/razorpay-config/enabled",
    summary: "Enable or disable webhook receipt recording (owner only)",
    input: razorpayConfigEnabledInput,
    output: razorpayConfigOutput,
  }),
  remove: declare({
    method: "DELETE",
    path: "/razorpay-config",
    summary: "Remove stored Razorpay credentials (owner only)",
    output: razorpayConfigOutput,
  }),
};

/**
 * Captures are nested one level deeper than status and events, so callers reach them as
 * captures.list and captures.allocate. Allocation is the only write here.
 */
export const razorpayPaymentsContract = {
  status: declare({
    method: "GET",
    path: "/razorpay-payments/status",
    summary: "Razorpay intake status: masked configuration and collection mode (owner only)",
    output: razorpayPaymentsStatusOutput,
  }),
  events: declare({
    method: "GET",
    path: "/razorpay-payments/events",
    summary: "Authenticated Razorpay webhook receipts for this gym, newest first (owner only)",
    output: razorpayEventListOutput,
  }),
  captures: {
    list: declare({
      method: "GET",
      path: "/razorpay-payments/captures",
      summary: "Razorpay captures awaiting or holding allocation",
      output: razorpayPaymentCaptureListOutput,
    }),
    allocate: declare({
      method: "POST",
      path: "/razorpay-payments/allocations",
      successStatus: 201,
      summary: "Allocate one Razorpay capture to invoices with an idempotency key",
      input: razorpayAllocateInput,
      output: razorpayAllocateOutput,
    }),
  },
};
