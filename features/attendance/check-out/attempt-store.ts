/*
 * Keeps at most one unsettled check-out per account, business and visit, as JSON text in a
 * key-value backend. Reading, writing and clearing build the same entry name from the three ids,
 * and a read checks what it parsed before handing it out. The view bound to one visit passes its
 * calls on to the shared store with the owner filled in.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

/** A check-out whose outcome is not settled yet. It goes to the server under this key only. */
export type CheckOutAttempt = { requestKey: string };

type VisitOwner = [accountId: string, businessId: string, visitId: string];

/** The saved attempt of one visit. */
export type VisitAttemptStore = {
  /** Fails for an entry that cannot be read safely; such an entry stays as it is. */
  read: () => Promise<CheckOutAttempt | null>;
  write: (attempt: CheckOutAttempt) => Promise<void>;
  clear: () => Promise<void>;
};

export type CheckOutAttemptStore = {
  read: (...owner: VisitOwner) => Promise<CheckOutAttempt | null>;
  write: (...entry: [...VisitOwner, CheckOutAttempt]) => Promise<void>;
  clear: (...owner: VisitOwner) => Promise<void>;
  forVisit: (...owner: VisitOwner) => VisitAttemptStore;
};

export function createLiveCheckOutAttemptStore(storage: KeyValueBackend): CheckOutAttemptStore {
  const store: CheckOutAttemptStore = {
    async read(...owner) {
      const text = await storage.getItem(entryOf(...owner));
      // A missing entry gives null, while text that is not JSON or fails the check rejects, so a
      // caller can tell "nothing saved" from "unreadable".
      return text === null ? null : checkedAttempt(JSON.parse(text));
    },
    write: (accountId, businessId, visitId, attempt) => storage.setItem(entryOf(accountId, businessId, visitId), JSON.stringify(attempt)),
    clear: (...owner) => storage.deleteItem(entryOf(...owner)),
    forVisit: (...owner) => ({
      read: () => store.read(...owner),
      write: (attempt) => store.write(...owner, attempt),
      clear: () => store.clear(...owner),
    }),
  };
  return store;
}

export const liveCheckOutAttemptStore = createLiveCheckOutAttemptStore(secureStorage);

/**
 * May stand below the store created at load time, because it is first called when a store method
 * runs.
 */
const entryOf = (...[accountId, businessId, visitId]: VisitOwner) => `tovrek_live_checkout_${accountId}_${businessId}_${visitId}`;

function checkedAttempt(stored: unknown): CheckOutAttempt {
  // A stored null becomes an empty object here, so it ends in the error below instead of a failed
  // destructuring.
  const { requestKey } = (stored ?? {}) as { requestKey?: unknown };
  if (typeof requestKey !== "string" || requestKey.length < 1 || requestKey.length > 128) throw new Error("Saved check-out attempt is invalid.");
  return { requestKey };
}
