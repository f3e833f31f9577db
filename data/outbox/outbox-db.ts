import { hasConnection } from "@/api/has-connection";
import { asOneSave, SaveBatch } from "@/api/saves";
import { type ApiClient, staffApi } from "@/api/staff-api";
import { currentWipeGeneration, isScopeWipedError, withEngineDb } from "@/data/local/engine-db";
import { withSavedDb } from "@/data/local/saved-db";
import { countHeldPayment } from "@/data/local/scopes/held-payments";
import { readSessionBoundLastScope, type UnsentOutboxSummary } from "@/data/local/scopes/scope-decisions";
import {
  copyScope,
  getOrCreateDbKeyHex,
  isSameScope,
  readDbKeyHex,
  readKnownScopesStrict,
  registerKnownScope,
  type Scope,
  scopeKeyOf,
} from "@/data/local/scopes/scope-store";
import { isBindingUnconfirmed, readSessionAccount } from "@/data/local/scopes/session-account";
import { asPullStore, openStaffDb, type PullStore, type StaffDb } from "@/data/local/staff-db";
import { pullNow } from "@/data/local/sync/sync-engine";
import { getActiveScope, isEngineSignedOut, isScopeActive, readActiveScope } from "@/data/local/sync/sync-state";
import { backoffDelayMs } from "@/data/local/sync/sync-timing";
import { type OutboxCounts, readOutboxCounts, unsentCount } from "@/data/local/unsent-saves";
import { shareWithTabs } from "@/platform/storage/other-tabs";
import { isLocalOptimisticId, LOCAL_ID_PREFIX, type LocalRowRef, outboxIdOf } from "./local-rows";
import { OfflineGateError } from "./offline-save-rights";
import { discardOutboxItem, enqueueOutbox, listOutbox, resolveServerRef, retryOutboxItem } from "./outbox";
import { noteOutboxChange } from "./outbox-changes";
import { guardIdsFor, type KeptState, type OutboxEnqueue, type OutboxItem, optimisticIdsFor } from "./outbox-item";
import { type ReplayResult, type ReplaySeams, replayOutbox } from "./replay";

/** Queues a save with its local rows; resolves once it is stored. A refusal (`OfflineGateError`) writes nothing and makes no key. */
export async function enqueueOfflineWrite(scope: Scope, entry: OutboxEnqueue): Promise<void> {
  await refuseUnlessOpen(scope);
  await registerKnownScope(scope).catch(() => undefined);
  const generation = currentWipeGeneration(scope);
  const open = async () => openWith(scope, await getOrCreateDbKeyHex(scope.accountId, scope.businessId));
  const enqueue = async (store: PullStore) => enqueueOutbox(store, await withServerIds(store, entry));
  await withEngineDb(scope, open, (db) => enqueue(asPullStore(db)), generation);
  noteOutboxChange();
  // A wipe of other gyms may have rewritten the list meanwhile.
  await registerKnownScope(scope).catch(() => undefined);
}

/** A save is queued only for the gym that is open on this phone, under the account that was last confirmed online. */
async function refuseUnlessOpen(scope: Scope): Promise<void> {
  // What is stored of it goes only at the end of a sign-out, and the copy would come back.
  const active = getActiveScope() ?? (isEngineSignedOut() ? null : await readActiveScope());
  if (!active) {
    throw new OfflineGateError(
      "No gym is open on this phone yet. Go to the live staff home, open a gym, then save again — a save is never queued before a gym is picked.",
    );
  }
  if (!isSameScope(active, scope)) {
    throw new OfflineGateError(
      "This phone is showing a different gym now. Go back to the live staff home, open this gym, then save again — a save is never queued for a gym that is not open.",
    );
  }
  if (isBindingUnconfirmed()) {
    throw new OfflineGateError("This phone could not confirm the signed-in account. Open the live staff home online once, open a gym, then save again.");
  }
  const accountId = await readSessionAccount();
  if (!accountId) {
    throw new OfflineGateError("This phone has no confirmed staff session yet. Open the live staff home online once, open a gym, then save again.");
  }
  if (accountId !== scope.accountId) {
    throw new OfflineGateError("This save belongs to a different signed-in account. Sign in again from the live staff home, open this gym, then save again.");
  }
}

