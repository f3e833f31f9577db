import type { RecordedPaymentMethod } from "@/contracts/payments/payment-methods";

export const paymentMethodWords: Record<RecordedPaymentMethod, string> = {
  cash: "Cash",
  upi: "UPI",
  card_terminal: "Card terminal",
  bank_transfer: "Bank transfer",
  razorpay: "Razorpay",
};

/** The server may add a method that has no word yet; it shows as it is. */
export function paymentMethodLabel(method: string): string {
  return Object.hasOwn(paymentMethodWords, method) ? paymentMethodWords[method as RecordedPaymentMethod] : method;
}
