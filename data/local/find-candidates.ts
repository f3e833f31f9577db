import type { SqlValue } from "@/platform/database/database-types";
import { LOCAL_SEARCH_LIMIT, type MemberStatus, type SearchCandidate } from "./member-search";
import type { PullStore } from "./staff-db";

type CandidateRow = { id: string; display_name: string; member_number: string; phone: string; email: string; status: string };

const COLUMNS = "SELECT id, display_name, member_number, phone, email, status FROM members";

/** ?1 is the typed text, ?2 the same in lower case, ?3 whether the archived are wanted, null for both. */
const HAS_STATUS = "(?3 IS NULL OR (status = 'archived') = ?3)";

const NAME = "replace(display_name_lower, '’', '''')";

/** As a search compares, but for names with white space other than blanks. */
const MATCHES = `(substr(member_number, 1, length(?1)) = ?1 OR length(?1) > 1 AND (
  substr(phone, 1, length(?1)) = ?1 OR substr(email_lower, 1, length(?2)) = ?2
  OR instr(${NAME}, ?2) AND instr(' ' || ${NAME}, ' ' || ?2)))`;

const MATCHES_AFTER_ODD_SPACE = `(length(?1) > 1 AND instr(${NAME}, ?2)
  AND display_name GLOB '*[\t-\r\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]*')`;

/** The database puts numbers of digits in the order of a search; other texts it orders in its own way. */
const HAS_PLAIN_NUMBER = "(member_number <> '' AND member_number NOT GLOB '*[^0-9]*')";

const FIRST_OF_PLAIN = `${COLUMNS} WHERE ${HAS_STATUS} AND ${MATCHES} AND ${HAS_PLAIN_NUMBER}
  ORDER BY member_number = ?1 DESC, member_number, id LIMIT ${LOCAL_SEARCH_LIMIT}`;
const ALL_OTHERS = `${COLUMNS} WHERE ${HAS_STATUS} AND CASE WHEN ${MATCHES} THEN NOT ${HAS_PLAIN_NUMBER} ELSE ${MATCHES_AFTER_ODD_SPACE} END`;

/**
 * Everybody who can be among the first that a search finds, and few others: handing over ten thousand members takes far
 * longer than looking through them.
 */
export async function findCandidates(store: PullStore, query: string, status?: MemberStatus): Promise<SearchCandidate[]> {
  const read = (sql: string, params: SqlValue[]) => store.queryAll<CandidateRow>(sql, params);
  // One letter can only be a whole number, which an index answers.
  if (/^[^0-9]$/.test(query)) return (await read(`${COLUMNS} WHERE member_number = ?`, [query])).map(candidateOf);
  const params = [query, query.toLowerCase(), status ? Number(status === "archived") : null];
  const [plain, others] = await Promise.all([read(FIRST_OF_PLAIN, params), read(ALL_OTHERS, params)]);
  return [...plain, ...others].map(candidateOf);
}

function candidateOf(row: CandidateRow): SearchCandidate {
  return {
    id: row.id,
    displayName: row.display_name,
    memberNumber: row.member_number,
    phone: row.phone || null,
    email: row.email || null,
    status: row.status,
  };
}
