/*
 * Turns typed text into a short list of possible referrers. Each change of the trimmed query
 * starts a timer, and only the answer to the latest query may reach the state. Failures arrive as
 * an empty list, so callers have no error to handle.
 */
import { useEffect, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { filterReferralCandidates } from "./referral-rules";

export type ReferrerCandidate = { id: string; displayName: string; memberNumber: string };

const SHORTEST_QUERY = 2;
const PAUSE_MS = 300;
const MOST_RESULTS = 6;

const NOTHING = { results: [] as readonly ReferrerCandidate[], searched: false };

/** Looks a little after the last keystroke; what was found before stays until the newest answer is there. */
export function useReferrerSearch(
  businessId: string,
  text: string,
  excludeMemberId: string | null,
): { results: readonly ReferrerCandidate[]; foundNothing: boolean } {
  // Trimming comes before the effect's dependencies, so a space added at the end does not start
  // another search.
  const query = text.trim();
  const isLongEnough = query.length >= SHORTEST_QUERY;
  const [found, setFound] = useState(NOTHING);
  useEffect(() => {
    if (!isLongEnough) return setFound(NOTHING);
    let newest = true;
    const timer = setTimeout(async () => {
      const results = await searchMembers(businessId, query);
      // Cut first, filtered second: with the excluded member among the first six, five remain.
      if (newest) setFound({ results: filterReferralCandidates(results.slice(0, MOST_RESULTS), excludeMemberId), searched: true });
    }, PAUSE_MS);
    return () => {
      // Clearing the timer cannot recall a request already sent; this flag makes its late answer
      // count for nothing.
      newest = false;
      clearTimeout(timer);
    };
  }, [businessId, query, isLongEnough, excludeMemberId]);
  // `searched` keeps the message away before the first answer.
  return { results: found.results, foundNothing: isLongEnough && found.searched && found.results.length === 0 };
}

/** A failed search counts as one without a match. */
async function searchMembers(businessId: string, query: string): Promise<readonly ReferrerCandidate[]> {
  try {
    return (await gymApi(businessId).members.search({ query })).members;
  } catch {
    return [];
  }
}
