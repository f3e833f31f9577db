import { readFailure } from "@/api/read-failure";
import { staffApi } from "@/api/staff-api";
import { currentWipeGeneration, isScopeWipedError, ScopeWipedError, takeDamage, withEngineDb } from "@/data/local/engine-db";
import { SYNC_STATE_KEYS } from "@/data/local/schema";
import { ensureScopeReady } from "@/data/local/scopes/scope-decisions";
import { ioOrDefault, type ScopeIo } from "@/data/local/scopes/scope-io";
import { type Scope, scopeKeyOf } from "@/data/local/scopes/scope-store";
import { resetCopy, wipeRevokedScope } from "@/data/local/scopes/scope-wipes";
import { isBindingUnconfirmed, readSessionAccount } from "@/data/local/scopes/session-account";
import { asPullStore, checkDatabase, isNonRetryableError, isNotADatabaseError, openStaffDb, type PullStore, type StaffDb } from "@/data/local/staff-db";
import { withDeviceLock } from "@/platform/storage/device-lock";
import { applyPullPage, readSyncState } from "./pull-apply";
import { toPullPage } from "./pull-page";
import { askForPull, noteWait, onPullAsked, pauseRun } from "./retry-pause";
import {
  admitRun,
  clearFailures,
  clearWipedDuringRun,
  countFailure,
  hydrateActiveScope,
  isEngineSignedOut,
  isScopeActive,
  markWipedDuringRun,
  type SyncStatusEvent,
  sendSyncStatus,
  tellNews,
} from "./sync-state";
import { backoffDelayMs, MAX_PAGES_PER_SYNC, shouldFullRefill } from "./sync-timing";

/**
 * A pull run fills one gym's copy; a scope has at most one at a time. Its states, in order:
 *   checked    somebody is signed in, the scope is the active one and belongs to the remembered account; else it ends in silence
 *   readied    the other gyms' copies are settled; a failure here ends it "offline"
 *   pulling    "syncing" once, then "up-to-date" after each applied page, until none follows or 50 were applied
 *   waiting    after a failed attempt, longer each time, or until somebody asks for a pull; then pulling again. The third
 *              failure ends it "offline"
 *   resetting  once a run: a damaged copy is replaced by an empty one with the unsent saves that can still be read, "data-reset"
 *              if others may be lost, then pulling from the beginning
 *   ended      also by "session-expired", "access-revoked" (the copy is wiped), "failed", or in silence: by a sign-out, a wipe from
 *              elsewhere, or another account
 * No status closes a run: screens ask `isSyncRunning`. Only a wipe that fails makes a run fail.
 */
type Run = {
  scope: Scope;
  io: ScopeIo;
  source: PullSource;
  attemptsLeft: number;
  generation: number;
  /** Made when the database is first opened. */
  key: string | null;
  wasProbed: boolean;
  /** Somebody asked for a pull during this attempt, and may know more of the network than it does. */
  wasAsked: boolean;
};

/** Gives the server's answer as it came. */
export type PullSource = { pull: (input: { cursor?: string; limit: number }) => Promise<unknown> };

export type PullOptions = { io?: ScopeIo; api?: PullSource; singleAttempt?: boolean };

const PAGE_SIZE = 500;
const ATTEMPTS = 3;

/** Starts a run or joins the one in flight, which then does not wait long. What came of it reaches the listeners. */
export async function pullNow(scope: Scope, options: PullOptions = {}): Promise<void> {
  if (!options.api && !staffApi) return;
  askForPull(scope);
  await admitRun(scope, () => runPull(scope, options));
}

/** For the time that the system grants in the background: the first failure ends it. */
export function pullNowBackground(scope: Scope, io?: ScopeIo, api?: PullSource): Promise<void> {
  return pullNow(scope, { io, api, singleAttempt: true });
}

/**
 * For a gym that the account no longer names, whichever gym is open: the server's refusal takes its copy, as in an open gym.
 * Any other answer, or none, leaves it.
 */
export function leaveIfRefused(scope: Scope, { io, api }: PullOptions = {}): Promise<void> {
  return admitRun(scope, async () => {
    const storage = ioOrDefault(io);
    const source = api ?? serverSource(scope);
    if (!source || isEngineSignedOut() || !(await isBoundToSession(scope, storage))) return;
    const refusal = await source.pull({ limit: 1 }).then(
      () => null,
      (error: unknown) => readFailure(error).kind,
    );
    if (refusal === "forbidden") await removeAccess(scope, storage);
  });
}

type ScopeSyncMeta = { cursor: string | null; lastSyncedAtMs: number | null };

