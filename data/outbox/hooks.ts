/*
 * Gives screens the queued saves of a scope, and the decision whether an account may work in a
 * gym. The counts and the list come from the phone's database and are read again after a sync of
 * their scope or a change of the outbox; the counts also on a timer. Access is asked of the server
 * first, and the phone's remembered scope stands in only when the server cannot answer. Each hook
 * keeps its result together with the inputs it was read for and shows it only while they still
 * match, so one gym's data does not appear under another.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { type ApiFailureKind, classifyApiError } from "@/api/api-outcome";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { isSameScope, type Scope } from "@/data/local/scope-store";
import { confirmOnlineSessionAccount } from "@/data/local/scope-wipes";
import { addSyncListener } from "@/data/local/sync-state";
import type { OutboxCounts } from "@/data/local/unsent-saves";
import { subscribeOutboxChanges } from "./outbox-changes";
import { readOutboxCountsForScope, readOutboxOrFail, readScopeForBusiness } from "./outbox-db";
import type { OutboxItem } from "./outbox-item";

type Id = string | null | undefined;

export const EMPTY_COUNTS: OutboxCounts = { pending: 0, sending: 0, needsAttention: 0, done: 0 };

const COUNTS_INTERVAL_MS = 15_000;

/** Null while either id is missing. */
export function useOutboxCounts(accountId: Id, businessId: Id): OutboxCounts | null {
  const [counts, setCounts] = useState<{ key: string; counts: OutboxCounts } | null>(null);
  // The line break keeps pairs apart that would otherwise join to the same text, such as "a" with
  // "bc" and "ab" with "c".
  const key = `${accountId}\n${businessId}`;

  useEffect(() => {
    if (!accountId || !businessId) return;
    const scope = { accountId, businessId };
    // A read cannot be called off, so one that ends after a change of scope or an unmount is
    // ignored by this flag.
    let current = true;
    const read = () =>
      void readOutboxCountsForScope(scope).then((latest) => {
        if (current) setCounts({ key, counts: latest });
      });
    read();
    const stopListening = onChangeOf(scope, read);
    const timer = setInterval(read, COUNTS_INTERVAL_MS);
    return () => {
      current = false;
      stopListening();
      clearInterval(timer);
    };
  }, [accountId, businessId, key]);

  if (!accountId || !businessId) return null;
  // Zeros can also mean that the first read for this scope has not finished.
  return counts?.key === key ? counts.counts : EMPTY_COUNTS;
}

export type OutboxList = {
  items: OutboxItem[];
  /** "failed" when the saves could not be read: an empty list then says nothing. */
  status: "loading" | "ready" | "failed";
  /**
   * Does not reject when the read fails: the failure shows in `status`. Without both ids it does
   * nothing.
   */
  refresh: () => Promise<void>;
};

type ListState = Pick<OutboxList, "items" | "status">;

const NOTHING_READ: ListState = { items: [], status: "loading" };
/**
 * Without a scope no read will ever come, so "loading" would never end.
 */
const NO_SCOPE: ListState = { items: [], status: "ready" };

export function useOutboxList(accountId: Id, businessId: Id): OutboxList {
  const [read, setRead] = useState<(ListState & { key: string }) | null>(null);
  const key = `${accountId}\n${businessId}`;
  // Names the scope on show at this moment, while each `refresh` holds the key it was made with.
  // Comparing the two after the wait reveals an outdated read.
  const shownKey = useRef(key);

  const refresh = useCallback(async () => {
    if (!accountId || !businessId) return;
    // Null marks a failure. An empty outbox is an empty array, which is truthy and so counts as
    // "ready" below.
    const latest = await readOutboxOrFail({ accountId, businessId }).catch(() => null);
    if (shownKey.current !== key) return;
    setRead((before) => {
      // After a failure the items last read for the same scope stay on show; those of another
      // scope are dropped.
      const kept = before?.key === key ? before.items : [];
      return latest ? { key, items: latest, status: "ready" } : { key, items: kept, status: "failed" };
    });
  }, [accountId, businessId, key]);

  useEffect(() => {
    // Has to come before `refresh`, and on every run of the effect, because the cleanup empties
    // it.
    shownKey.current = key;
    if (!accountId || !businessId) return;
    void refresh();
    const stopListening = onChangeOf({ accountId, businessId }, () => void refresh());
    return () => {
      // No key equals the empty text, as each contains a line break, so reads still under way are
      // dropped after an unmount.
      shownKey.current = "";
      stopListening();
    };
  }, [accountId, businessId, key, refresh]);

  const shown = read?.key === key ? read : NOTHING_READ;
  const { items, status } = accountId && businessId ? shown : NO_SCOPE;
  return { items, status, refresh };
}