/** All zero for a scope without a copy, and on any failure. */
export function readOutboxCountsForScope(scope: Scope): Promise<OutboxCounts> {
  return readSaveCounts(scope).catch(() => NO_SAVES);
}

const NO_SAVES: OutboxCounts = { pending: 0, sending: 0, needsAttention: 0, done: 0 };

/** The outbox, and a payment report whose outcome is unknown: staff settle it themselves, as they do with a refused save. */
async function readSaveCounts(scope: Scope): Promise<OutboxCounts> {
  const queued = (await withOutbox(scope, readOutboxCounts)) ?? NO_SAVES;
  return { ...queued, needsAttention: queued.needsAttention + (await countHeldPayment(scope)) };
}

/** The saves that are not accepted yet, oldest first; empty for a scope without a copy, and on any failure. */
export function readOutboxForScope(scope: Scope): Promise<OutboxItem[]> {
  return readOutboxOrFail(scope).catch(() => []);
}

/** The same for who must tell an empty outbox from one that cannot be read. */
export async function readOutboxOrFail(scope: Scope, limit?: number): Promise<OutboxItem[]> {
  return (await withOutbox(scope, (store) => listOutbox(store, limit))) ?? [];
}

/** Puts a refused save back in line; resolves when the replay that follows has ended, whatever came of it. */
export async function retryOutboxEntry(scope: Scope, itemId: string): Promise<void> {
  await withOutbox(scope, (store) => retryOutboxItem(store, itemId));
  await triggerOutboxReplay(scope).catch(() => undefined);
}

/** Deletes a refused save with its local rows. */
export async function discardOutboxEntry(scope: Scope, item: OutboxItem): Promise<void> {
  await withOutbox(scope, async (store) => {
    // The visit of a check-out may have got the server's id since staff were shown it.
    const newest = (await listOutbox(store)).find(({ id }) => id === item.id) ?? item;
    await discardOutboxItem(store, item.id, await rowsToDiscard(store, newest));
  });
  noteOutboxChange();
}

async function rowsToDiscard(store: PullStore, { id, kind, payload }: OutboxItem): Promise<LocalRowRef[]> {
  const rows = [...optimisticIdsFor(kind, id, payload), ...guardIdsFor(kind, id, payload)];
  const { visitId } = payload;
  if (kind !== "checkOut" || !isLocalOptimisticId(visitId)) return rows;
  const checkInId = outboxIdOf(visitId);
  // The visit's row belongs to its check-in for as long as that one waits; without the row the desk would check in again.
  const owner = await store.queryFirst("SELECT state FROM outbox WHERE id = ?", [checkInId]);
  if (owner && owner.state !== "done") return rows.filter((row) => row.id !== visitId);
  const serverRef = await resolveServerRef(store, checkInId);
  return serverRef ? [...rows, { table: "visits", id: serverRef }] : rows;
}

/** The unsent saves of every scope on this phone; null when a single one of them, or their list, cannot be read. */
export async function readUnsentOutboxSummary(): Promise<UnsentOutboxSummary | null> {
  const summary: UnsentOutboxSummary = { total: 0, scopes: [] };
  try {
    for (const scope of await readKnownScopesStrict()) {
      const unsent = unsentCount(await readSaveCounts(scope));
      if (unsent === 0) continue;
      summary.total += unsent;
      summary.scopes.push(copyScope(scope));
    }
    return summary;
  } catch {
    return null;
  }
}

export async function readTotalUnsentOutbox(): Promise<number | null> {
  return (await readUnsentOutboxSummary())?.total ?? null;
}

/** A form may have been opened for a member or a visit that was sent since, also by another tab; its save would stand where nobody looks. */
async function withServerIds(store: PullStore, entry: OutboxEnqueue): Promise<OutboxEnqueue> {
  const text = JSON.stringify(entry);
  const serverIds = new Map<string, string | null>();
  for (const [localId, key] of text.matchAll(LOCAL_ID)) if (key !== entry.id) serverIds.set(localId, await resolveServerRef(store, key!));
  return JSON.parse(text.replace(LOCAL_ID, (localId) => serverIds.get(localId) ?? localId));
}

const LOCAL_ID = new RegExp(`${LOCAL_ID_PREFIX}([\\w-]+)`, "g");

