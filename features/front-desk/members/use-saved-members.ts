import { useEffect, useRef, useState } from "react";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { type SnapshotStatus, withScopeReader } from "@/data/local/readers";
import { useAsync } from "@/ui/loading/use-async";
import { type MemberFilter, NOTHING_READ, readFurtherMembers, type SavedMembers, searchSavedMembers } from "./read-saved-members";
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
  const read = useAsync(async () => {
    if (!hasSnapshot) return null;
    const wanted = reached.current.key === key ? reached.current.count : 0;
    return withScopeReader(accountId, businessId, (store) =>
      query ? searchSavedMembers(store, query, filter) : readFurtherMembers(store, filter, NOTHING_READ, wanted || undefined),
    );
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

  const isPrepared = useRef(false);
  function prepareSearch(): void {
    // What a first sync has just written is there already.
    if (isPrepared.current || !hasSnapshot || snapshot?.snapshotInProgress) return;
    isPrepared.current = true;
    // Finds nobody, and leaves all members in the database's memory: fetching them is most of a first search.
    void withScopeReader(accountId, businessId, (store) => searchSavedMembers(store, "~~", filter));
  }

  return { saved, isLoading: snapshot === null || (read.status === "loading" && !first), isLoadingMore, reload: read.reload, loadMoreLocal, prepareSearch };
}
