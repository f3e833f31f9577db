import type { InferOutput } from "valibot";
import { fieldsOf, parseJson } from "@/api/fields-of";
import type { attendanceDayVisitOutput, visitOutput } from "@/contracts/attendance/attendance-visits";
import type { memberListItemOutput } from "@/contracts/members/members";
import type { membershipPeriodOutput } from "@/contracts/members/membership-periods";
import type { staffSyncBranch, staffSyncChanges } from "@/contracts/sync/staff-sync";
import { businessDateOfArrival, KEPT_VISIT } from "@/data/local/sync/pull-apply";
import { shiftDate } from "./business-date";
import { isNewerVisit } from "./newer-visit";
import { withSavedDb } from "./saved-db";
import { type EntityTable, SYNC_STATE_KEYS } from "./schema";
import { asPullStore, type PullStore, type StaffDb } from "./staff-db";

/** A record of the copy: one that waits to be sent lacks what only the server knows. */
type Queued<Record, Known extends keyof Record> = Pick<Record, Known> & Partial<Omit<Record, Known>> & { _offline?: boolean };

type VisitRecord = InferOutput<typeof visitOutput>;
type MemberRecord = InferOutput<typeof memberListItemOutput>;

export type LocalBranch = InferOutput<typeof staffSyncBranch>;
export type LocalMember = Queued<MemberRecord, "id" | "memberNumber" | "displayName" | "phone" | "email" | "homeBranchId" | "status">;

/** Of a visit whose check-out waits on this phone; `checkedOutAt` is the press then, and the server will take a time of its own. */
export type EndedHere = { isCheckOutWaiting?: boolean };

type KnownOfVisit = "id" | "memberId" | "branchId" | "arrivedAt" | "source" | "checkedOutAt" | "invalid";

/** One that the server has refused is `invalid`, under its local id. */
export type LocalVisit = Queued<VisitRecord, KnownOfVisit> & EndedHere;
export type LocalPeriod = InferOutput<typeof membershipPeriodOutput>;
export type LocalApproval = InferOutput<typeof staffSyncChanges>["accessApprovals"][number];

/**
 * Reads a scope's copy. Gives null without a copy on this phone, after a wipe, and on any failure; it never makes a key or a file.
 * Inside `read`, use the store's queries alone: another read or save of the same scope would wait for this one for ever.
 */
export async function withScopeReader<Result>(
  accountId: string,
  businessId: string,
  read: (store: PullStore) => Result | Promise<Result>,
): Promise<Result | null> {
  try {
    return await withSavedDb({ accountId, businessId }, (db) => readUnderOneLock(db, read));
  } catch {
    return null;
  }
}

/** Taking the file's lock anew for each statement takes longer than the statements. A reader changes nothing, so there is nothing to commit. */
async function readUnderOneLock<Result>(db: StaffDb, read: (store: PullStore) => Result | Promise<Result>): Promise<Result> {
  await db.exec("BEGIN");
  try {
    return await read(asPullStore(db));
  } finally {
    await db.exec("ROLLBACK");
  }
}

export async function readLocalBranches(store: PullStore): Promise<LocalBranch[]> {
  return payloadsOf("branches", await store.queryAll("SELECT payload FROM branches ORDER BY name"));
}

/** One record by its id; the business profile's is "profile". */
export async function readLocalSingleton<Record>(store: PullStore, table: EntityTable, id: string): Promise<Record | null> {
  return payloadOf(table, await store.queryFirst(`SELECT payload FROM ${table} WHERE id = ?`, [id]));
}

/** The one that the gym's profile names; null without one. */
export async function readLocalTimeZone(store: PullStore): Promise<string | null> {
  const profile = await readLocalSingleton<{ timezone?: unknown }>(store, "business_profile", "profile");
  return typeof profile?.timezone === "string" && profile.timezone ? profile.timezone : null;
}

/** `visits` has the newest first, and those that wait to be sent beyond its limit. */
export type LocalMemberDetail = { member: LocalMember | null; periods: LocalPeriod[]; approvals: LocalApproval[]; visits: LocalVisit[] };

