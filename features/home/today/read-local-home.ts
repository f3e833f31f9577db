import { EXPIRING_SOON_DAYS } from "@/contracts/members/member-lists";
import { businessDateOf, shiftDate } from "@/data/local/business-date";
import {
  arrivalsAround,
  type DayVisit,
  type LocalBranch,
  mapSyncedVisitToDayVisit,
  readLocalBranchDay,
  readLocalBranches,
  readLocalTimeZone,
  withScopeReader,
} from "@/data/local/readers";
import { deriveLocalHomeSummary, type HomeSummary, type LocalHomeFacts } from "./derive-local-home-summary";

type LocalBranchDay = { branches: LocalBranch[]; businessDate: string; timezone: string; visits: DayVisit[] };

/** One branch's arrivals of the gym's present day, in order of arrival. Null without a copy, without a branch, and for an unknown time zone. */
export function readLocalBranchDayBundle(accountId: string, businessId: string, branchId: string): Promise<LocalBranchDay | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [branches, zone] = await Promise.all([readLocalBranches(store), readLocalTimeZone(store)]);
    if (branches.length === 0) return null;
    const timezone = zone ?? "UTC";
    const businessDate = businessDateOf(new Date(), timezone);
    const visits = await readLocalBranchDay(store, branchId, businessDate, timezone);
    const rows = await store.queryAll<{ id: string; display_name: string; member_number: string }>(
      "SELECT id, display_name, member_number FROM members WHERE id IN (SELECT member_id FROM visits WHERE branch_id = ? AND arrived_at >= ? AND arrived_at < ?)",
      [branchId, ...arrivalsAround(businessDate)],
    );
    const members = new Map(rows.map((row) => [row.id, { displayName: row.display_name, memberNumber: row.member_number }]));
    const branchName = branches.find(({ id }) => id === branchId)?.name ?? null;
    return {
      branches,
      businessDate,
      timezone,
      visits: visits.map((visit) => mapSyncedVisitToDayVisit({ visit, member: members.get(visit.memberId) ?? null, branchName })),
    };
  });
}

/** The figures of that day from the same copy. Ten thousand members are counted where they lie: handing them over takes ten times as long. */
export function readLocalSummaryBundle(accountId: string, businessId: string, businessDate: string, timezone: string): Promise<HomeSummary | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [members, periods, visits, branches] = await Promise.all([
      store.queryFirst<LocalHomeFacts["members"]>(COUNT_MEMBERS),
      store.queryFirst<LocalHomeFacts["periods"]>(COUNT_PERIODS, [businessDate, shiftDate(businessDate, EXPIRING_SOON_DAYS)]),
      // The branches keep the server's order, so that no row moves when its figures follow. The inner search reads an index alone.
      store.queryAll(
        `SELECT visits.payload FROM visits LEFT JOIN branches ON branches.id = visits.branch_id
          WHERE visits.rowid IN (SELECT rowid FROM visits WHERE arrived_at >= ? AND arrived_at < ?) ORDER BY branches.name`,
        arrivalsAround(businessDate),
      ),
      readLocalBranches(store),
    ]);
    return deriveLocalHomeSummary({ businessDate, timezone, members: members!, periods: periods!, visits: visitsOf(visits), branches });
  });
}

const COUNT_MEMBERS = "SELECT count(*) FILTER (WHERE status <> 'archived') AS active, count(*) FILTER (WHERE status = 'archived') AS archived FROM members";

/** Looking for the word first spares most records their parsing; one that is no JSON has no status. */
const COUNT_PERIODS = `
  SELECT count(*) AS current, count(*) FILTER (WHERE last BETWEEN ? AND ?) AS expiringSoon FROM (
    SELECT max(payload ->> '$.lastValidDate') AS last FROM membership_periods
    WHERE CASE WHEN instr(payload, '"current"') AND json_valid(payload) THEN payload ->> '$.status' = 'current' END
      AND member_id IN (SELECT id FROM members WHERE status <> 'archived')
    GROUP BY member_id
  )`;

/** Rows that are no JSON or lack one of the ids or the arrival are left out. */
function visitsOf(rows: readonly { payload?: unknown }[]): LocalHomeFacts["visits"] {
  return rows.flatMap(({ payload }) => {
    const { id, memberId, branchId, arrivedAt, admissionBasis } = parsed(payload);
    if (![id, memberId, branchId, arrivedAt].every((text) => typeof text === "string")) return [];
    return [{ memberId, branchId, arrivedAt, admissionBasis: typeof admissionBasis === "string" ? admissionBasis : "" } as LocalHomeFacts["visits"][number]];
  });
}

function parsed(payload: unknown): Record<string, unknown> {
  try {
    return JSON.parse(String(payload)) ?? {};
  } catch {
    return {};
  }
}