/** What was accepted since the start. An item leaves the outbox then, as it does when it is discarded or goes with its copy. */
const sent = new Set<string>();
/** All tabs of a browser share one outbox, and any of them may send what was saved in another. */
const tellTabs = shareWithTabs("tovrek-gym has sent", (itemId: string) => void sent.add(itemId));

/** Never fails: what can't be read still counts as waiting. */
export async function readKeptState(scope: Scope, itemId: string): Promise<KeptState> {
  try {
    const row = await withOutbox(scope, (store) => store.queryFirst("SELECT state FROM outbox WHERE id = ?", [itemId]));
    if (!row) return sent.has(itemId) ? "sent" : "gone";
    if (row.state === "done") return "sent";
    return row.state === "needsAttention" ? "refused" : "waiting";
  } catch {
    return "waiting";
  }
}

/** The scope that a gym's screens may use while the server cannot be asked. */
export async function readScopeForBusiness(businessId: string): Promise<Scope | null> {
  const last = await readSessionBoundLastScope().catch(() => null);
  return last?.businessId === businessId ? last : null;
}

/** A long run is heard of while it goes on, but not for each of its saves: the pulls that follow would take longer than the run. */
const NEWS_PAUSE_MS = 1000;

const runs = new Map<string, Promise<ReplayResult>>();

/** Starts a replay, or gives the one in flight for this scope to every caller. */
export function triggerOutboxReplay(scope: Scope): Promise<ReplayResult> {
  const key = scopeKeyOf(scope);
  const running = runs.get(key);
  if (running) return running;
  const run = asOneSave((batch) => replayScope(scope, batch), new SaveBatch(false)).finally(() => {
    if (runs.get(key) === run) runs.delete(key);
    noteOutboxChange();
  });
  runs.set(key, run);
  return run;
}

async function replayScope(scope: Scope, batch: SaveBatch): Promise<ReplayResult> {
  if (!staffApi) return { status: "inactive", sent: 0, needsAttention: 0 };
  const client = staffApi.forBusiness(scope.businessId, batch);
  let toldAtMs = performance.now();
  const generation = currentWipeGeneration(scope);
  const keyHex = await readDbKeyHex(scope.accountId, scope.businessId).catch(() => null);
  if (!keyHex) return { status: "done", sent: 0, needsAttention: 0 };
  try {
    const seams = buildReplaySeams(scope, () => openWith(scope, keyHex), generation, client);
    const notifyPulled = (itemId: string) => {
      sent.add(itemId);
      tellTabs(itemId);
      if (performance.now() - toldAtMs < NEWS_PAUSE_MS) return;
      toldAtMs = performance.now();
      batch.tell();
    };
    const result = await replayOutbox({ ...seams, notifyPulled });
    // The pull meets the same ended session and tells the screens.
    if (result.status === "auth-expired") await pullNow(scope).catch(() => undefined);
    return result;
  } catch (error) {
    if (isScopeWipedError(error)) return { status: "inactive", sent: 0, needsAttention: 0 };
    throw error;
  }
}

function buildReplaySeams(scope: Scope, openDb: () => Promise<StaffDb>, generation: number, api: ApiClient): Omit<ReplaySeams, "notifyPulled"> {
  return {
    runInDb: (work) => withEngineDb(scope, openDb, (db) => work(asPullStore(db)), generation),
    api,
    isOnline: hasConnection,
    nowMs: () => Date.now(),
    sleep: (ms) => new Promise((resolve) => setTimeout(resolve, ms)),
    backoffAttempt: backoffDelayMs,
    async maySend() {
      const accountId = await readSessionAccount();
      // Last, without a wait before the answer: a sign-in may begin at any time.
      return accountId === scope.accountId && isScopeActive(scope) && currentWipeGeneration(scope) === generation && !isBindingUnconfirmed();
    },
  };
}

/** Gives null for a scope without a copy. */
function withOutbox<Result>(scope: Scope, work: (store: PullStore) => Promise<Result>): Promise<Result | null> {
  return withSavedDb(scope, (db) => work(asPullStore(db)));
}

function openWith({ accountId, businessId }: Scope, keyHex: string): Promise<StaffDb> {
  return openStaffDb(accountId, businessId, { keyHex });
}
