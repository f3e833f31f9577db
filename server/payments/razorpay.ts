/*
 * Keeps a gym's gateway set-up and turns captured online payments into payments of members. The
 * set-up is one record with the id `current`, beside a table that tells which gym holds a key id;
 * saving and removing must change both together. Secrets and the webhook's token are stored only
 * as hashes, and answers pass through `configAnswer`, which masks the set-up. A capture stays open
 * until it is allocated to a branch and to invoices, and from then on its payment decides who sees
 * it.
 */
import { createHash, randomBytes, scryptSync } from "node:crypto";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { type GatewayConfig, gatewayCaptures, gatewayConfigs, gatewayEvents, gatewayKeyOwners } from "@/server/records/payments/gateway";
import { invoices } from "@/server/records/payments/invoices";
import { paymentCollection } from "@/server/records/payments/payment-settings";
import { payments, voidedPayments } from "@/server/records/payments/payments";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { gatewayConfig, maskedConfig } from "./gateway-answers";
import { allocateCapture } from "./gateway-captures";
import { confirmationAnswer } from "./payment-answers";
import { notifyOfPayment } from "./payment-recording";
import { seesAnyPayments, seesPayments } from "./payment-rights";

export const razorpayConfigFamily = family("razorpayConfig", {
  get: { allow: isOwner, run: ({ records }) => configAnswer(gatewayConfig(records)) },

  save: {
    allow: isOwner,
    run: ({ records, gym, now }, { mode, keyId, keySecret, webhookSecret }) => {
      const known = gatewayConfig(records);
      // A key id that nobody holds counts as this gym's own, so only one held by another gym is
      // refused.
      if (keyId !== undefined && (records.get(gatewayKeyOwners, keyId)?.gymId ?? gym.id) !== gym.id) refuse(409, "These credentials are used by another gym.");
      // A field left out keeps its stored value, so that one secret can be changed without sending
      // the others again.
      const given = {
        mode: mode ?? known?.mode,
        keyId: keyId ?? known?.keyId,
        keySecretHash: keySecret === undefined ? known?.keySecretHash : hashOfSecret(keySecret),
        webhookSecretHash: webhookSecret === undefined ? known?.webhookSecretHash : hashOfSecret(webhookSecret),
      };
      if (!isComplete(given)) refuse(400, "The first time, the mode, the key id and both secrets are needed.");
      // Gives up the old key id when it changes. Otherwise it would stay claimed by this gym, and
      // no other gym could use it.
      if (known && known.keyId !== given.keyId) records.remove(gatewayKeyOwners, known.keyId);
      records.put(gatewayKeyOwners, { id: given.keyId, gymId: gym.id });
      // Only the first save makes a webhook address. Later ones keep the stored hash and answer
      // with a null path.
      const issued = known ? null : newWebhookToken();
      const webhookTokenHash = issued?.hash ?? known?.webhookTokenHash ?? "";
      const config = { ...given, id: "current" as const, webhookTokenHash, enabled: known?.enabled ?? false, updatedAt: now };
      return configAnswer(records.put(gatewayConfigs, config), issued?.path);
    },
  },

  rotateWebhookToken: {
    allow: isOwner,
    run: ({ records, now }) => {
      const { path, hash } = newWebhookToken();
      // The new hash replaces the old one, so the earlier address no longer matches what is
      // stored.
      return configAnswer(records.put(gatewayConfigs, { ...neededConfig(records), webhookTokenHash: hash, updatedAt: now }), path);
    },
  },

  setEnabled: {
    allow: isOwner,
    run: ({ records, now }, { enabled }) => configAnswer(records.put(gatewayConfigs, { ...neededConfig(records), enabled, updatedAt: now })),
  },

  remove: {
    allow: isOwner,
    run: ({ records }) => {
      // The key id is read from the set-up, so its claim has to go first; after the set-up is
      // removed, `neededConfig` would refuse.
      records.remove(gatewayKeyOwners, neededConfig(records).keyId);
      records.remove(gatewayConfigs, "current");
      return configAnswer(undefined);
    },
  },
});

/** The webhook's address is told once, in the answer that makes it. */
function configAnswer(config: GatewayConfig | undefined, webhookPath: string | null = null) {
  return { config: maskedConfig(config), webhookPath };
}

