import { businessDateOf, isKnownTimeZone, shiftDate } from "./business-date";
import type { PullPage } from "./pull-page";
import { branchUpsert, collectionUpsert, memberUpsert, type PulledRow, singleUpsert, upsertInto, visitUpsert } from "./pulled-rows";
import { ENTITY_TABLES, type EntityTable, SYNC_STATE_KEYS, type SyncStateKey, tombstoneTable } from "./schema";
import type { PullStore } from "./staff-db";

/**
 * Writes one page in one transaction, so that a failure leaves the copy as it was.
 * Rows that an unsent save holds are never touched. What a page brought for one of them is kept and applied once the hold
 * is gone, because the server does not send it again.
 */
export async function applyPullPage(store: PullStore, page: PullPage, appliedAtMs: number = Date.now()): Promise<void> {
  const { changes } = page;
  await store.transaction(async () => {
    if (page.resetLocal) await clearSyncedRows(store);
    const held = await readPendingIds(store);
    await applyReleased(store, held);

    if (changes.businessProfile) await runUpsert(store, held, singleUpsert("business_profile", "profile", changes.businessProfile));
    for (const branch of changes.branches) await runUpsert(store, held, branchUpsert(branch));
    if (changes.plans !== undefined) await runUpsert(store, held, singleUpsert("plans", "plans", changes.plans));
    for (const member of changes.members) await runUpsert(store, held, memberUpsert(member));
    for (const period of changes.membershipPeriods) await runUpsert(store, held, collectionUpsert("membership_periods", period));
    for (const approval of changes.accessApprovals) await runUpsert(store, held, collectionUpsert("access_approvals", approval));
    for (const visit of changes.visits) await runUpsert(store, held, visitUpsert(visit));
    const permissions = singleUpsert("my_permissions", changes.myPermissions.assignmentId, changes.myPermissions);
    if (permissions) {
      await runUpsert(store, held, permissions);
      await writeSyncState(store, SYNC_STATE_KEYS.currentAssignmentId, permissions.id);
    }
    for (const report of changes.pendingPaymentReports) await runUpsert(store, held, collectionUpsert("payment_reports", report));

    for (const tombstone of page.tombstones) {
      const { entity, id } = (tombstone ?? {}) as { entity?: unknown; id?: unknown };
      const table = tombstoneTable(entity);
      if (table && typeof id === "string" && id) await runDelete(store, held, table, id);
    }

    if (changes.visitWindowStart) {
      await dropVisitsBefore(store, held, changes.visitWindowStart, await resolveVisitTimeZone(store, changes.businessProfile));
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

/** The rows that unsent saves hold, by `heldName`. */
type HeldRows = ReadonlySet<string>;

async function readPendingIds(store: PullStore): Promise<HeldRows> {
  const rows = await store.queryAll<{ table_name: string; row_id: string }>("SELECT table_name, row_id FROM pending_local_ids");
  return new Set(rows.map((row) => heldName(row.table_name, row.row_id)));
}

function heldName(table: string, id: string): string {
  return `${table}:${id}`;
}

async function runUpsert(store: PullStore, held: HeldRows, row: PulledRow | null): Promise<void> {
  if (!row) return;
  if (held.has(heldName(row.table, row.id))) await keep(store, row.table, row.id, row.columns.payload!);
  else await store.exec(upsertStatement(row), [row.id, ...Object.values(row.columns)]);
}

async function runDelete(store: PullStore, held: HeldRows, table: EntityTable, id: string): Promise<void> {
  if (held.has(heldName(table, id))) await keep(store, table, id, REMOVED);
  else await store.exec(`DELETE FROM ${table} WHERE id = ?`, [id]);
}

const upsertStatements = new Map<EntityTable, string>();

function upsertStatement({ table, columns }: PulledRow): string {
  let statement = upsertStatements.get(table);
  if (!statement) {
    const names = Object.keys(columns);
    const updates = names.map((name) => `${name} = excluded.${name}`).join(", ");
    statement = `INSERT INTO ${table} (id, ${names.join(", ")}) VALUES (?${", ?".repeat(names.length)}) ON CONFLICT(id) DO UPDATE SET ${updates}`;
    upsertStatements.set(table, statement);
  }
  return statement;
}

/** Records and removals that wait for a hold to end stand in the sync state, by "held:", the table, ":" and the id. */
const KEPT_PREFIX = "held:";
const IS_KEPT = `key GLOB '${KEPT_PREFIX}*'`;
const REMOVED = "";

async function keep(store: PullStore, table: EntityTable, id: string, payload: string): Promise<void> {
  // A save's own new row is unknown to the server under its local id.
  if (!id.startsWith("local:")) await writeSyncState(store, KEPT_PREFIX + heldName(table, id), payload);
}

async function applyReleased(store: PullStore, held: HeldRows): Promise<void> {
  const kept = await store.queryAll<{ key: string; value: string }>(`SELECT key, value FROM sync_state WHERE ${IS_KEPT}`);
  for (const { key, value } of kept) {
    const name = key.slice(KEPT_PREFIX.length);
    if (held.has(name)) continue;
    const table = name.slice(0, name.indexOf(":")) as EntityTable;
    const id = name.slice(table.length + 1);
    if (value === REMOVED) await runDelete(store, held, table, id);
    else await runUpsert(store, held, upsertInto(table, id, JSON.parse(value)));
    await store.exec("DELETE FROM sync_state WHERE key = ?", [key]);
  }
}

function writeSyncState(store: PullStore, key: string, value: string): Promise<void> {
  return store.exec("INSERT INTO sync_state (key, value) VALUES (?, ?) ON CONFLICT(key) DO UPDATE SET value = excluded.value", [key, value]);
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

/** An arrival's own text and its business date differ by less than two days, so later ones need no look; an index answers which. */
async function dropVisitsBefore(store: PullStore, held: HeldRows, windowStart: string, timeZone: string): Promise<void> {
  const early = await store.queryAll<{ id: string; arrived_at: string }>(
    "SELECT id, arrived_at FROM visits WHERE rowid IN (SELECT rowid FROM visits WHERE arrived_at > '' AND arrived_at < ?)",
    [shiftDate(windowStart, 2)],
  );
  for (const { id, arrived_at } of early) {
    if (businessDateOfArrival(arrived_at, timeZone) >= windowStart || held.has(heldName("visits", id))) continue;
    await store.exec("DELETE FROM visits WHERE id = ?", [id]);
  }
}
