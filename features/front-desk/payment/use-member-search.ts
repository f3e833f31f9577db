import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { searchLocalMembers } from "@/data/local/read-members";
import { readSnapshotStatus, withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { answerOrCopy } from "@/platform/network/silent-connection";
import type { MemberHit, MemberSearchState } from "@/ui/forms/member-search";
import { memberSearchInput, planMemberSearch } from "./payment-report";

/** Partial: found in a copy that is still being filled. */
type SearchState = MemberSearchState & { isPartial?: boolean };
type Found = Pick<SearchState, "hits" | "isPartial">;

const IDLE: SearchState = { status: "idle", hits: [] };

const INVALID_SEARCH = "Enter a member name or number, up to 64 characters.";

type MemberSearchFacts = {
  scope: Scope;
  online: boolean;
  typed: { text: string; type: (text: string) => void };
  /** Hears the error of the search text, null once it is sound. */
  onError: (error: string | undefined) => void;
};

/** Looks for active members when asked to, never while somebody types. */
export function useMemberSearch({ scope, online, typed: { text, type }, onError }: MemberSearchFacts) {
  const [state, setState] = useState(IDLE);
  const { run: once } = useOneAtATime();

  const runSearch = () =>
    once(async () => {
      const plan = planMemberSearch(text);
      if (plan.kind !== "search") return onError(INVALID_SEARCH);
      onError(undefined);
      setState(({ hits }) => ({ status: "searching", hits }));
      setState(await searchMembers(scope, online, plan.query));
    });

  const setText = (next: string) => {
    type(next);
    onError(undefined);
    // That nobody matches was said of another text.
    setState((shown) => (shown.status === "searching" || shown.hits.length > 0 ? shown : IDLE));
  };
  const hideHits = () => setState(IDLE);
  const reset = () => {
    setText("");
    hideHits();
  };
  return { text, setText, state, runSearch, hideHits, reset };
}

async function searchMembers(scope: Scope, online: boolean, query: string): Promise<SearchState> {
  const input = memberSearchInput(query);
  const searchCopy = () =>
    withScopeReader<Found>(scope.accountId, scope.businessId, async (store) => ({
      hits: await searchLocalMembers(store, input.query, { status: input.status }),
      isPartial: (await readSnapshotStatus(store)).snapshotInProgress,
    }));
  const ask = async (): Promise<Found> => ({ hits: (await gymApi(scope.businessId).members.search(input)).members });
  try {
    // The network may have gone since the form was opened.
    const found = await (online ? answerOrCopy(ask(), searchCopy) : searchCopy());
    return { status: "found", hits: (found?.hits ?? []).map((hit) => ({ ...hit, memberNumber: shownMemberNumber(hit) })), isPartial: found?.isPartial };
  } catch {
    return { status: "failed", hits: [] };
  }
}

/** A member who was added on this phone gets a number from the server. */
export function shownMemberNumber({ memberNumber }: Pick<MemberHit, "memberNumber">): string {
  return memberNumber || "number assigned when sent";
}
