import type { GymSeed } from "@/server/calls/gym-seed";
import { paymentEndpoints } from "@/server/records/payments/payments";

const ENDPOINTS = [
  { kind: "bank_account", label: "Current account" },
  { kind: "upi_merchant", label: "UPI QR at the desk" },
  { kind: "card_terminal", label: "Card machine" },
] as const;

/** Without a place to receive it only cash can be confirmed, and a new gym has no account in its settings. No screen makes a terminal. */
export function seedPaymentEndpoints({ records, random, now }: GymSeed): void {
  for (const endpoint of ENDPOINTS) records.put(paymentEndpoints, { ...endpoint, id: random.id(), createdAt: now });
}