function neededConfig(records: Records): GatewayConfig {
  return gatewayConfig(records) ?? refuse(404, "The online payment gateway is not set up.");
}

function isComplete<T extends object>(fields: T): fields is { [Field in keyof T]: NonNullable<T[Field]> } {
  // Only undefined counts as missing. The return type lets the compiler treat every field as given
  // after the check in `save`.
  return Object.values(fields).every((value) => value !== undefined);
}

function hashOfSecret(secret: string): string {
  const salt = randomBytes(16);
  // A fresh salt makes the hash differ each time, even for the same secret, so the salt is kept in
  // front of it. The dot can part the two because base64url has no dot.
  return `${salt.toString("base64url")}.${scryptSync(secret, salt, 32).toString("base64url")}`;
}

function newWebhookToken(): { path: string; hash: string } {
  const token = randomBytes(32).toString("base64url");
  // The hash has no salt, so the same token always gives the same one and can be compared with it.
  // The token itself is only in the path.
  return { path: `/webhooks/razorpay/${token}`, hash: createHash("sha256").update(token).digest("base64url") };
}

export const razorpayPaymentsFamily = family("razorpayPayments", {
  status: { allow: isOwner, run: ({ records }) => ({ config: maskedConfig(gatewayConfig(records)), collectionMode: paymentCollection(records).mode }) },

  events: { allow: isOwner, run: ({ records }) => ({ events: records.all(gatewayEvents).toReversed() }) },

  captures: {
    list: {
      allow: seesAnyPayments,
      // Money belongs to no branch until it is allocated.
      run: (call) => ({
        captures: call.records
          .all(gatewayCaptures)
          .filter(({ paymentId }) => paymentId === null || seesPayments(call, receivingBranchOf(call, paymentId)))
          .toReversed()
          .map((capture) => ({ ...capture, allocated: capture.paymentId !== null })),
      }),
    },

    allocate: {
      // The capture has no branch yet, so both rights are asked for at the branch that is to
      // receive it.
      allow: ({ holds }, { receivingBranchId }) =>
        holds("finance.payment.confirm", receivingBranchId) && holds("finance.payment.verify_noncash", receivingBranchId),
      key: { field: "idempotencyKey" },
      run: (call, { captureId, receivingBranchId, allocations, retainedAdvanceMinor }) => {
        const { records } = call;
        const capture = records.need(gatewayCaptures, captureId, "This online payment was not found.");
        records.need(branches, receivingBranchId, "This branch was not found.");
        // These checks come before any write, so a refusal leaves the capture open.
        if (capture.paymentId !== null) refuse(409, "This online payment is already allocated.");
        if (capture.testMode) refuse(400, "A payment of the gateway's test mode cannot settle invoices.");
        if (paymentCollection(records).mode !== "razorpay") refuse(400, "This gym does not collect payments online now.");

        const [first] = allocations;
        // The capture is not asked whose money it is: the first named invoice decides the member.
        const { memberId } = records.need(invoices, first?.invoiceId ?? "", "This invoice was not found.");
        const { report, payment } = allocateCapture(call, capture, { memberId, receivingBranchId, allocations, retainedAdvanceMinor });
        notifyOfPayment(call, "payment_confirmed", report);
        const { amountMinor, currency, providerPaymentId, providerEventId } = capture;
        // Read back from the payment, because invoices that were not named may have drawn on the
        // advance: 50000 asked for can come back as 20000 with a further invoice of 30000. The
        // answer takes both the advance and the allocations from here, not from the input.
        const settled = confirmationAnswer(records, payment);
        const allocation = {
          id: crypto.randomUUID(),
          captureId,
          paymentId: payment.id,
          reportId: report.id,
          providerPaymentId,
          providerEventId,
          amountMinor,
          retainedAdvanceMinor: settled.retainedAdvanceMinor,
          currency,
          receiptReference: payment.receiptReference,
          allocations: settled.allocations.map(({ invoiceId, amountMinor }) => ({ invoiceId, amountMinor })),
        };
        return { allocation, replayed: false };
      },
    },
  },
});

function receivingBranchOf({ records }: Pick<GymCall, "records">, paymentId: string): string {
  // Looks among the voided payments too, so that a capture whose payment was voided can still be
  // placed at its branch.
  return (records.get(payments, paymentId) ?? records.need(voidedPayments, paymentId, "This payment was not found.")).receivingBranchId;
}
