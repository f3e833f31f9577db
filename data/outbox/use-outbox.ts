/*
 * Hooks that keep outbox counts, the outbox list and the state of one save current on screen. Each
 * reads once on mounting and again whenever `onChangeOf` reports a sync of its scope or a change
 * of the outbox. What was read is stored with the ids it belongs to and compared with them on
 * rendering, so an answer for one gym is not shown under another.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { isSameScope, type Scope } from "@/data/local/scopes/scope-store";
import { addSyncListener } from "@/data/local/sync/sync-state";
import type { OutboxCounts } from "@/data/local/unsent-saves";
import { subscribeOutboxChanges } from "./outbox-changes";
import { readKeptState, readOutboxCountsForScope, readOutboxOrFail } from "./outbox-db";
import type { KeptState, OutboxItem } from "./outbox-item";

type Id = string | null | undefined;

export const EMPTY_COUNTS: OutboxCounts = { pending: 0, sending: 0, needsAttention: 0, done: 0 };

const COUNTS_INTERVAL_MS = 15_000;

/** Null while either id is missing. */
export function useOutboxCounts(accountId: Id, businessId: Id): OutboxCounts | null {
  const [counts, setCounts] = useState<{ key: string; counts: OutboxCounts } | null>(null);
  // After a switch from north to south the state still holds north's counts for a render; the
  // differing key hides them.
  const key = `${accountId}\n${businessId}`;

  useEffect(() => {
    if (!accountId || !businessId) return;
    const scope = { accountId, businessId };
    let current = true;
    const read = () =>
      void readOutboxCountsForScope(scope).then((latest) => {
        if (current) setCounts({ key, counts: latest });
      });
    read();
    const stopListening = onChangeOf(scope, read);
    // Reads again even when neither a sync nor an outbox change is reported.
    const timer = setInterval(read, COUNTS_INTERVAL_MS);
    return () => {
      current = false;
      stopListening();
      clearInterval(timer);
    };
  }, [accountId, businessId, key]);

  if (!accountId || !businessId) return null;
  // Zeros stand in until the first read for these ids has ended, so they do not prove that the
  // outbox is empty.
  return counts?.key === key ? counts.counts : EMPTY_COUNTS;
}

type OutboxList = {
  items: OutboxItem[];
  /** "failed" when the saves could not be read: an empty list then says nothing. */
  status: "loading" | "ready" | "failed";
  /** Gives what it has read; null when that failed. */
  refresh: () => Promise<OutboxItem[] | null>;
};

type ListState = Pick<OutboxList, "items" | "status">;

const NOTHING_READ: ListState = { items: [], status: "loading" };
const NO_SCOPE: ListState = { items: [], status: "ready" };

/** As many as a list on the screen shows, unless a limit is given. */
export function useOutboxList(accountId: Id, businessId: Id, limit?: number): OutboxList {
  const [read, setRead] = useState<(ListState & { key: string }) | null>(null);
  const key = `${accountId}\n${businessId}`;
  // Lets a read that ends late see which ids are shown by then; its own `key` is fixed from when
  // it began.
  const shownKey = useRef(key);

  const refresh = useCallback(async () => {
    if (!accountId || !businessId) return null;
    const latest = await readOutboxOrFail({ accountId, businessId }, limit).catch(() => null);
    // After a switch of ids or an unmount the caller still gets the answer, but the state is left
    // alone.
    if (shownKey.current !== key) return latest;
    setRead((before) => {
      // A failed read keeps the items last read for the same ids, and none from others.
      const kept = before?.key === key ? before.items : [];
      return latest ? { key, items: latest, status: "ready" } : { key, items: kept, status: "failed" };
    });
    return latest;
  }, [accountId, businessId, key, limit]);

  useEffect(() => {
    shownKey.current = key;
    if (!accountId || !businessId) return;
    void refresh();
    const stopListening = onChangeOf({ accountId, businessId }, () => void refresh());
    return () => {
      shownKey.current = "";
      stopListening();
    };
  }, [accountId, businessId, key, refresh]);

  const shown = read?.key === key ? read : NOTHING_READ;
  // Without both ids nothing will be read, so the list is "ready" and empty instead of "loading"
  // for good.
  const { items, status } = accountId && businessId ? shown : NO_SCOPE;
  return { items, status, refresh };
}

/** Whatever says of a save that it waits on this phone follows this. Without an id there is none to follow. */
export function useKeptState({ accountId, businessId }: Scope, itemId: string | null): KeptState {
  const [read, setRead] = useState<{ itemId: string; state: KeptState } | null>(null);
  useEffect(() => {
    if (!itemId) return;
    const scope = { accountId, businessId };
    let current = true;
    const readState = () =>
      void readKeptState(scope, itemId).then((state) => {
        if (current) setRead({ itemId, state });
      });
    readState();
    const stopListening = onChangeOf(scope, readState);
    return () => {
      current = false;
      stopListening();
    };
  }, [accountId, businessId, itemId]);
  // "waiting" is also the answer before the first read of this item has ended, and without an id.
  return read?.itemId === itemId ? read.state : "waiting";
}

/**
 * Syncs are filtered by scope, but outbox changes are not: a save for another gym also causes a
 * read.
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
