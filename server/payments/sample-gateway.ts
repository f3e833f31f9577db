/*
 * Writes the key's owner and the gateway configuration straight into the records, then switches
 * online collection on through the owner's call. Captures follow in order of time, and the middle
 * one is made and allocated only if an active invoice without any payment is found.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { gatewayConfigs, gatewayKeyOwners } from "@/server/records/payments/gateway";
import { invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { recordCapture } from "./gateway-captures";

/** The gym collects online: one payment is allocated, one waits, and one came from the gateway's test mode. */
export function seedGateway({ as, records, random, gym, now, owner, staff }: SampleGymSeed): void {
  const updatedAt = daysAgo(now, 29);
  const keyId = `rzp_live_${random.id().replaceAll("-", "").slice(0, 14)}`;
  // Hashes of nothing: no secret fits them.
  const hashes = { keySecretHash: random.id(), webhookSecretHash: random.id(), webhookTokenHash: random.id() };
  // Owner and configuration share one keyId, so the key leads back to this gym.
  records.put(gatewayKeyOwners, { id: keyId, gymId: gym.id });
  records.put(gatewayConfigs, { id: "current", mode: "live", keyId, ...hashes, enabled: true, updatedAt });
  as(owner, updatedAt).paymentCollection.update({ expectedVersion: 0, mode: "razorpay" });

  const capture = (days: number, amountMinor: number, testMode = false) =>
    recordCapture({ records, now: daysAgo(now, days) }, { amountMinor, currency: gym.currency, testMode });
  capture(27, 100, true);
  // Equal amounts mean that nothing was paid yet, so a capture of the full amount settles the
  // invoice and retains no advance.
  const owed = records.where(invoices, { status: "active" }).find((invoice) => outstandingAmount(records, invoice) === invoice.amountMinor);
  if (owed) {
    const { id: invoiceId, branchId: receivingBranchId, amountMinor } = owed;
    const settled = { receivingBranchId, allocations: [{ invoiceId, amountMinor }], retainedAdvanceMinor: 0 };
    // The capture is recorded while the argument is built, dated 1.3 days ago; the allocation is
    // dated 0.1 day, or 2.4 hours, after it.
    as(staff.admin, daysAgo(now, 1.2)).razorpayPayments.captures.allocate({ captureId: capture(1.3, amountMinor).id, ...settled });
  }
  capture(0.2, 180_000);
}
