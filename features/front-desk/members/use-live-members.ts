import { useEffect, useMemo, useRef, useState } from "react";
import { type ApiFailureKind, classifyApiError, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { getStaffSessionEpoch, resetStaffLiveRoutes } from "@/api/session-epoch";
import type { LocalMember } from "@/data/local/readers";
import { scopeAccessForFailure } from "@/features/frame/use-gym-access";
import { useAsync } from "@/ui/loading/use-async";
import { memberSegments } from "./member-segments";
import type { MemberFilter } from "./read-saved-members";

export const ONLINE_MEMBER_PAGE_SIZE = 25;

/** Beyond it a search is quicker than paging on. */
export const ONLINE_MEMBER_LIMIT = 250;

type LiveMembersFacts = { businessId: string; online: boolean; query: string } & MemberFilter;

/** Always the same list: whoever remembers what was shown would take another one for news at each drawing. */
const NO_MEMBERS: LocalMember[] = [];

/** The pages after the first, of one filter. `cursor` is unset until one has arrived, and null after the last. */
type FurtherPages = { filter: string; members: LocalMember[]; cursor?: string | null; status: "idle" | "loading" | "failed" };

export type LiveMembers = {
  /** Null until the first page is there. */
  members: LocalMember[] | null;
  failure: ApiFailureKind | null;
  isLoading: boolean;
  reload: () => void;
  /** Whether a cursor leads on, be there room for more members or not. */
  hasCursor: boolean;
  more: FurtherPages["status"];
  loadMoreOnline: () => Promise<void>;
};

/** The gym's members as the server lists or finds them. A repeated first read keeps the further pages; another filter drops them. */
export function useLiveMembers({ businessId, online, query, segment, branchId }: LiveMembersFacts): LiveMembers {
  const { status, membership } = memberSegments[segment];
  const filter = { status, membership, homeBranchId: branchId ?? undefined };
  const first = useAsync(
    () =>
      readApiOutcome(async () => {
        if (!online) throw new Error("The list works from the saved copy.");
        const { members } = gymApi(businessId);
        if (query) return { members: (await members.search({ query, ...filter })).members, nextCursor: null };
        return members.list({ ...filter, limit: ONLINE_MEMBER_PAGE_SIZE });
      }),
    [businessId, online, query, segment, branchId],
  );
  const outcome = first.status === "ready" ? first.data : null;
  const firstPage = outcome?.ok ? outcome.data : null;

  const key = JSON.stringify([businessId, query, segment, branchId]);
  const [held, setHeld] = useState<FurtherPages>({ filter: key, members: [], status: "idle" });
  const further: FurtherPages = held.filter === key ? held : { filter: key, members: NO_MEMBERS, status: "idle" };
  const members = useMemo(() => (firstPage ? withoutRepeats([...firstPage.members, ...further.members]) : null), [firstPage, further.members]);
  const cursor = further.cursor === undefined ? firstPage?.nextCursor : further.cursor;

  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  /** The filter whose further page is on its way: a second tap comes before the next drawing. */
  const loadingFilter = useRef<string | null>(null);

  async function loadMoreOnline(): Promise<void> {
    const room = ONLINE_MEMBER_LIMIT - (members?.length ?? 0);
    if (!cursor || room <= 0 || loadingFilter.current === key) return;
    const epoch = getStaffSessionEpoch();
    loadingFilter.current = key;
    setHeld({ ...further, status: "loading" });
    const settle = (change: (pages: FurtherPages) => FurtherPages) => setHeld((pages) => (pages.filter === key ? change(pages) : pages));
    try {
      const page = await gymApi(businessId).members.list({ cursor, ...filter, limit: Math.min(ONLINE_MEMBER_PAGE_SIZE, room) });
      settle((pages) => ({ ...pages, members: [...pages.members, ...page.members], cursor: page.nextCursor, status: "idle" }));
    } catch (error) {
      const denied = scopeAccessForFailure(classifyApiError(error)) === "denied";
      settle((pages) => ({ ...pages, status: denied ? "idle" : "failed" }));
      // A refused session has built the live area anew already.
      if (denied && isMounted.current && epoch === getStaffSessionEpoch()) resetStaffLiveRoutes();
    } finally {
      if (loadingFilter.current === key) loadingFilter.current = null;
    }
  }

  return {
    members,
    failure: outcome && !outcome.ok ? outcome.kind : null,
    isLoading: first.status === "loading",
    reload: first.reload,
    hasCursor: Boolean(cursor),
    more: further.status,
    loadMoreOnline,
  };
}

/** A member who was added meanwhile moves the others on to the next page. */
function withoutRepeats(members: readonly LocalMember[]): LocalMember[] {
  return [...new Map(members.map((member) => [member.id, member])).values()];
}
