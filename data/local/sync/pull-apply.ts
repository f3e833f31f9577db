import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessDateOf, shiftDate } from "@/data/local/business-date";
import { ENTITY_TABLES, type EntityTable, MEMBERS_INDEX, SYNC_STATE_KEYS, type SyncStateKey, tombstoneTable } from "@/data/local/schema";
import type { PullStore } from "@/data/local/staff-db";
import type { PullPage } from "./pull-page";
import { branchUpsert, collectionUpsert, memberUpsert, type PulledRow, singleUpsert, upsertInto, upsertStatement, visitUpsert } from "./pulled-rows";

/**
 * Writes one page in one transaction, so that a failure leaves the copy as it was.
 * Rows that an unsent save holds are never touched. What a page brought for one of them is kept and applied once the hold
 * is gone, because the server does not send it again.
 */
export async function applyPullPage(store: PullStore, page: PullPage, appliedAtMs: number = Date.now()): Promise<void> {
  const { changes } = page;
  await store.transaction(async () => {
    if (page.resetLocal) await clearSyncedRows(store);
    const copy: Copy = { store, held: await readHeld(store) };
    await applyReleased(copy);

    if (changes.businessProfile) await runUpserts(copy, [changes.businessProfile], singleUpsert("business_profile", "profile"));
    await runUpserts(copy, changes.branches, branchUpsert);
    if (changes.plans !== undefined) await runUpserts(copy, [changes.plans], singleUpsert("plans", "plans"));
    await runUpserts(copy, changes.members, memberUpsert);
    await runUpserts(copy, changes.membershipPeriods, collectionUpsert("membership_periods"));
    await runUpserts(copy, changes.accessApprovals, collectionUpsert("access_approvals"));
    await runUpserts(copy, changes.visits, visitUpsert);
    const { assignmentId } = changes.myPermissions;
    if (typeof assignmentId === "string" && assignmentId) {
      await runUpserts(copy, [changes.myPermissions], singleUpsert("my_permissions", assignmentId));
      await writeSyncState(store, SYNC_STATE_KEYS.currentAssignmentId, assignmentId);
    }
    await runUpserts(copy, changes.pendingPaymentReports, collectionUpsert("payment_reports"));

    const removed = new Map<EntityTable, string[]>();
    for (const tombstone of page.tombstones) {
      const { entity, id } = (tombstone ?? {}) as { entity?: unknown; id?: unknown };
      const table = tombstoneTable(entity);
      if (!table || typeof id !== "string" || !id) continue;
      const ids = removed.get(table);
      if (ids) ids.push(id);
      else removed.set(table, [id]);
    }
    for (const [table, ids] of removed) await runDeletes(copy, table, ids);

    if (changes.visitWindowStart) {
      await dropVisitsBefore(copy, changes.visitWindowStart, await resolveVisitTimeZone(store, changes.businessProfile));
      await writeSyncState(store, SYNC_STATE_KEYS.visitWindowStart, changes.visitWindowStart);
    }
    await writeSyncState(store, SYNC_STATE_KEYS.cursor, page.cursor);
    await writeSyncState(store, SYNC_STATE_KEYS.lastSyncedAt, String(appliedAtMs));
    if (!page.hasMore) {
      await store.exec("DELETE FROM sync_state WHERE key = ?", [SYNC_STATE_KEYS.snapshotInProgress]);
      await store.exec(MEMBERS_INDEX.make);
    }
  });
}

export async function readSyncState(store: PullStore, key: SyncStateKey): Promise<string | null> {
  const row = await store.queryRow("SELECT value FROM sync_state WHERE key = ?", [key]);
  return typeof row?.value === "string" ? row.value : null;
}

/** The zone in which a gym's dates are reckoned. */
export function profileTimeZone(profile: unknown): string {
  const timeZone = (profile as { timezone?: unknown } | null | undefined)?.timezone;
  return typeof timeZone === "string" && timeZone && isKnownTimeZone(timeZone) ? timeZone : "UTC";
}

const QUARTER_HOUR_MS = 900_000;

/** Dates of the zone asked for last. Zones change their offset on quarter hours, and formatting a date is slow. */
let dates = { timeZone: "", ofQuarterHour: new Map<number, string>() };

/** The business date of an arrival; a text that is no instant, or a zone that is none, leaves the text's own date. */
export function businessDateOfArrival(arrivedAt: string, timeZone: string): string {
  const quarterHour = Math.floor(Date.parse(arrivedAt) / QUARTER_HOUR_MS);
  if (Number.isNaN(quarterHour)) return arrivedAt.slice(0, 10);
  if (dates.timeZone !== timeZone) dates = { timeZone, ofQuarterHour: new Map() };
  let date = dates.ofQuarterHour.get(quarterHour);
  if (date === undefined) {
    date = isKnownTimeZone(timeZone) ? businessDateOf(quarterHour * QUARTER_HOUR_MS, timeZone) : "";
    dates.ofQuarterHour.set(quarterHour, date);
  }
  return date || arrivedAt.slice(0, 10);
}

async function clearSyncedRows(store: PullStore): Promise<void> {
  // Made anew with the last page it costs a snapshot less, and lies in one piece.
  await store.exec(MEMBERS_INDEX.drop);
  for (const table of ENTITY_TABLES) {
    await store.exec(`DELETE FROM ${table} WHERE id NOT IN (SELECT row_id FROM pending_local_ids WHERE table_name = ?)`, [table]);
  }
  await store.exec(`DELETE FROM sync_state WHERE ${IS_KEPT}`);
  await writeSyncState(store, SYNC_STATE_KEYS.snapshotInProgress, "1");
}

/** The phone's copy while a page is written. */
type Copy = { store: PullStore; held: Held };