/**
 * Sync events are filtered by scope, changes of the outbox are not, so the listener may run for
 * another gym's save. For the hooks here that costs one more read. The returned function ends both
 * subscriptions.
 */
function onChangeOf(scope: Scope, listener: () => void): () => void {
  const stopHearingSync = addSyncListener((event) => {
    if (isSameScope(event.scope, scope)) listener();
  });
  const stopHearingSaves = subscribeOutboxChanges(listener);
  return () => {
    stopHearingSync();
    stopHearingSaves();
  };
}

/**
 * - ready: `online` tells whether the server confirmed the membership, or the phone's last scope stands in for it
 * - denied: no member of this gym, or refused
 * - failed: the server could not be asked, and the phone remembers no scope of this gym
 */
export type ScopeAccessState = { status: "loading" } | { status: "ready"; accountId: string; online: boolean } | { status: "denied" } | { status: "failed" };

/**
 * Only a server that is out of reach or failing opens the way to the phone's memory. Any other
 * kind, including one added later, denies access.
 */
export function scopeAccessForFailure(kind: ApiFailureKind): "fallback" | "denied" {
  return kind === "unavailable" || kind === "server" ? "fallback" : "denied";
}

export type SignedInAccount = { accountId: string; memberBusinessIds: readonly string[] };

type ScopeAccessFacts = {
  businessId: string;
  /** Must stay the same function while the gym does, or the check never ends. */
  readMe: () => Promise<SignedInAccount>;
};

/** Whether this account may work in the gym, and from the server or from the phone's copy. */
export function useScopeAccess({ businessId, readMe }: ScopeAccessFacts): ScopeAccessState {
  const [decided, setDecided] = useState<{ of: ScopeAccessFacts; state: ScopeAccessState } | null>(null);

  useEffect(() => {
    let current = true;
    void decideScopeAccess({ businessId, readMe }).then((state) => {
      if (current) setDecided({ of: { businessId, readMe }, state });
    });
    return () => {
      current = false;
    };
  }, [businessId, readMe]);

  // Compares the inputs during the render itself, so a change of gym shows "loading" at once and
  // not the old decision until the effect has run.
  return decided?.of.businessId === businessId && decided.of.readMe === readMe ? decided.state : { status: "loading" };
}

async function decideScopeAccess({ businessId, readMe }: ScopeAccessFacts): Promise<ScopeAccessState> {
  // Must be read before the request: a sign-out during the wait moves the epoch, and the answer
  // then binds no account to the phone. The decision returned to the screen does not wait for the
  // binding.
  const epoch = getStaffSessionEpoch();
  try {
    const { accountId, memberBusinessIds } = await readMe();
    // A late answer may name whoever was signed in before.
    if (epoch === getStaffSessionEpoch()) void confirmOnlineSessionAccount(accountId);
    // An answer from the server is final: someone who is not a member is denied even if the phone
    // remembers this gym.
    return memberBusinessIds.includes(businessId) ? { status: "ready", accountId, online: true } : { status: "denied" };
  } catch (error) {
    if (scopeAccessForFailure(classifyApiError(error)) === "denied") return { status: "denied" };
    // Reached only when the server gave no usable answer. The account is then the remembered one,
    // as nobody has confirmed who is signed in.
    const remembered = await readScopeForBusiness(businessId);
    return remembered ? { status: "ready", accountId: remembered.accountId, online: false } : { status: "failed" };
  }
}
