import { useEffect, useRef, useState } from "react";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { type SnapshotStatus, withScopeReader } from "@/data/local/readers";
import { useAsync } from "@/ui/loading/use-async";
import type { MemberFilter } from "./member-segments";
import { LOCAL_MEMBER_PAGE_SIZE, NOTHING_READ, readFurtherMembers, type SavedMembers, searchSavedMembers } from "./read-saved-members";
import type { EarlyMembers } from "./use-early-members";

/** Beyond it the saved copy is not paged either. */
export const LOCAL_MEMBER_LIMIT = 1000;

type SavedMembersFacts = MemberFilter & {
  accountId: string;
  businessId: string;
  query: string;
  /** Null before the sync header's first report. */
  snapshot: SnapshotStatus | null;
  /** Stands in for the list's own first read until that report. */
  early: EarlyMembers | null;
};

type SavedMembersState = {
  /** Null without a usable copy, and while it is being read. */
  saved: SavedMembers | null;
  isLoading: boolean;
  isLoadingMore: boolean;
  reload: () => void;
  loadMoreLocal: () => Promise<void>;
  /** For the moment at which somebody begins to type. */
  prepareSearch: () => void;
};

/** The members of the copy on this phone. What a sync has changed is read again as far as the list had come, so that nobody loses their place. */
export function useSavedMembers({ accountId, businessId, query, segment, branchId, snapshot, early }: SavedMembersFacts): SavedMembersState {
  const hasSnapshot = snapshot?.hasSnapshot ?? false;
  const filter = { segment, branchId };
  const key = JSON.stringify([accountId, businessId, query, segment, branchId]);
  const reached = useRef({ key, count: 0 });
  const reads = useRef(0);
  const read = useAsync(async () => {
    reads.current += 1;
    const number = reads.current;
    if (!hasSnapshot) return null;
    const count = reached.current.key === key ? reached.current.count : 0;
    return withScopeReader(accountId, businessId, (store) => {
      // Whoever taps one filter after another waits for the last one alone.
      if (number !== reads.current) return null;
      return query ? searchSavedMembers(store, query, filter) : readFurtherMembers(store, filter, NOTHING_READ, Math.max(count, LOCAL_MEMBER_PAGE_SIZE));
    });
  }, [accountId, businessId, query, segment, branchId, hasSnapshot, snapshot?.cursor]);
  const answer = read.status === "ready" ? read.data : null;
  const [last, setLast] = useState<{ key: string; saved: SavedMembers } | null>(null);
  if (answer && last?.saved !== answer) setLast({ key, saved: answer });
  // While a sync brings page after page, the list stands as it was until it has been read again.
  const first = answer ?? (read.status === "loading" && last?.key === key ? last.saved : null);

  const [further, setFurther] = useState<{ after: SavedMembers; saved: SavedMembers } | null>(null);
  const isEarly = snapshot === null && !query && branchId === null && early?.accountId === accountId && early.segment === segment;
  const saved = further !== null && further.after === first ? further.saved : isEarly ? early.saved : first;
  useEffect(() => {
    if (saved) reached.current = { key, count: saved.members.length };
  }, [saved, key]);

  const [isLoadingMore, setIsLoadingMore] = useState(false);
  const isReading = useRef(false);

  async function loadMoreLocal(): Promise<void> {
    if (!first || !saved || query || saved.complete || saved.members.length === 0 || isReading.current) return;
    if (saved.members.length >= LOCAL_MEMBER_LIMIT) return setFurther({ after: first, saved: { ...saved, complete: true } });
    const epoch = getStaffSessionEpoch();
    isReading.current = true;
    setIsLoadingMore(true);
    const next = await withScopeReader(accountId, businessId, (store) => readFurtherMembers(store, filter, saved));
    if (next && epoch === getStaffSessionEpoch()) setFurther({ after: first, saved: next });
    isReading.current = false;
    setIsLoadingMore(false);
  }

  // A first filter and a first search mostly wait for the disk, so somebody who is not there is looked for before: for filters once
  // the list stands, for a search when its box is entered. What a first sync has just written is in the database's memory already.
  const isOnDisk = hasSnapshot && !snapshot?.snapshotInProgress;
  const hasList = last !== null;
  useEffect(() => {
    if (isOnDisk && hasList)
      void withScopeReader(accountId, businessId, (store) => readFurtherMembers(store, { segment: "none", branchId: "~~" }, NOTHING_READ));
  }, [accountId, businessId, isOnDisk, hasList]);
  const isPrepared = useRef(false);
  function prepareSearch(): void {
    if (isPrepared.current || !isOnDisk) return;
    isPrepared.current = true;
    void withScopeReader(accountId, businessId, (store) => searchSavedMembers(store, "~~", filter));
  }

  return { saved, isLoading: snapshot === null || (read.status === "loading" && !first), isLoadingMore, reload: read.reload, loadMoreLocal, prepareSearch };
}
