/** What a search compares of a member. */
export type SearchCandidate = {
  id: string;
  displayName: string;
  memberNumber: string;
  phone: string | null;
  email: string | null;
};

export const LOCAL_SEARCH_LIMIT = 25;

/** The exact member number first, then by number as text (10 before 9), at most 25. */
export function searchMembersLocal<Candidate extends SearchCandidate>(candidates: readonly Candidate[], query: string): Candidate[] {
  const matches = matcherOf(query);
  const wanted = query.trim();
  const compareTexts = new Intl.Collator().compare;
  const isExact = ({ memberNumber }: Candidate) => Number(memberNumber === wanted);
  return candidates
    .filter(matches)
    .sort((one, other) => isExact(other) - isExact(one) || compareTexts(one.memberNumber, other.memberNumber) || compareTexts(one.id, other.id))
    .slice(0, LOCAL_SEARCH_LIMIT);
}

/**
 * One digit finds the start of member numbers alone, one letter nothing. From two characters on also the start of a phone
 * number, an e-mail address or any word of the name counts, as at the server. Queries come with the plain apostrophe, names with
 * either.
 */
function matcherOf(typed: string): (candidate: SearchCandidate) => boolean {
  const query = typed.trim();
  if (!query) return () => false;
  if (/^[0-9]$/.test(query)) return ({ memberNumber }) => memberNumber.startsWith(query);
  if (query.length === 1) return ({ memberNumber }) => memberNumber === query;
  const lower = query.toLowerCase();
  return ({ memberNumber, phone, email, displayName }) =>
    memberNumber.startsWith(query) ||
    phone?.startsWith(query) ||
    email?.toLowerCase().startsWith(lower) ||
    hasWordStartingWith(displayName.toLowerCase().replaceAll("’", "'"), lower);
}

/** The query may go on into the next words. It is looked for first: cutting ten thousand names into words would take longer than reading them. */
function hasWordStartingWith(name: string, query: string): boolean {
  for (let at = name.indexOf(query); at !== -1; at = name.indexOf(query, at + 1)) {
    if (at === 0 || /\s/.test(name[at - 1]!)) return true;
  }
  return false;
}
