import { type ApiFailureKind, classifyApiError, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { getStaffSessionEpoch, resetStaffLiveRoutes } from "@/api/session-epoch";
import type { LocalMember } from "@/data/local/readers";
import { scopeAccessForFailure } from "@/features/frame/use-gym-access";
import { answeredSoon } from "@/platform/network/silent-connection";
import { useIsShown } from "@/platform/page/in-front";
import { useLatest } from "@/ui/loading/latest";
import { useLiveAnswer } from "@/ui/loading/use-live-answer";
import { type MorePages, type Page, useFurtherPages } from "@/ui/loading/use-pages";
import { choiceOf, type MemberFilter } from "./member-segments";

export const ONLINE_MEMBER_PAGE_SIZE = 25;

/** Beyond it a search is quicker than paging on. */
export const ONLINE_MEMBER_LIMIT = 250;

type LiveMembersFacts = {
  businessId: string;
  online: boolean;
  query: string;
  /** Something is there to be shown when the answer takes too long. */
  hasStandIn: boolean;
} & MemberFilter;

type LiveMembers = {
  /** Null until the first page is there. */
  members: LocalMember[] | null;
  failure: ApiFailureKind | null;
  isLoading: boolean;
  reload: () => void;
  /** Whether a cursor leads on, be there room for more members or not. */
  hasCursor: boolean;
  more: Exclude<MorePages, "end">;
  loadMoreOnline: () => Promise<void>;
};

/** The gym's members as the server lists or finds them. A repeated first read keeps the further pages; another filter drops them. */
export function useLiveMembers({ businessId, online, query, segment, branchId, hasStandIn }: LiveMembersFacts): LiveMembers {
  const filter = choiceOf({ segment, branchId });
  const latest = useLatest({ hasStandIn });

  async function loadFirst(): Promise<Page<LocalMember>> {
    const { members } = gymApi(businessId);
    if (query) return { items: (await members.search({ query, ...filter })).members, nextCursor: null };
    const page = await members.list({ ...filter, limit: ONLINE_MEMBER_PAGE_SIZE });
    return { items: page.members, nextCursor: page.nextCursor };
  }

  const { answer, reload } = useLiveAnswer(
    () =>
      readApiOutcome(async () => {
        if (!online) throw new Error("The list works from the saved copy.");
        return answeredSoon(loadFirst(), async () => latest.current.hasStandIn);
      }),
    [businessId, online, query, segment, branchId],
  );
  const firstPage = answer.status === "ready" ? answer.data : null;

  const isMounted = useIsShown();

  async function loadPage(cursor: string, shown: number): Promise<Page<LocalMember> | null> {
    const epoch = getStaffSessionEpoch();
    try {
      const page = await gymApi(businessId).members.list({ cursor, ...filter, limit: Math.min(ONLINE_MEMBER_PAGE_SIZE, ONLINE_MEMBER_LIMIT - shown) });
      return { items: page.members, nextCursor: page.nextCursor };
    } catch (error) {
      if (scopeAccessForFailure(classifyApiError(error)) !== "denied") throw error;
      // A refused session has built the live area anew already.
      if (isMounted.current && epoch === getStaffSessionEpoch()) resetStaffLiveRoutes();
      return null;
    }
  }

  const { items, more, loadMore } = useFurtherPages({ listKey: JSON.stringify([businessId, query, segment, branchId]), first: firstPage, idOf, loadPage });
  const hasRoom = (items?.length ?? 0) < ONLINE_MEMBER_LIMIT;

  return {
    members: items,
    failure: answer.status === "failed" ? answer.kind : null,
    isLoading: answer.status === "loading",
    reload,
    hasCursor: more !== "end",
    more: more === "end" ? "idle" : more,
    loadMoreOnline: async () => {
      if (hasRoom) await loadMore();
    },
  };
}

const idOf = ({ id }: LocalMember) => id;
