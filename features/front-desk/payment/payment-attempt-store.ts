import { HELD_PAYMENT_PREFIX } from "@/data/local/scopes/held-payments";
import { registerKnownScope, scopeTag } from "@/data/local/scopes/scope-store";
import { noteOutboxChange } from "@/data/outbox/outbox-changes";
import { createAttemptStore, isStoredRequestKey, storedFields } from "@/data/saves/create-attempt-store";
import { secureStorage } from "@/platform/storage/secure-storage";
import { type PaymentAttempt, restoredPaymentAttempt } from "./payment-submission";

type GymPaymentAttempt = {
  read: () => Promise<PaymentAttempt | null>;
  /** Fails when the phone cannot store it: nothing may be sent then. */
  write: (attempt: PaymentAttempt) => Promise<void>;
  clear: () => Promise<void>;
  /** Changes nothing once another report stands here, so a late answer never touches it. */
  settle: (requestKey: string, next: PaymentAttempt | null) => Promise<void>;
};

const entryOf = createAttemptStore<PaymentAttempt, [scope: string]>({ storage: secureStorage, prefix: HELD_PAYMENT_PREFIX, check: checkedAttempt });

/** One step after the other, in the order in which they were asked for. */
let turn: Promise<unknown> = Promise.resolve();

function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const result = turn.then(step);
  turn = result.catch(() => undefined);
  return result;
}

/**
 * The one unconfirmed report of each account and gym. It is stored, encrypted, before it is sent: whoever left the form with a
 * report of unknown outcome finds it here, also after the application was ended, and can send the same request again.
 */
export const paymentAttemptStore = {
  forGym(accountId: string, businessId: string): GymPaymentAttempt {
    const entry = entryOf(scopeTag(accountId, businessId));
    // What cannot be read says nothing about a payment, and must not keep staff from the form.
    const readHeld = () => entry.read().catch(() => null);
    return {
      read: () =>
        inTurn(async () => {
          const attempt = await readHeld();
          return attempt && restoredPaymentAttempt(attempt);
        }),
      write: (attempt) =>
        inTurn(async () => {
          // Whoever counts unsent saves looks for them in the known gyms.
          await registerKnownScope({ accountId, businessId }).catch(() => undefined);
          await entry.write(attempt);
        }),
      clear: () => inTurn(entry.clear).finally(noteOutboxChange),
      settle: (requestKey, next) =>
        inTurn(async () => {
          if ((await readHeld())?.requestKey === requestKey) await (next ? entry.write(next) : entry.clear());
        }).finally(noteOutboxChange),
    };
  },
};

function checkedAttempt(stored: unknown): PaymentAttempt {
  const { requestKey, input, summary } = storedFields<PaymentAttempt>(stored);
  const { memberId, amountMinor } = storedFields<PaymentAttempt["input"]>(input);
  if (!isStoredRequestKey(requestKey) || typeof memberId !== "string" || !Number.isSafeInteger(amountMinor) || typeof summary !== "object" || !summary) {
    throw new Error("Saved payment attempt is invalid.");
  }
  return stored as PaymentAttempt;
}
