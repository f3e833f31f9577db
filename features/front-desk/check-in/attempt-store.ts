/*
 * Keeps an unsettled check-in in secure storage, one entry for each account, gym and member. An
 * attempt is written as JSON and checked again when read, so callers get either a sound attempt,
 * null for no entry, or a failure.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

/** A check-in whose outcome is not settled yet. It goes to the server under this key only. */
export type CheckInAttempt = { branchId: string; requestKey: string; expectedAssignmentId: string };

export type CheckInAttemptStore = {
  /** Fails for an entry that cannot be read safely; such an entry stays as it is. */
  read: (accountId: string, businessId: string, memberId: string) => Promise<CheckInAttempt | null>;
  write: (accountId: string, businessId: string, memberId: string, attempt: CheckInAttempt) => Promise<void>;
  clear: (accountId: string, businessId: string, memberId: string) => Promise<void>;
};

/**
 * The storage is passed in, so the same logic can run on another backend.
 */
export function createLiveCheckInAttemptStore(storage: KeyValueBackend): CheckInAttemptStore {
  return {
    async read(...owner) {
      const text = await storage.getItem(entryOf(...owner));
      // Null means that nothing is stored. Text that is not JSON makes the parse throw, and the
      // read fails without deleting the entry.
      return text === null ? null : checkedAttempt(JSON.parse(text));
    },
    write: (accountId, businessId, memberId, attempt) => storage.setItem(entryOf(accountId, businessId, memberId), JSON.stringify(attempt)),
    clear: (...owner) => storage.deleteItem(entryOf(...owner)),
  };
}

export const liveCheckInAttemptStore = createLiveCheckInAttemptStore(secureStorage);

/**
 * Read, write and clear must build the same name. A changed format would leave entries already on
 * a phone unfound.
 */
const entryOf = (accountId: string, businessId: string, memberId: string) => `tovrek_live_visit_${accountId}_${businessId}_${memberId}`;

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

function checkedAttempt(stored: unknown): CheckInAttempt {
  // Stored JSON may be a bare null, which cannot be destructured. The empty object lets it reach
  // the error below.
  const { branchId, requestKey, expectedAssignmentId } = (stored ?? {}) as Partial<Record<keyof CheckInAttempt, unknown>>;
  if (!isUuid(branchId) || !isUuid(expectedAssignmentId) || typeof requestKey !== "string" || requestKey.length < 1 || requestKey.length > 128) {
    throw new Error("Saved check-in attempt is invalid.");
  }
  // The pattern accepts capitals, so both ids are brought to lower case. The request key stays
  // exactly as stored, because the server must see the same key again.
  return { branchId: branchId.toLowerCase(), requestKey, expectedAssignmentId: expectedAssignmentId.toLowerCase() };
}

const isUuid = (value: unknown): value is string => typeof value === "string" && UUID.test(value);
