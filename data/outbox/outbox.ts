import { textOf } from "@/api/fields-of";
import { newRequestKey } from "@/api/request-key";
import type { PullStore } from "@/data/local/staff-db";
import { checkOut } from "@/data/outbox/kinds/check-out";
import { isOutboxKind, type OutboxKind } from "@/data/outbox/kinds/offline-kinds";
import { isLocalOptimisticId, LOCAL_ID_PREFIX, type LocalRowRef, localOptimisticId, type OptimisticRow, outboxIdOf } from "./local-rows";
import { type KeptState, type OutboxEnqueue, type OutboxItem, toItem } from "./outbox-item";
import { MEMBER_DISCARDED_COPY } from "./replay-refusals";

/**
 * The table of saves that wait on the phone. An item's way:
 *   pending        queued with its local rows, or put back; sent oldest first
 *   sending        taken by a replay; one that ended half-way leaves it so until the next replay puts it back
 *   done           accepted: in the same transaction the server's id takes the place of its local one, and it goes too once nothing refers to it
 *   needsAttention refused, until staff retry it (pending again, under the same key) or discard it
 * Enqueueing, accepting and discarding are one transaction each, so an item never stands without its rows or they without it.
 */

export const OFFLINE_SAVED_COPY = "Saved on this phone · will send when online";
export const OFFLINE_SAVED_CASH_COPY = "Saved on this phone · will send when online. Cash stays pending until confirmed online in Payments.";

/** What a text that says of a save that it waits says instead, once it waits no more. */
export function keptCopy(state: KeptState, waiting = OFFLINE_SAVED_COPY): string {
  return state === "waiting" ? waiting : SETTLED_COPY[state];
}

const SETTLED_COPY: Record<Exclude<KeptState, "waiting">, string> = {
  sent: "Sent. The server has it now.",
  refused: "The server refused this save. Open Needs attention to retry or discard it.",
  gone: "This save is no longer on this phone.",
};

export const signOutPendingUnknownCopy = "The unsent saves on this phone could not be checked. Signing out may discard saves that have not been sent yet.";

export function signOutPendingCopy(unsent: number): string {
  return `${unsent} unsent ${unsent === 1 ? "item" : "items"} will be lost. Send them before signing out, or they are discarded with this phone's copy.`;
}

export function newOutboxKey(kind: OutboxKind): string {
  return newRequestKey(kind);
}

const COLUMNS = "id, kind, payload, occurred_at, created_at, attempts, state, last_error, server_ref";

export async function enqueueOutbox(store: PullStore, entry: OutboxEnqueue): Promise<void> {
  if (!isOutboxKind(entry.kind)) throw new Error("Unknown outbox kind.");
  if (typeof entry.id !== "string" || !entry.id) throw new Error("Outbox entries need an idempotency key.");
  await store.transaction(async () => {
    await store.exec(`INSERT INTO outbox (${COLUMNS}) VALUES (?, ?, ?, ?, ?, 0, 'pending', '', '')`, [
      entry.id,
      entry.kind,
      JSON.stringify(entry.payload),
      entry.occurredAt,
      entry.createdAt,
    ]);
    for (const row of entry.optimistic) await writeLocalRow(store, row);
    for (const row of [...entry.optimistic, ...(entry.extraPending ?? [])]) await guardRow(store, row);
  });
}

/** Table and column names come from code alone, never from input. */
function writeLocalRow(store: PullStore, { table, columns, values }: OptimisticRow): Promise<void> {
  const marks = columns.map(() => "?").join(", ");
  const assignments = columns.filter((column) => column !== "id").map((column) => `${column} = excluded.${column}`);
  return store.exec(`INSERT INTO ${table} (${columns.join(", ")}) VALUES (${marks}) ON CONFLICT(id) DO UPDATE SET ${assignments.join(", ")}`, values);
}

/** Pulls leave a guarded row alone. */
export function guardRow(store: PullStore, { table, id }: LocalRowRef): Promise<void> {
  return store.exec("INSERT INTO pending_local_ids (table_name, row_id) VALUES (?, ?) ON CONFLICT(table_name, row_id) DO NOTHING", [table, id]);
}

/** The oldest waiting items. Rows that this version cannot read take up the limit but are left out. */
export async function listPendingOutbox(store: PullStore, limit = 100): Promise<OutboxItem[]> {
  return readable(await store.queryAll(`SELECT ${COLUMNS} FROM outbox WHERE state = 'pending' ORDER BY created_at ASC, id ASC LIMIT ?`, [limit]));
}

/** For `listOutbox`: a negative limit is none. */
export const ALL_SAVES = -1;

/** The items that are not accepted yet, oldest first. */
export async function listOutbox(store: PullStore, limit = 200): Promise<OutboxItem[]> {
  return readable(await store.queryAll(`SELECT ${COLUMNS} FROM outbox WHERE state != 'done' ORDER BY created_at ASC, id ASC LIMIT ?`, [limit]));
}

/** For the start of a replay: nobody sends these any more. */
export function requeueStuckSending(store: PullStore): Promise<void> {
  return store.exec("UPDATE outbox SET state = 'pending' WHERE state = 'sending'");
}

export function markOutboxSending(store: PullStore, id: string): Promise<void> {
  return store.exec("UPDATE outbox SET state = 'sending', attempts = attempts + 1 WHERE id = ?", [id]);
}