export async function readLocalMemberDetail(store: PullStore, memberId: string, visitLimit = 10): Promise<LocalMemberDetail> {
  const [member, periods, approvals, visits] = await Promise.all([
    store.queryFirst("SELECT payload FROM members WHERE id = ?", [memberId]),
    store.queryAll("SELECT payload FROM membership_periods WHERE member_id = ?", [memberId]),
    store.queryAll("SELECT payload FROM access_approvals WHERE member_id = ?", [memberId]),
    store.queryAll(RECENT_VISITS, [memberId, visitLimit]),
  ]);
  return {
    member: payloadOf("members", member),
    periods: payloadsOf("membership_periods", periods),
    approvals: payloadsOf("access_approvals", approvals),
    visits: visitsOf(visits),
  };
}

/** For queries of `visits`: all that this phone knows of one. That of a new member who was discarded will be refused as soon as it is sent. */
export const VISIT = `visits.payload, ${KEPT_VISIT} AS kept,
  (SELECT state = 'needsAttention' FROM outbox WHERE id = substr(visits.id, 1 + length('local:')))
  OR (visits.member_id GLOB 'local:*' AND visits.member_id NOT IN (SELECT id FROM members)) AS refused`;

const RECENT_VISITS = `SELECT ${VISIT} FROM visits WHERE member_id = ?1 AND
  (id GLOB 'local:*' OR id IN (SELECT id FROM visits WHERE member_id = ?1 ORDER BY arrived_at DESC LIMIT ?2)) ORDER BY arrived_at DESC`;

/** A branch's visits of one business date, in the order of arrival. */
export async function readLocalBranchDay(store: PullStore, branchId: string, date: string, timeZone = "UTC"): Promise<LocalVisit[]> {
  const rows = await store.queryAll(
    `SELECT ${VISIT}, arrived_at FROM visits WHERE branch_id = ? AND arrived_at >= ? AND arrived_at < ? ORDER BY arrived_at, id`,
    [branchId, ...arrivalsAround(date)],
  );
  const isOfDay = ({ arrived_at }: (typeof rows)[number]) => typeof arrived_at === "string" && businessDateOfArrival(arrived_at, timeZone) === date;
  return visitsOf(rows.filter(isOfDay));
}

/** Two texts between which the arrivals of a business date stand, whatever the time zone; those of other dates can be among them. */
export function arrivalsAround(date: string): [from: string, before: string] {
  return [shiftDate(date, -1), shiftDate(date, 2)];
}

/** How complete and how old a scope's copy is. */
export type SnapshotStatus = {
  hasSnapshot: boolean;
  cursor: string | null;
  lastSyncedAtMs: number | null;
  visitWindowStart: string | null;
  snapshotInProgress: boolean;
};

export const EMPTY_SNAPSHOT: SnapshotStatus = { hasSnapshot: false, cursor: null, lastSyncedAtMs: null, visitWindowStart: null, snapshotInProgress: false };

/** Never fails. */
export async function readSnapshotStatus(store: PullStore): Promise<SnapshotStatus> {
  try {
    const rows = await store.queryAll("SELECT key, value FROM sync_state");
    const facts = new Map(rows.filter(({ key, value }) => typeof key === "string" && typeof value === "string").map(({ key, value }) => [key, String(value)]));
    const lastSyncedAt = facts.get(SYNC_STATE_KEYS.lastSyncedAt);
    const lastSyncedAtMs = lastSyncedAt ? Number(lastSyncedAt) : Number.NaN;
    return {
      hasSnapshot: facts.has(SYNC_STATE_KEYS.cursor),
      cursor: facts.get(SYNC_STATE_KEYS.cursor) ?? null,
      lastSyncedAtMs: Number.isNaN(lastSyncedAtMs) ? null : lastSyncedAtMs,
      visitWindowStart: facts.get(SYNC_STATE_KEYS.visitWindowStart) ?? null,
      snapshotInProgress: facts.has(SYNC_STATE_KEYS.snapshotInProgress),
    };
  } catch {
    return { ...EMPTY_SNAPSHOT };
  }
}