/** How far a scope's copy is; both null without a key or on any failure. */
export async function readScopeSyncMeta(scope: Scope, io?: ScopeIo): Promise<ScopeSyncMeta> {
  try {
    const generation = currentWipeGeneration(scope);
    const keyHex = await ioOrDefault(io).readKey(scope);
    if (!keyHex) return NEVER_SYNCED;
    const open = () => openStaffDb(scope.accountId, scope.businessId, { keyHex });
    return await withEngineDb(scope, open, (db) => readSyncMeta(asPullStore(db)), generation);
  } catch {
    return NEVER_SYNCED;
  }
}

const NEVER_SYNCED: ScopeSyncMeta = { cursor: null, lastSyncedAtMs: null };

async function readSyncMeta(store: PullStore): Promise<ScopeSyncMeta> {
  const [cursor, lastSyncedAt] = await Promise.all([readSyncState(store, SYNC_STATE_KEYS.cursor), readSyncState(store, SYNC_STATE_KEYS.lastSyncedAt)]);
  const lastSyncedAtMs = lastSyncedAt ? Number(lastSyncedAt) : Number.NaN;
  return { cursor, lastSyncedAtMs: Number.isNaN(lastSyncedAtMs) ? null : lastSyncedAtMs };
}

async function runPull(scope: Scope, options: PullOptions): Promise<void> {
  clearWipedDuringRun(scope);
  if (isEngineSignedOut()) return;
  const io = ioOrDefault(options.io);
  await hydrateActiveScope(io);
  if (!(await mayPull(scope, io))) return;
  try {
    await ensureScopeReady(scope, io);
  } catch {
    return sendSyncStatus({ scope, status: "offline", lastSyncedAtMs: null });
  }
  sendSyncStatus({ scope, status: "syncing", lastSyncedAtMs: null });
  if (!(await mayPull(scope, io))) return;
  const source = options.api ?? serverSource(scope);
  if (!source) return;

  const attemptsLeft = options.singleAttempt ? 1 : ATTEMPTS;
  const run: Run = { scope, io, source, attemptsLeft, generation: currentWipeGeneration(scope), key: null, wasProbed: false, wasAsked: false };
  while ((await attempt(run)) === "again");
}

function attempt(run: Run): Promise<"again" | "end"> {
  run.wasAsked = false;
  // Two tabs that fill one copy together could leave it with a gap.
  const endWait = noteWait(run.scope);
  const pull = () => {
    endWait();
    return pullPages(run);
  };
  return withDeviceLock(`pulls ${scopeKeyOf(run.scope)}`, pull).then(
    () => "end",
    (error: unknown) => settleFailure(run, error),
  );
}

function serverSource(scope: Scope): PullSource | null {
  const client = staffApi?.forBusiness(scope.businessId);
  return client ? { pull: (input) => client.staffSync.pull(input) } : null;
}

async function mayPull(scope: Scope, io: ScopeIo): Promise<boolean> {
  const isBound = await isBoundToSession(scope, io);
  return isBound && !isEngineSignedOut() && isScopeActive(scope);
}

/** On a phone that remembers no account yet, any scope may be pulled. */
async function isBoundToSession(scope: Scope, io: ScopeIo): Promise<boolean> {
  const accountId = await readSessionAccount(io.knownScopes);
  return !isBindingUnconfirmed() && (accountId === null || accountId === scope.accountId);
}

async function pullPages(run: Run): Promise<void> {
  const { scope, io, source } = run;
  const meta = await inRunDb(run, (db) => readSyncMeta(asPullStore(db)));
  let cursor = shouldFullRefill(meta.lastSyncedAtMs, Date.now()) ? null : meta.cursor;
  for (let pages = 0; pages < MAX_PAGES_PER_SYNC; pages += 1) {
    // Another account may have signed in during a wait: its cookie must not ask for this scope, nor its refusal wipe it.
    if (!(await isBoundToSession(scope, io))) return;
    if (isWiped(run)) throw new ScopeWipedError(scope);
    const page = toPullPage(await answerFor(run, source.pull({ ...(cursor !== null && { cursor }), limit: PAGE_SIZE })));
    // Only now that the server answers: what can still be read of a damaged copy has served until here.
    const damage = takeDamage(scope);
    if (damage) throw damage;
    const applied = await inRunDb(run, async (db) => {
      const store = asPullStore(db);
      await applyPullPage(store, page);
      return readSyncMeta(store);
    });
    clearFailures(scope);
    if (page.cursor !== cursor) tellNews();
    sendSyncStatus({ scope, status: "up-to-date", lastSyncedAtMs: applied.lastSyncedAtMs ?? Date.now() });
    if (!page.hasMore) return;
    cursor = page.cursor;
  }
}

