/*
 * Names the ways in which a gym collects payments and translates between the stored collection
 * mode and an on/off switch for Razorpay. Only "razorpay" reads as on; cash, manual UPI and
 * unknown modes all read as off. The texts for notes, saves and failures are kept here too, so the
 * panel needs no wording rules of its own for them.
 */
import type { FailureKind } from "@/api/read-failure";
import type { PaymentCollectionMode } from "@/contracts/payments/payment-collection-modes";

/**
 * The keys are checked against the contract's modes yet keep their literal types. The list below
 * picks entries by position, so cash must stay first and manual UPI second.
 */
export const paymentCollectionWays = [
  { key: "cash", label: "Cash" },
  { key: "manual_upi", label: "Manual UPI" },
  { key: "razorpay", label: "Razorpay" },
] as const satisfies readonly { key: PaymentCollectionMode; label: string }[];

export const alwaysOnPaymentWays = [
  { ...paymentCollectionWays[0], place: "At the desk" },
  { ...paymentCollectionWays[1], place: "Gym’s own UPI ID" },
] as const;

export const paymentCollectionNotes = [
  "Changing the Razorpay switch never rewrites existing collections.",
  "Razorpay events are kept as records in every mode, including after a switch or cancellation.",
  "Cash and manual UPI entries stay available whether Razorpay is on or off.",
] as const;

export const razorpayNotEnabledCopy = "Razorpay is not enabled on this server yet. Credentials cannot be saved until it is.";

/** A way that this build does not know goes by its own name. */
export function paymentCollectionWay(key: string): { key: string; label: string } {
  // An unknown "card" comes back with "card" as both key and label, so a caller always has
  // something to show.
  return paymentCollectionWays.find((way) => way.key === key) ?? { key, label: key };
}

export function razorpaySwitchOn(mode: string): boolean {
  return mode === "razorpay";
}

/** Cash and manual UPI are always on, so a gym that was set to cash alone ends with manual UPI. */
export function razorpaySwitchMode(on: boolean): PaymentCollectionMode {
  return on ? "razorpay" : "manual_upi";
}

export function paymentCollectionSavedCopy(mode: string): string {
  return razorpaySwitchOn(mode)
    ? "Razorpay is on. Captured payments will be posted to members automatically."
    : "Razorpay is off. Captured payments stay here for your review.";
}

export function paymentCollectionFailureCopy(kind: FailureKind): string {
  switch (kind) {
    case "conflict":
      return "The collection mode changed since this page loaded. Reload and choose again.";
    case "invalid":
      return "That is already the gym’s collection mode.";
    case "forbidden":
      return "Only the gym owner can change how payments are collected.";
    default:
      return "The collection mode could not be saved. Try again.";
  }
}