type Acceptance = {
  /** The id of the server's record. */
  serverRef: string;
  /** What the item had written or held. */
  rows: readonly LocalRowRef[];
  /** Writes what takes their place; runs in the same transaction. */
  andThen?: () => Promise<void>;
};

export async function markOutboxDone(store: PullStore, id: string, { serverRef, rows, andThen }: Acceptance): Promise<void> {
  await store.transaction(async () => {
    await store.exec("UPDATE outbox SET state = 'done', last_error = '', server_ref = ? WHERE id = ?", [serverRef, id]);
    for (const row of rows) await letGo(store, row);
    await takeServerId(store, localOptimisticId(id), serverRef);
    await andThen?.();
    await pruneDoneOutbox(store);
  });
}

/** The saves that wait for a record, and their rows, name it by the server's id from now on: under the local one nobody would find them. */
async function takeServerId(store: PullStore, localId: string, serverRef: string): Promise<void> {
  const names = [localId, serverRef].map((id) => JSON.stringify(id));
  await store.exec("UPDATE outbox SET payload = replace(payload, ?1, ?2) WHERE state != 'done' AND instr(payload, ?1)", names);
  for (const table of ["visits", "payment_reports"]) {
    await store.exec(`UPDATE ${table} SET member_id = ?, payload = replace(payload, ?, ?) WHERE member_id = ?`, [serverRef, ...names, localId]);
  }
}

/**
 * Deletes the accepted items whose local id no unfinished item names. Accepted new members stay for good: a screen that was
 * open meanwhile may still save something under their local id. Opens no transaction, since accepting runs it inside its own.
 */
export function pruneDoneOutbox(store: PullStore): Promise<void> {
  return store.exec(`DELETE FROM outbox WHERE state = 'done' AND kind != 'addMember' AND NOT EXISTS
    (SELECT 1 FROM outbox AS other WHERE other.state != 'done' AND instr(other.payload, '"${LOCAL_ID_PREFIX}' || outbox.id || '"'))`);
}

export function markOutboxNeedsAttention(store: PullStore, id: string, text: string): Promise<void> {
  return store.exec("UPDATE outbox SET state = 'needsAttention', last_error = ? WHERE id = ?", [text, id]);
}

export function releaseOutboxToPending(store: PullStore, id: string): Promise<void> {
  return store.exec("UPDATE outbox SET state = 'pending' WHERE id = ?", [id]);
}

export function retryOutboxItem(store: PullStore, id: string): Promise<void> {
  return store.exec("UPDATE outbox SET state = 'pending', last_error = '' WHERE id = ? AND state = 'needsAttention'", [id]);
}

/** Deletes a refused item. One in another state stays as it is. */
export async function discardOutboxItem(store: PullStore, id: string, rows: readonly LocalRowRef[]): Promise<void> {
  await store.transaction(async () => {
    const newMember = await findAddMemberItemForLocalId(store, localOptimisticId(id));
    await store.exec("DELETE FROM outbox WHERE id = ? AND state = 'needsAttention'", [id]);
    const removed = await store.queryFirst("SELECT changes() AS count");
    if (!removed?.count) return;
    for (const row of rows) await letGo(store, row);
    await tellThoseLeft(store, localOptimisticId(id), newMember);
  });
}

/** What was saved for a discarded member or visit can never be sent: it says what helps, and whose it was, which nothing else here tells any more. */
async function tellThoseLeft(store: PullStore, localId: string, newMember: OutboxItem | null): Promise<void> {
  const id = JSON.stringify(localId);
  const [reason, idAndName] = newMember
    ? [MEMBER_DISCARDED_COPY, `${id},"memberDisplayName":${JSON.stringify(textOf(newMember.payload.displayName))}`]
    : [checkOut.copy.visitGone, id];
  await store.exec("UPDATE outbox SET last_error = ?1, payload = replace(payload, ?2, ?3) WHERE instr(payload, ?2)", [reason, id, idAndName]);
}

/** A row of the item's own goes; the server's is only released. */
async function letGo(store: PullStore, { table, id }: LocalRowRef): Promise<void> {
  if (isLocalOptimisticId(id)) await store.exec(`DELETE FROM ${table} WHERE id = ?`, [id]);
  await store.exec("DELETE FROM pending_local_ids WHERE table_name = ? AND row_id = ?", [table, id]);
}

/** The id of the record that the server has made of an item. A visit is found by its request key once the item has left the outbox. */
export async function resolveServerRef(store: PullStore, id: string): Promise<string | null> {
  const item = await store.queryFirst("SELECT server_ref FROM outbox WHERE id = ?", [id]);
  if (item) return textOf(item.server_ref) || null;
  const visit = await store.queryFirst("SELECT id FROM visits WHERE instr(payload, ?)", [JSON.stringify(id)]);
  return visit && String(visit.id);
}

/** The queued new member that a local member id stands for. */
export async function findAddMemberItemForLocalId(store: PullStore, localId: string): Promise<OutboxItem | null> {
  if (!isLocalOptimisticId(localId)) return null;
  const row = await store.queryFirst(`SELECT ${COLUMNS} FROM outbox WHERE id = ?`, [outboxIdOf(localId)]);
  const item = row && toItem(row);
  return item?.kind === "addMember" ? item : null;
}

function readable(rows: Record<string, unknown>[]): OutboxItem[] {
  return rows.map(toItem).filter((item) => item !== null);
}
