import { textOf } from "@/api/fields-of";
import { businessDateOf } from "@/data/local/business-date";
import type { MemberChoice } from "@/data/local/chosen-members";
import { countLocalMembers } from "@/data/local/read-members";
import {
  arrivalsAround,
  type DayVisit,
  type LocalBranch,
  type LocalVisit,
  mapSyncedVisitToDayVisit,
  readLocalBranchDay,
  readLocalBranches,
  readLocalTimeZone,
  VISIT,
  visitsOf,
  withScopeReader,
} from "@/data/local/readers";
import { withoutInvalid } from "@/features/attendance/attendance-rules";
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

/** The figures of that day from the same copy. Members are counted as their list shows them. */
export function readLocalSummaryBundle(accountId: string, businessId: string, businessDate: string, timezone: string): Promise<HomeSummary | null> {
  return withScopeReader(accountId, businessId, async (store) => {
    const count = (choice: MemberChoice) => countLocalMembers(store, choice, businessDate);
    const [active, archived, current, expiringSoon, visits, branches] = await Promise.all([
      count({ status: "active" }),
      count({ status: "archived" }),
      count({ status: "active", membership: "current" }),
      count({ status: "active", membership: "expiring_soon" }),
      // The branches keep the server's order, so that no row moves when its figures follow. The inner search reads an index alone.
      store.queryAll(
        `SELECT ${VISIT} FROM visits LEFT JOIN branches ON branches.id = visits.branch_id
          WHERE visits.rowid IN (SELECT rowid FROM visits WHERE arrived_at >= ? AND arrived_at < ?) ORDER BY branches.name`,
        arrivalsAround(businessDate),
      ),
      readLocalBranches(store),
    ]);
    return deriveLocalHomeSummary({
      businessDate,
      timezone,
      members: { active, archived },
      periods: { current, expiringSoon },
      visits: withoutInvalid(visitsOf(visits)).flatMap(factsOf),
      branches,
    });
  });
}

/** One that lacks an id or the arrival is left out. */
function factsOf({ id, memberId, branchId, arrivedAt, admissionBasis }: LocalVisit): LocalHomeFacts["visits"] {
  const isWhole = [id, memberId, branchId, arrivedAt].every((text) => typeof text === "string" && text);
  return isWhole ? [{ memberId, branchId, arrivedAt, admissionBasis: textOf(admissionBasis) }] : [];
}
