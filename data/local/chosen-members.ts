import { EXPIRING_SOON_DAYS, type MemberStatus, type MembershipFilter } from "@/contracts/members/member-values";
import type { SqlValue } from "@/platform/database/database-types";
import { shiftDate } from "./business-date";
import { MEMBER_FACTS } from "./schema";

/** A choice of members, as the server takes it. Any other status than "archived", an empty one too, counts as active. */
export type MemberChoice = { status?: MemberStatus; membership?: MembershipFilter; homeBranchId?: string };

const { homeBranchId: BRANCH, state: STATE, startDate: START, lastValidDate: LAST } = MEMBER_FACTS;

/** The membership that came with a member speaks of one period, and counts until that one is over. */
const IS_OVER = `(${LAST} < ?1 AND ${STATE} <> 'ended')`;

/** From then on the copy's own periods tell: the current one that lasts longest, else the next to begin, else the last that ended. */
const ofPresentPeriod = (what: string) => `(SELECT ${what} FROM (
    SELECT payload, payload ->> '$.startDate' AS start, payload ->> '$.lastValidDate' AS last FROM membership_periods
    WHERE member_id = members.id AND json_valid(payload)
  ) ORDER BY last < ?1, max(start, ?1), last DESC LIMIT 1)`;

const stateOf = (start: string, last: string) => `CASE WHEN ${last} IS NULL THEN 'none' WHEN ${last} < ?1 THEN 'ended'
  WHEN ${start} > ?1 THEN 'scheduled' WHEN ${last} <= ?2 THEN 'expiring_soon' ELSE 'current' END`;

/** By the names of the server's filter. */
const MEMBERSHIP = `CASE WHEN ${IS_OVER} THEN ifnull(${ofPresentPeriod(stateOf("start", "last"))}, 'ended') ELSE ${stateOf(START, LAST)} END`;

/**
 * For queries of `members`, whose first parameters are those of a choice; `ownParam(1)` is the first after them. `PERIOD` is the
 * record that tells of the present membership: a period, or what came with the member.
 */
export const chosenMembers = {
  IS_CHOSEN: `(?3 IS NULL OR (status = 'archived') = ?3) AND (?4 IS NULL OR ${BRANCH} = ?4) AND (?5 IS NULL OR instr(?5, ${MEMBERSHIP}))`,
  MEMBERSHIP,
  PERIOD: `ifnull(CASE WHEN ${IS_OVER} THEN ${ofPresentPeriod("payload")} END, CASE WHEN json_valid(payload) THEN payload -> '$.membership' END)`,
  ownParam: (place: number) => `?${paramsOfChoice({}, "2000-01-01").length + place}`,
};

export function paramsOfChoice({ status, membership, homeBranchId }: MemberChoice, today: string): SqlValue[] {
  const memberships = membership === "current" ? "current expiring_soon" : membership;
  return [today, shiftDate(today, EXPIRING_SOON_DAYS), status ? Number(status === "archived") : null, homeBranchId ?? null, memberships ?? null];
}
