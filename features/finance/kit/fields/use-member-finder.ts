import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useTypedChoice } from "@/ui/forms/typed-choice";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

export type FoundMember = { id: string; label: string };

export type MemberFinderState = {
  text: string;
  setText: (text: string) => void;
  /** Whether something is searched for; else the hits are none. */
  isAsked: boolean;
  hits: OnlineQueryState<readonly FoundMember[]>;
  chosen: FoundMember | null;
  choose: (member: FoundMember) => void;
  search: () => void;
  /** Forgets the hits and the chosen member; the text stays. */
  clear: () => void;
};

/** Finds the member of a finance record on the server, when asked to. */
export function useMemberFinder(businessId: string): MemberFinderState {
  const { text, type: setText, chosen, choose } = useTypedChoice<FoundMember>();
  const [query, setQuery] = useState("");
  const hits = useOnlineQuery(async () => {
    if (!query) return [];
    const { members } = await requireBusinessApi(businessId).members.search({ query });
    return members.map(({ id, displayName, memberNumber }) => ({ id, label: `${displayName} (${memberNumber})` }));
  }, [businessId, query]);
  const ask = (next: string) => {
    choose(null);
    setQuery(next);
  };
  return { text, setText, isAsked: query !== "", hits, chosen, choose, search: () => ask(text.trim()), clear: () => ask("") };
}
