/*
 * Keeps the request key of an unsettled check-out per account, business and visit, on top of the
 * shared attempt store. That helper gets the storage, a prefix and a check for what is read back;
 * the methods that take a full owner bind it first and then call the bound entry.
 */
import { type AttemptEntry, createAttemptStore, isStoredRequestKey, storedFields } from "@/data/saves/create-attempt-store";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

/** A check-out whose outcome is not settled yet. It goes to the server under this key only. */
export type CheckOutAttempt = { requestKey: string };

type VisitOwner = [accountId: string, businessId: string, visitId: string];

/** The saved attempt of one visit. */
export type VisitAttemptStore = AttemptEntry<CheckOutAttempt>;

type CheckOutAttemptStore = {
  read: (...owner: VisitOwner) => Promise<CheckOutAttempt | null>;
  write: (...entry: [...VisitOwner, CheckOutAttempt]) => Promise<void>;
  clear: (...owner: VisitOwner) => Promise<void>;
  forVisit: (...owner: VisitOwner) => VisitAttemptStore;
};

export function createLiveCheckOutAttemptStore(storage: KeyValueBackend): CheckOutAttemptStore {
  // The owner account, gym, local:checkin-1 is stored as
  // tovrek_live_checkout_account_gym_local:checkin-1. Under another prefix, attempts already on
  // the device would no longer be found.
  const forVisit = createAttemptStore<CheckOutAttempt, VisitOwner>({ storage, prefix: "tovrek_live_checkout", check: checkedAttempt });
  return {
    read: (...owner) => forVisit(...owner).read(),
    write: (accountId, businessId, visitId, attempt) => forVisit(accountId, businessId, visitId).write(attempt),
    clear: (...owner) => forVisit(...owner).clear(),
    forVisit,
  };
}

export const liveCheckOutAttemptStore = createLiveCheckOutAttemptStore(secureStorage);

function checkedAttempt(stored: unknown): CheckOutAttempt {
  const { requestKey } = storedFields<CheckOutAttempt>(stored);
  // Throws instead of returning null, so that useCheckOut can say a saved check-out was
  // unreadable.
  if (!isStoredRequestKey(requestKey)) throw new Error("Saved check-out attempt is invalid.");
  return { requestKey };
}
