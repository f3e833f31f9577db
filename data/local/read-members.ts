/*
 * Reads members in two steps: a light query or the search first settles which rows are wanted and
 * in what order, then readMembersAt loads the payloads of just those rows and puts them back in
 * that order. Both steps get the same choice parameters, built once from the gym's date of today,
 * so that choosing and showing a membership rest on one day. Counting uses the same condition and
 * loads no record.
 */
import type { MembershipFilter } from "@/contracts/members/member-values";
import type { SqlValue } from "@/platform/database/database-types";
import { businessToday } from "./business-date";
import { chosenMembers, type MemberChoice, paramsOfChoice } from "./chosen-members";
import { findCandidates } from "./find-candidates";
import { searchMembersLocal } from "./member-search";
import { type LocalMember, type LocalPeriod, payloadOf, readLocalTimeZone } from "./readers";
import type { PullStore } from "./staff-db";

type MemberPage = MemberChoice & {
  limit: number;
  /** The last member of the page before. */
  after?: Pick<LocalMember, "id" | "memberNumber">;
};

const { IS_CHOSEN, MEMBERSHIP, PERIOD, ownParam } = chosenMembers;

/**
 * The id breaks ties between equal member numbers: after ("007", "b") comes ("007", "c"), then
 * ("008", "a"). By the number alone, a page that ends between two equal ones would skip the
 * second.
 */
const PAGE = `SELECT rowid AS place FROM members WHERE (member_number, id) > (${ownParam(1)}, ${ownParam(2)}) AND ${IS_CHOSEN}
  ORDER BY member_number, id LIMIT ${ownParam(3)}`;

/** In the order of member numbers. */
export async function listLocalMembers(store: PullStore, { limit, after, ...choice }: MemberPage): Promise<LocalMember[]> {
  const params = paramsOfChoice(choice, await readToday(store));
  // The choice's values go first; the query's own three follow in the order in which ownParam
  // numbers them.
  const page = await store.queryAll<Place>(PAGE, [...params, after?.memberNumber ?? "", after?.id ?? "", limit]);
  return readMembersAt(store, page, params);
}

/** The first that match, of those whom the choice leaves. */
export async function searchLocalMembers(store: PullStore, query: string, choice: MemberChoice = {}): Promise<LocalMember[]> {
  const wanted = query.trim();
  if (!wanted) return [];
  const params = paramsOfChoice(choice, await readToday(store));
  return readMembersAt(store, searchMembersLocal(await findCandidates(store, wanted, params), wanted), params);
}

/** How many members a list of that day would have. */
export async function countLocalMembers(store: PullStore, choice: MemberChoice, today: string): Promise<number> {
  const row = await store.queryFirst<{ count: number }>(`SELECT count(*) AS count FROM members WHERE ${IS_CHOSEN}`, paramsOfChoice(choice, today));
  return row?.count ?? 0;
}

async function readToday(store: PullStore): Promise<string> {
  return businessToday((await readLocalTimeZone(store)) ?? "UTC");
}

/** The row of a member. */
type Place = { place: number };

type MemberRow = Place & { payload: string; period: string | null; membership: MembershipFilter };

const RECORDS = `SELECT rowid AS place, payload, ${PERIOD} AS period, ${MEMBERSHIP} AS membership
  FROM members WHERE rowid IN (SELECT value FROM json_each(${ownParam(1)}))`;

/** The records come last, when it is known whose are wanted: those of a large gym are megabytes. */
async function readMembersAt(store: PullStore, places: readonly Place[], params: readonly SqlValue[]): Promise<LocalMember[]> {
  const rows = await store.queryAll<MemberRow>(RECORDS, [...params, JSON.stringify(places.map(({ place }) => place))]);
  const members = new Map(rows.map((row) => [row.place, memberOf(row)]));
  // SQL's IN promises no order, so it is taken from places. A row without a readable payload drops
  // out, so a page can be shorter than its limit.
  return places.flatMap(({ place }) => members.get(place) ?? []);
}

/** With the membership as it is today. */
function memberOf({ payload, period, membership }: MemberRow): LocalMember | null {
  const member = payloadOf<LocalMember>("members", { payload });
  const dates = payloadOf<LocalPeriod>("membership_periods", { payload: period });
  // Without a readable period the member keeps the membership that its record has.
  if (!member || !dates) return member;
  const { planKind, startDate, lastValidDate } = dates;
  const expiringSoon = membership === "expiring_soon";
  // "expiring_soon" becomes the state "current" with expiringSoon true; another value is itself
  // the state, with false.
  return { ...member, membership: { state: expiringSoon ? "current" : membership, expiringSoon, planKind, startDate, lastValidDate } };
}
