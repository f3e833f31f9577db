import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessDateOf, shiftDate } from "@/data/local/business-date";
import { ENTITY_TABLES, type EntityTable, SYNC_STATE_KEYS, type SyncStateKey, tombstoneTable } from "@/data/local/schema";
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
    const copy: Copy = { store, held: await readPendingIds(store) };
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

    for (const tombstone of page.tombstones) {
      const { entity, id } = (tombstone ?? {}) as { entity?: unknown; id?: unknown };
      const table = tombstoneTable(entity);
      if (table && typeof id === "string" && id) await runDelete(copy, table, id);
    }

    if (changes.visitWindowStart) {
      await dropVisitsBefore(copy, changes.visitWindowStart, await resolveVisitTimeZone(store, changes.businessProfile));
      await writeSyncState(store, SYNC_STATE_KEYS.visitWindowStart, changes.visitWindowStart);
    }
    await writeSyncState(store, SYNC_STATE_KEYS.cursor, page.cursor);
    await writeSyncState(store, SYNC_STATE_KEYS.lastSyncedAt, String(appliedAtMs));
    if (!page.hasMore) await store.exec("DELETE FROM sync_state WHERE key = ?", [SYNC_STATE_KEYS.snapshotInProgress]);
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
  for (const table of ENTITY_TABLES) {
    await store.exec(`DELETE FROM ${table} WHERE id NOT IN (SELECT row_id FROM pending_local_ids WHERE table_name = ?)`, [table]);
  }
  await store.exec(`DELETE FROM sync_state WHERE ${IS_KEPT}`);
  await writeSyncState(store, SYNC_STATE_KEYS.snapshotInProgress, "1");
}

/** The phone's copy while a page is written, with the rows that unsent saves hold, by `heldName`. */
type Copy = { store: PullStore; held: ReadonlySet<string> };

async function readPendingIds(store: PullStore): Promise<Copy["held"]> {
  const rows = await store.queryAll<{ table_name: string; row_id: string }>("SELECT table_name, row_id FROM pending_local_ids");
  return new Set(rows.map((row) => heldName(row.table_name, row.row_id)));
}

function heldName(table: string, id: string): string {
  return `${table}:${id}`;
}

/** On phones each statement is a trip to another thread: many rows then take far longer than their writing. */
const ROWS_TOGETHER = [64, 8, 1];

async function runUpserts({ store, held }: Copy, records: readonly unknown[], toRow: (record: unknown) => PulledRow | null): Promise<void> {
  const rows: PulledRow[] = [];
  for (const record of records) {
    const row = toRow(record);
    if (!row) continue;
    if (held.has(heldName(row.table, row.id))) await keep(store, row, row.values.at(-1)!);
    else rows.push(row);
  }
  let written = 0;
  for (const count of ROWS_TOGETHER) {
    for (; written + count <= rows.length; written += count) {
      const together = rows.slice(written, written + count);
      await store.exec(
        upsertStatement(together[0]!.table, count),
        together.flatMap(({ values }) => values),
      );
    }
  }
}

async function runDelete(copy: Copy, table: EntityTable, id: string): Promise<void> {
  if (copy.held.has(heldName(table, id))) await keep(copy.store, { table, id }, REMOVED);
  else await copy.store.exec(`DELETE FROM ${table} WHERE id = ?`, [id]);
}

/** Records and removals that wait for a hold to end stand in the sync state, by "held:", the table, ":" and the id. */
const KEPT_PREFIX = "held:";
const IS_KEPT = `key GLOB '${KEPT_PREFIX}*'`;
const REMOVED = "";

async function keep(store: PullStore, { table, id }: Pick<PulledRow, "table" | "id">, payload: string): Promise<void> {
  // A save's own new row is unknown to the server under its local id.
  if (!id.startsWith("local:")) await writeSyncState(store, KEPT_PREFIX + heldName(table, id), payload);
}

async function applyReleased(copy: Copy): Promise<void> {
  const { store, held } = copy;
  const kept = await store.queryAll<{ key: string; value: string }>(`SELECT key, value FROM sync_state WHERE ${IS_KEPT}`);
  for (const { key, value } of kept) {
    const name = key.slice(KEPT_PREFIX.length);
    if (held.has(name)) continue;
    const table = name.slice(0, name.indexOf(":")) as EntityTable;
    const id = name.slice(table.length + 1);
    if (value === REMOVED) await runDelete(copy, table, id);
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
async function dropVisitsBefore({ store, held }: Copy, windowStart: string, timeZone: string): Promise<void> {
  const early = await store.queryAll<{ id: string; arrived_at: string }>(VISITS_ARRIVED_BEFORE, [`${shiftDate(windowStart, 1)}T02`]);
  for (const { id, arrived_at } of early) {
    if (businessDateOfArrival(arrived_at, timeZone) >= windowStart || held.has(heldName("visits", id))) continue;
    await store.exec("DELETE FROM visits WHERE id = ?", [id]);
  }
}