/** The ids of the rows that unsent saves hold, by table. */
type Held = ReadonlyMap<string, ReadonlySet<string>>;

async function readHeld(store: PullStore): Promise<Held> {
  const rows = await store.queryAll<{ table_name: string; row_id: string }>("SELECT table_name, row_id FROM pending_local_ids");
  const held = new Map<string, Set<string>>();
  for (const { table_name, row_id } of rows) held.set(table_name, (held.get(table_name) ?? new Set()).add(row_id));
  return held;
}

function isHeld({ held }: Copy, table: EntityTable, id: string): boolean {
  return held.get(table)?.has(id) ?? false;
}

/** On phones each statement is a trip to another thread: many rows then take far longer than their writing. */
const ROWS_TOGETHER = [64, 8, 1];

async function runUpserts(copy: Copy, records: readonly unknown[], toRow: (record: unknown) => PulledRow | null): Promise<void> {
  const rows: PulledRow[] = [];
  for (const record of records) {
    const row = toRow(record);
    if (!row) continue;
    if (isHeld(copy, row.table, row.id)) await keep(copy.store, row, row.values.at(-1)!);
    else rows.push(row);
  }
  for (const together of inGroups(rows)) {
    await copy.store.exec(
      upsertStatement(together[0]!.table, together.length),
      together.flatMap(({ values }) => values),
    );
  }
}

async function runDeletes(copy: Copy, table: EntityTable, ids: string[]): Promise<void> {
  const free: string[] = [];
  for (const id of ids) {
    if (isHeld(copy, table, id)) await keep(copy.store, { table, id }, REMOVED);
    else free.push(id);
  }
  await deleteRows(copy.store, table, free);
}

async function deleteRows(store: PullStore, table: EntityTable, ids: string[]): Promise<void> {
  for (const together of inGroups(ids)) {
    await store.exec(`DELETE FROM ${table} WHERE id IN (${together.map(() => "?").join(", ")})`, together);
  }
}

/** Few sizes, so that few statements are parsed. */
function* inGroups<Item>(items: readonly Item[]): Generator<Item[]> {
  let taken = 0;
  for (const count of ROWS_TOGETHER) {
    for (; taken + count <= items.length; taken += count) yield items.slice(taken, taken + count);
  }
}

/** Records and removals that wait for a hold to end stand in the sync state, by "held:", the table, ":" and the id. */
const KEPT_PREFIX = "held:";
const IS_KEPT = `key GLOB '${KEPT_PREFIX}*'`;
const REMOVED = "";

/** For queries of `visits`: what a pull has brought of a visit that a save holds; null or empty where there is nothing newer to be shown. */
export const KEPT_VISIT = `(SELECT value FROM sync_state WHERE key = '${KEPT_PREFIX}visits:' || visits.id)`;

async function keep(store: PullStore, { table, id }: Pick<PulledRow, "table" | "id">, payload: string): Promise<void> {
  // A save's own new row is unknown to the server under its local id.
  if (!id.startsWith("local:")) await writeSyncState(store, `${KEPT_PREFIX}${table}:${id}`, payload);
}

async function applyReleased(copy: Copy): Promise<void> {
  const { store } = copy;
  const kept = await store.queryAll<{ key: string; value: string }>(`SELECT key, value FROM sync_state WHERE ${IS_KEPT}`);
  for (const { key, value } of kept) {
    const name = key.slice(KEPT_PREFIX.length);
    const table = name.slice(0, name.indexOf(":")) as EntityTable;
    const id = name.slice(table.length + 1);
    if (isHeld(copy, table, id)) continue;
    if (value === REMOVED) await runDeletes(copy, table, [id]);
    else await runUpserts(copy, [JSON.parse(value)], upsertInto(table, id));
    await store.exec("DELETE FROM sync_state WHERE key = ?", [key]);
  }
}

const WRITE_SYNC_STATE = `INSERT INTO sync_state (key, value) VALUES (?, ?)
  ON CONFLICT(key) DO UPDATE SET value = excluded.value WHERE value <> excluded.value`;

function writeSyncState(store: PullStore, key: string, value: string): Promise<void> {
  return store.exec(WRITE_SYNC_STATE, [key, value]);
}

async function resolveVisitTimeZone(store: PullStore, pulledProfile: unknown): Promise<string> {
  if (pulledProfile) return profileTimeZone(pulledProfile);
  try {
    const row = await store.queryRow("SELECT payload FROM business_profile WHERE id = 'profile'");
    return profileTimeZone(JSON.parse(String(row?.payload)));
  } catch {
    return "UTC";
  }
}

/** Steps from branch to branch along the index, so that the cost grows with the early visits and not with all of them. */
const VISITS_ARRIVED_BEFORE = `
  WITH RECURSIVE branch (id) AS (
    SELECT min(branch_id) FROM visits
    UNION ALL
    SELECT (SELECT min(branch_id) FROM visits WHERE branch_id > branch.id) FROM branch WHERE branch.id IS NOT NULL
  )
  SELECT visits.id, arrived_at FROM branch JOIN visits ON branch_id = branch.id AND arrived_at > '' AND arrived_at < ?`;

/** An arrival's own text and its business date differ by less than two days, so later ones need no look. */
async function dropVisitsBefore(copy: Copy, windowStart: string, timeZone: string): Promise<void> {
  const early = await copy.store.queryAll<{ id: string; arrived_at: string }>(VISITS_ARRIVED_BEFORE, [`${shiftDate(windowStart, 1)}T02`]);
  const isOver = ({ id, arrived_at }: (typeof early)[number]) => businessDateOfArrival(arrived_at, timeZone) < windowStart && !isHeld(copy, "visits", id);
  await deleteRows(
    copy.store,
    "visits",
    early.filter(isOver).map(({ id }) => id),
  );
}
