import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { gatewayConfigs, gatewayKeyOwners } from "@/server/records/payments/gateway";
import { invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { paymentCollections } from "@/server/records/payments/payment-settings";
import { allocateCapture, recordCapture } from "./gateway-captures";
import { writerAt } from "./sample-payment-steps";

const HOUR = 3_600_000;

/** The gym collects online: one payment is allocated, one waits, and one came from the gateway's test mode. */
export function seedGateway(seed: SampleGymSeed): void {
  const { records, random, gym, now, owner, staff } = seed;
  const ago = (hours: number) => new Date(Date.parse(now) - hours * HOUR).toISOString();
  const keyId = `rzp_live_${random.id().replaceAll("-", "").slice(0, 14)}`;
  // Hashes of nothing: no secret fits them.
  const hashes = { keySecretHash: random.id(), webhookSecretHash: random.id(), webhookTokenHash: random.id() };
  records.put(gatewayKeyOwners, { id: keyId, gymId: gym.id });
  records.put(gatewayConfigs, { id: "current", mode: "live", keyId, ...hashes, enabled: true, updatedAt: ago(700) });
  records.put(paymentCollections, { id: "current", mode: "razorpay", version: 1, updatedAt: ago(700) });

  const capture = (hours: number, amountMinor: number, testMode = false) =>
    recordCapture(writerAt(seed, owner, ago(hours)), { amountMinor, currency: gym.currency, testMode });
  capture(650, 100, true);
  const owed = records.where(invoices, { status: "active" }).find((invoice) => outstandingAmount(records, invoice) === invoice.amountMinor);
  if (owed) {
    const { memberId, branchId, amountMinor } = owed;
    const allocations = [{ invoiceId: owed.id, amountMinor }];
    allocateCapture(writerAt(seed, staff.admin, ago(28)), capture(30, amountMinor), {
      memberId,
      receivingBranchId: branchId,
      retainedAdvanceMinor: 0,
      allocations,
    });
  }
  capture(5, 180_000);
}
