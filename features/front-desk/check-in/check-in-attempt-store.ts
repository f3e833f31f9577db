/*
 * Keeps an unsettled check-in for each account, gym and member, on top of the general attempt
 * store. That store does the reading and writing, while this code supplies the name prefix, the
 * order of the owner's ids and the check of what was stored.
 */
import { createAttemptStore, isStoredRequestKey, storedFields } from "@/data/saves/create-attempt-store";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

/** A check-in whose outcome is not settled yet. It goes to the server under this key only. */
export type CheckInAttempt = { branchId: string; requestKey: string; expectedAssignmentId: string };

/**
 * The order matters: three plain strings can be swapped without a type error, and the entry would
 * then belong to another owner.
 */
type MemberOwner = [accountId: string, businessId: string, memberId: string];

type CheckInAttemptStore = {
  /** Fails for an entry that cannot be read safely; such an entry stays as it is. */
  read: (...owner: MemberOwner) => Promise<CheckInAttempt | null>;
  write: (...entry: [...MemberOwner, CheckInAttempt]) => Promise<void>;
  clear: (...owner: MemberOwner) => Promise<void>;
};

export function createLiveCheckInAttemptStore(storage: KeyValueBackend): CheckInAttemptStore {
  // The prefix is part of how entries are found, so changing it would leave saved attempts behind.
  const forMember = createAttemptStore<CheckInAttempt, MemberOwner>({ storage, prefix: "tovrek_live_visit", check: checkedAttempt });
  return {
    read: (...owner) => forMember(...owner).read(),
    write: (accountId, businessId, memberId, attempt) => forMember(accountId, businessId, memberId).write(attempt),
    clear: (...owner) => forMember(...owner).clear(),
  };
}

export const liveCheckInAttemptStore = createLiveCheckInAttemptStore(secureStorage);

/**
 * It has no global flag, so test() keeps no position between calls and one pattern can serve both
 * ids.
 */
const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

function checkedAttempt(stored: unknown): CheckInAttempt {
  const { branchId, requestKey, expectedAssignmentId } = storedFields<CheckInAttempt>(stored);
  // One faulty field refuses the whole entry, as a check-in cannot be repeated from a part of it.
  if (!isUuid(branchId) || !isUuid(expectedAssignmentId) || !isStoredRequestKey(requestKey)) throw new Error("Saved check-in attempt is invalid.");
  // Capitals pass the pattern, so the ids are lowered here, while the request key must go out
  // unchanged.
  return { branchId: branchId.toLowerCase(), requestKey, expectedAssignmentId: expectedAssignmentId.toLowerCase() };
}

const isUuid = (value: unknown): value is string => typeof value === "string" && UUID.test(value);