function isWiped({ scope, generation }: Run): boolean {
  return currentWipeGeneration(scope) !== generation;
}

/** Over a dead connection it may take minutes; whoever opens the gym again after a sign-out does not wait for that. */
function answerFor(run: Run, request: Promise<unknown>): Promise<unknown> {
  return new Promise((resolve, reject) => {
    onPullAsked(run.scope, () => {
      run.wasAsked = true;
      if (isWiped(run)) reject(new ScopeWipedError(run.scope));
    });
    request.then(resolve, reject);
  });
}

function inRunDb<Result>(run: Run, work: (db: StaffDb) => Promise<Result>): Promise<Result> {
  return withEngineDb(run.scope, () => openRunDb(run), work, run.generation);
}

/** The key store did not give a key; the copy itself may be sound. */
class KeyUnavailableError extends Error {}

async function openRunDb(run: Run) {
  const { scope, io } = run;
  if (isEngineSignedOut() || !isScopeActive(scope)) throw new ScopeWipedError(scope);
  run.key ??= await io.getOrCreateKey(scope).then(
    ({ key }) => key,
    (cause: unknown) => {
      throw new KeyUnavailableError("The key store gave no database key.", { cause });
    },
  );
  return openStaffDb(scope.accountId, scope.businessId, { keyHex: run.key });
}

/** Decides what a failed attempt means; the first case that fits holds. */
async function settleFailure(run: Run, error: unknown): Promise<"again" | "end"> {
  const { scope, io } = run;
  const endWith = async (status: SyncStatusEvent["status"]) => {
    sendSyncStatus({ scope, status, lastSyncedAtMs: (await readScopeSyncMeta(scope, io)).lastSyncedAtMs });
    return "end" as const;
  };

  if (error instanceof KeyUnavailableError) return endWith("offline");
  if (isScopeWipedError(error)) {
    markWipedDuringRun(scope);
    return "end";
  }
  const { kind } = readFailure(error);
  if (kind === "unauthorized") return endWith("session-expired");
  if (kind === "forbidden") return removeAccess(scope, io);
  if (isEngineSignedOut()) return "end";
  if (!run.wasProbed && isUnreadableDatabase(error)) return resetUnreadable(run, () => endWith("failed"));
  if (isNonRetryableError(error)) {
    sendSyncStatus({ scope, status: "failed", lastSyncedAtMs: null });
    return "end";
  }
  const failures = countFailure(scope);
  run.attemptsLeft -= 1;
  if (run.attemptsLeft === 0) return endWith("offline");
  // A server that asked for patience gets it whole.
  const isPatient = kind === "too-many";
  await pauseRun(scope, backoffDelayMs(run.wasAsked && !isPatient ? 1 : failures), () => !isPatient || isWiped(run));
  return "again";
}

function isUnreadableDatabase(error: unknown): boolean {
  return isNotADatabaseError(error) || (isNonRetryableError(error) && String((error as Error).message).includes("unexpected shape"));
}

/** The right to see the gym is gone, and its copy with it. */
async function removeAccess(scope: Scope, io: ScopeIo): Promise<"end"> {
  const { loss, failure } = await wipeRevokedScope(scope, io);
  sendSyncStatus({ scope, status: "access-revoked", lastSyncedAtMs: null, discardedUnsent: loss });
  if (failure) throw failure;
  return "end";
}

/** Replaces a copy that is really damaged, and only that; the run then fills the new one under a new key. */
async function resetUnreadable(run: Run, endAsFailed: () => Promise<"end">): Promise<"again" | "end"> {
  const { scope, io } = run;
  run.wasProbed = true;
  const probe = await inRunDb(run, checkDatabase).then(
    () => null,
    (error: unknown) => ({ error }),
  );
  if (!probe) {
    takeDamage(scope);
    return endAsFailed();
  }
  if (isScopeWipedError(probe.error)) return "end";
  if (!isUnreadableDatabase(probe.error) || isEngineSignedOut() || !isScopeActive(scope)) return endAsFailed();
  if (isWiped(run)) return "end";

  const isLoss = await resetCopy(scope, io);
  if (isLoss) sendSyncStatus({ scope, status: "data-reset", lastSyncedAtMs: null, resetLoss: "unknown" });
  run.key = null;
  run.generation = currentWipeGeneration(scope);
  return isEngineSignedOut() || !isScopeActive(scope) ? "end" : "again";
}