type DayVisitFields = "id" | "memberId" | "memberName" | "memberNumber" | "branchId" | "branchName" | "arrivedAt" | "source" | "confirmedAt";
type DayVisitFacts = "confirmingStaffDisplayName" | "admissionBasis" | "checkedOutAt" | "durationSeconds" | "invalid" | "corrected";

export type DayVisit = Pick<InferOutput<typeof attendanceDayVisitOutput>, DayVisitFields | DayVisitFacts> & EndedHere;

type SyncedVisit = { visit: LocalVisit; member?: Partial<Pick<LocalMember, "displayName" | "memberNumber">> | null; branchName?: string | null };

/** A visit of the copy as the day view draws it. */
export function mapSyncedVisitToDayVisit({ visit, member, branchName }: SyncedVisit): DayVisit {
  const { id, memberId, branchId, arrivedAt, source, checkedOutAt, invalid } = visit;
  return {
    id,
    memberId,
    memberName: member?.displayName || "Member unavailable",
    memberNumber: member?.memberNumber ?? "",
    branchId,
    branchName: branchName ?? "Branch unavailable",
    arrivedAt,
    source,
    confirmedAt: visit.confirmedAt ?? null,
    confirmingStaffDisplayName: visit.confirmingStaffDisplayName ?? null,
    admissionBasis: visit.admissionBasis ?? "not_evaluated",
    checkedOutAt,
    durationSeconds: visit.durationSeconds ?? null,
    invalid,
    corrected: false,
  };
}

type VisitRow = { payload?: unknown; kept?: unknown; refused?: unknown };

/** A visit whose answer got lost waits still when a pull brings the server's own, which has its key. It was one visit. */
export function visitsOf(rows: readonly VisitRow[]): LocalVisit[] {
  const visits = rows.map(newestState).filter((visit) => visit !== null);
  const keys = new Set(visits.map(({ requestKey }) => requestKey));
  return visits.filter(({ id }) => !id.startsWith("local:") || !keys.has(id.slice("local:".length)));
}

/** A check-out that waits here, or was refused, keeps its visit from changing: what a colleague has done to it counts all the same. */
function newestState({ payload, kept, refused }: VisitRow): LocalVisit | null {
  const [visit, news] = [payload, kept].map((record) => payloadOf<LocalVisit>("visits", { payload: record }));
  if (visit && refused) return { ...visit, invalid: true };
  return visit && news && isNewerVisit(news, visit) ? news : (visit ?? null);
}

/** The records of the rows, without those whose text is no JSON. */
function payloadsOf<Record>(table: EntityTable, rows: readonly { payload?: unknown }[]): Record[] {
  return rows.map((row) => payloadOf<Record>(table, row)).filter((record) => record !== null);
}

export function payloadOf<Record>(table: EntityTable, row: { payload?: unknown } | null): Record | null {
  const record = typeof row?.payload === "string" ? parseJson(row.payload) : null;
  if (typeof record !== "object" || record === null) return null;
  const fields = fieldsOf(record);
  for (const [field, blank] of Object.entries(DRAWN[table] ?? {})) fields[field] = drawable(fields[field], blank);
  return fields as Record;
}

type Blank = "" | null | readonly [];

function drawable(value: unknown, blank: Blank): unknown {
  if (Array.isArray(blank)) return Array.isArray(value) ? value : blank;
  if (typeof value === "string") return value;
  return typeof value === "number" ? String(value) : blank;
}

/** The texts and lists that screens draw as they are, with what stands for one that is none: a record of another shape would close the whole screen. */
const DRAWN: Partial<Record<EntityTable, { [field: string]: Blank }>> = {
  business_profile: { name: "" },
  branches: { name: "" },
  members: { displayName: "", memberNumber: "", phone: null, email: null, status: "" },
  membership_periods: { planKind: null, planLabel: null, startDate: null, lastValidDate: null, scopeBranchIds: [] },
  visits: { arrivedAt: "" },
};
