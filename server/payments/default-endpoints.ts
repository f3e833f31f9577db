import { createHash } from "node:crypto";
import type { GymSeed } from "@/server/calls/gym-seed";
import { paymentEndpoints } from "@/server/records/payments/payments";

const ENDPOINTS = [
  { kind: "bank_account", label: "Current account" },
  { kind: "upi_merchant", label: "UPI QR at the desk" },
  { kind: "card_terminal", label: "Card machine" },
] as const;

/** No screen makes a receiving endpoint, and without one only cash can be confirmed. */
export function seedPaymentEndpoints({ records, random, now }: GymSeed): void {
  for (const endpoint of ENDPOINTS) {
    const id = random.id();
    const identityFingerprint = createHash("sha256").update(id).digest("hex").slice(0, 16);
    records.put(paymentEndpoints, { ...endpoint, id, identityFingerprint, branchIds: null, createdAt: now });
  }
}
