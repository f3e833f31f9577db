import { type PaymentAttempt, restoredPaymentAttempt } from "./payment-submission";

/**
 * The one unconfirmed report of each account and gym, for as long as the application runs: whoever left the form with a
 * report of unknown outcome finds it here, and can send the same request again.
 */
const attempts = new Map<string, PaymentAttempt>();

export type GymPaymentAttempt = {
  read: () => PaymentAttempt | null;
  write: (attempt: PaymentAttempt) => void;
  clear: () => void;
  /** Changes nothing once another report stands here, so a late answer never touches it. */
  settle: (requestKey: string, next: PaymentAttempt | null) => void;
};

export const paymentAttemptStore = {
  forGym(accountId: string, businessId: string): GymPaymentAttempt {
    const identity = paymentAttemptIdentity(accountId, businessId);
    const write = (attempt: PaymentAttempt) => void attempts.set(identity, attempt);
    const clear = () => void attempts.delete(identity);
    return {
      read() {
        const attempt = attempts.get(identity);
        return attempt ? restoredPaymentAttempt(attempt) : null;
      },
      write,
      clear,
      settle(requestKey, next) {
        if (attempts.get(identity)?.requestKey !== requestKey) return;
        if (next) write(next);
        else clear();
      },
    };
  },
};

export function paymentAttemptIdentity(accountId: string, businessId: string): string {
  return `${accountId}|${businessId}|report`;
}
