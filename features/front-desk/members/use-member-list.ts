import { useEffect, useMemo, useState } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import type { LocalMember } from "@/data/local/readers";
import { ONLINE_MEMBER_LIMIT, useLiveMembers } from "./use-live-members";
import { LOCAL_MEMBER_LIMIT, useSavedMembers } from "./use-saved-members";

type MemberListFacts = Parameters<typeof useSavedMembers>[0] & { online: boolean };

type ShownMembers = {
  members: readonly LocalMember[];
  source: "saved" | "live";
  /** The search that found them; empty for a list. */
  query: string;
};

export type MemberList = {
  /** Null before anything has arrived, and after a failure that left nothing to show. */
  shown: ShownMembers | null;
  /** Nobody answers but a copy that is not complete yet: members who match may be missing. */
  isPartial: boolean;
  /** `shown` belongs to an earlier search or filter, and the new answer takes its time. */
  isOutdated: boolean;
  isLoading: boolean;
  /** Why there is no list. */
  failure: ApiFailureKind | null;
  canLoadMore: boolean;
  more: "idle" | "loading" | "failed";
  /** The largest number of members that is paged, once it has been reached. */
  reachedLimit: number | null;
  loadMore: () => void;
  reloadLive: () => void;
  reloadSaved: () => void;
  prepareSearch: () => void;
};

/** What takes longer than this is said. Saying it draws all rows once more, and would hold up those that are about to come. */
const SLOW_MS = 400;

/**
 * The copy on this phone wins over the server's list, also online and also when it is empty; while it is still being filled, the server
 * answers searches and filters. The last list stays until the next one is there.
 */
export function useMemberList({ online, ...facts }: MemberListFacts): MemberList {
  const { businessId, query, segment, branchId, snapshot } = facts;
  const copy = useSavedMembers(facts);
  /** Somebody who is looked for may not have arrived in the copy yet, and would be added twice. */
  const mayMiss = (snapshot?.snapshotInProgress ?? false) && (query !== "" || segment !== "all" || branchId !== null);
  const live = useLiveMembers({ businessId, online, query, segment, branchId, hasStandIn: mayMiss && copy.saved !== null });

  const savedMembers = (mayMiss && online && !live.failure ? null : copy.saved?.members) ?? null;
  const fromSaved = useMemo<ShownMembers | null>(() => savedMembers && { members: savedMembers, source: "saved", query }, [savedMembers, query]);
  const fromLive = useMemo<ShownMembers | null>(() => live.members && { members: live.members, source: "live", query }, [live.members, query]);
  const [last, setLast] = useState<ShownMembers | null>(null);
  // Once the copy has been shown, the server's answer does not come in between while the copy is read again.
  const current = fromSaved ?? (copy.isLoading && !mayMiss && last?.source === "saved" ? null : fromLive);
  if (current && current !== last) setLast(current);

  const failure = !current && !copy.isLoading ? live.failure : null;
  const isWaiting = !current && !failure;
  const isOutdated = useSlow(isWaiting) && last !== null;
  const shown = current ?? (failure ? null : last);

  const count = current?.members.length ?? 0;
  const isSaved = current?.source === "saved";
  const limit = isSaved ? LOCAL_MEMBER_LIMIT : ONLINE_MEMBER_LIMIT;
  const reachedEnd = isSaved ? copy.saved?.complete : !live.hasCursor || count >= ONLINE_MEMBER_LIMIT;
  return {
    shown,
    isPartial: isSaved && (snapshot?.snapshotInProgress ?? false) && (mayMiss || !online),
    isOutdated,
    isLoading: isWaiting,
    failure,
    canLoadMore: !query && count > 0 && !reachedEnd,
    more: isSaved ? (copy.isLoadingMore ? "loading" : "idle") : current ? live.more : "idle",
    reachedLimit: !query && count >= limit && (isSaved || live.hasCursor) ? limit : null,
    loadMore: () => {
      if (count > 0) void (isSaved ? copy.loadMoreLocal() : live.loadMoreOnline());
    },
    reloadLive: live.reload,
    reloadSaved: copy.reload,
    prepareSearch: copy.prepareSearch,
  };
}

/** True once the state has lasted long enough to be noticed. */
function useSlow(isWaiting: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    if (!isWaiting) return setIsSlow(false);
    const timer = setTimeout(() => setIsSlow(true), SLOW_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);
  return isWaiting && isSlow;
}
