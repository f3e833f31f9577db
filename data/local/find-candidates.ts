import type { SqlValue } from "@/platform/database/database-types";
import { chosenMembers } from "./chosen-members";
import { LOCAL_SEARCH_LIMIT, type SearchCandidate } from "./member-search";
import type { PullStore } from "./staff-db";

/** `place` is the member's row. */
type Candidate = SearchCandidate & { place: number };

type CandidateRow = { place: number; id: string; display_name: string; member_number: string; phone: string; email: string };

const { IS_CHOSEN, ownParam } = chosenMembers;

/** As it was typed, and in lower case. */
const [TEXT, LOWER] = [ownParam(1), ownParam(2)];

const COLUMNS = `SELECT rowid AS place, id, display_name, member_number, phone, email FROM members`;

const NAME = "replace(display_name_lower, '’', '''')";

/** Compares as the search for members does, but for names with white space other than blanks. */
const MATCHES = `(substr(member_number, 1, length(${TEXT})) = ${TEXT} OR length(${TEXT}) > 1 AND (
  substr(phone, 1, length(${TEXT})) = ${TEXT} OR substr(email_lower, 1, length(${LOWER})) = ${LOWER}
  OR instr(${NAME}, ${LOWER}) AND instr(' ' || ${NAME}, ' ' || ${LOWER})))`;

const MATCHES_AFTER_ODD_SPACE = `(length(${TEXT}) > 1 AND instr(${NAME}, ${LOWER})
  AND display_name GLOB '*[\t-\r\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]*')`;

/** The database puts numbers of digits in the order of a search; other texts it orders in its own way. */
const HAS_PLAIN_NUMBER = "(member_number <> '' AND member_number NOT GLOB '*[^0-9]*')";

const FIRST_OF_PLAIN = `${COLUMNS} WHERE ${MATCHES} AND ${HAS_PLAIN_NUMBER} AND ${IS_CHOSEN}
  ORDER BY member_number = ${TEXT} DESC, member_number, id LIMIT ${LOCAL_SEARCH_LIMIT}`;
const ALL_OTHERS = `${COLUMNS} WHERE CASE WHEN ${MATCHES} THEN NOT ${HAS_PLAIN_NUMBER} ELSE ${MATCHES_AFTER_ODD_SPACE} END AND ${IS_CHOSEN}`;
/** An index answers this one. */
const WITH_THIS_NUMBER = `${COLUMNS} WHERE member_number = ${TEXT} AND ${IS_CHOSEN}`;

/**
 * Everybody who can be among the first that a search finds, and few others: handing over ten thousand members takes far
 * longer than looking through them.
 */
export async function findCandidates(store: PullStore, query: string, choice: readonly SqlValue[]): Promise<Candidate[]> {
  const read = (sql: string, ...texts: string[]) => store.queryAll<CandidateRow>(sql, [...choice, ...texts]);
  // One letter can only be a whole number.
  if (/^[^0-9]$/.test(query)) return (await read(WITH_THIS_NUMBER, query)).map(candidateOf);
  const texts = [query, query.toLowerCase()];
  const [plain, others] = await Promise.all([read(FIRST_OF_PLAIN, ...texts), read(ALL_OTHERS, ...texts)]);
  return [...plain, ...others].map(candidateOf);
}

function candidateOf(row: CandidateRow): Candidate {
  return {
    place: row.place,
    id: row.id,
    displayName: row.display_name,
    memberNumber: row.member_number,
    phone: row.phone || null,
    email: row.email || null,
  };
}
