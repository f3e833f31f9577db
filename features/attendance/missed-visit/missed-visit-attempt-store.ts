/*
 * Holds missed visit attempts in memory, at most one for each account, gym and member. The methods
 * that take an owner go through forMember, which works out the key once and gives back the same
 * three operations bound to it. A write replaces the attempt before it.
 */
import { type MissedVisitAttempt, restoredMissedVisitAttempt } from "./missed-visit-attempt";

type MemberOwner = [accountId: string, businessId: string, memberId: string];

export type MemberAttemptStore = {
  /** One that was left while its request was under way may have been recorded. */
  read: () => MissedVisitAttempt | null;
  write: (attempt: MissedVisitAttempt) => void;
  clear: () => void;
};

type MissedVisitAttemptStore = {
  read: (...owner: MemberOwner) => MissedVisitAttempt | null;
  write: (...entry: [...MemberOwner, MissedVisitAttempt]) => void;
  clear: (...owner: MemberOwner) => void;
  forMember: (...owner: MemberOwner) => MemberAttemptStore;
};

export function missedVisitAttemptIdentity(...owner: MemberOwner): string {
  return owner.join("|");
}

/** Unconfirmed recordings outlive their form, but not the application. */
export function createMissedVisitAttemptStore(): MissedVisitAttemptStore {
  const attempts = new Map<string, MissedVisitAttempt>();
  const forMember = (...owner: MemberOwner): MemberAttemptStore => {
    const identity = missedVisitAttemptIdentity(...owner);
    return {
      read() {
        const attempt = attempts.get(identity);
        // A stored "pending" is handed out as "ambiguous", because a later reader cannot know how
        // that request ended. The map itself still holds "pending".
        return attempt ? restoredMissedVisitAttempt(attempt) : null;
      },
      write: (attempt) => void attempts.set(identity, attempt),
      clear: () => void attempts.delete(identity),
    };
  };
  return {
    read: (...owner) => forMember(...owner).read(),
    write: (accountId, businessId, memberId, attempt) => forMember(accountId, businessId, memberId).write(attempt),
    clear: (...owner) => forMember(...owner).clear(),
    forMember,
  };
}

/**
 * Importers share this one instance, so they see the same attempts.
 */
export const missedVisitAttemptStore = createMissedVisitAttemptStore();
