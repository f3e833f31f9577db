import { businessDateOf } from "@/data/local/business-date";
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

export type LocalBranchDay = { branches: LocalBranch[]; businessDate: string; timezone: string; visits: DayVisit[] };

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

/** The figures of that day from the same copy. */
export function readLocalSummaryBundle(accountId: string, businessId: string, businessDate: string, timezone: string): Promise<HomeSummary | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const [members, periods, visits, branches] = await Promise.all([
      store.queryAll("SELECT id, status FROM members"),
      store.queryAll("SELECT payload FROM membership_periods"),
      // The branches keep the server's order, so that no row moves when its figures follow. The inner search reads an index alone.
      store.queryAll(
        `SELECT visits.payload FROM visits LEFT JOIN branches ON branches.id = visits.branch_id
          WHERE visits.rowid IN (SELECT rowid FROM visits WHERE arrived_at >= ? AND arrived_at < ?) ORDER BY branches.name`,
        arrivalsAround(businessDate),
      ),
      readLocalBranches(store),
    ]);
    return deriveLocalHomeSummary({
      businessDate,
      timezone,
      members: members.map(({ id, status }) => ({ id: textOf(id), status: textOf(status) })),
      periods: recordsOf<LocalHomeFacts["periods"][number]>(periods, ["id", "memberId"], ["status", "lastValidDate"]),
      visits: recordsOf<LocalHomeFacts["visits"][number]>(visits, ["id", "memberId", "branchId", "arrivedAt"], ["admissionBasis"]),
      branches,
    });
  });
}

const textOf = (value: unknown) => (typeof value === "string" ? value : "");

/** The named texts of each stored record; rows that are no JSON or lack a required one are left out. */
function recordsOf<Fields extends Record<string, string>>(
  rows: readonly { payload?: unknown }[],
  required: (keyof Fields & string)[],
  optional: (keyof Fields & string)[],
): Fields[] {
  return rows.flatMap(({ payload }) => {
    const record = parsed(payload);
    if (!record || required.some((field) => typeof record[field] !== "string")) return [];
    return [Object.fromEntries([...required, ...optional].map((field) => [field, textOf(record[field])])) as Fields];
  });
}

function parsed(payload: unknown): Record<string, unknown> | null {
  try {
    const record = JSON.parse(String(payload));
    return typeof record === "object" ? record : null;
  } catch {
    return null;
  }
}
