import { LossRecord } from "@/data/local/scopes/loss-record";
import { ioOrDefault, type ScopeIo } from "@/data/local/scopes/scope-io";
import { copyScope, isSameScope, type Scope, scopeKeyOf } from "@/data/local/scopes/scope-store";
import { SyncGate } from "./sync-gate";

/**
 * The sync engine's state, for the life of the process; this module alone changes it.
 * - Active scope: the one gym that may be pulled, queued and sent. None in memory means that any may be.
 * - Signed out: from a sign-out until a gym's screens say that somebody is signed in. Nothing starts meanwhile.
 */
let activeScope: Scope | null = null;
let signedOut = false;

export type SyncStatus = "syncing" | "up-to-date" | "offline" | "failed" | "session-expired" | "access-revoked" | "data-reset";

export type SyncStatusEvent = {
  scope: Scope;
  status: SyncStatus;
  lastSyncedAtMs: number | null;
  /** Only with "access-revoked": the unsent saves that went with the copy. */
  discardedUnsent?: number | "unknown";
  /** Only with "data-reset". */
  resetLoss?: "unknown";
};

type SyncListener = (event: SyncStatusEvent) => void;

/** Clears the mark of a sign-out. The scope is held in memory only; `setActiveScope` also stores it. */
export function markEngineSignedIn(scope?: Scope): void {
  signedOut = false;
  if (scope) activeScope = copyScope(scope);
}

export function markEngineSignedOut(): void {
  signedOut = true;
  activeScope = null;
}

export function isEngineSignedOut(): boolean {
  return signedOut;
}

/** Holds the scope at once and completes when it is stored; a failing storage is ignored. */
export async function setActiveScope(scope: Scope | null, io?: ScopeIo): Promise<void> {
  activeScope = scope && copyScope(scope);
  await (scope ? ioOrDefault(io).rememberActiveScope(scope) : ioOrDefault(io).forgetActiveScope()).catch(() => undefined);
}

/** What memory holds; after a restart only `readActiveScope` knows it. */
export function getActiveScope(): Scope | null {
  return activeScope && copyScope(activeScope);
}

export function isScopeActive(scope: Scope): boolean {
  return !activeScope || isSameScope(activeScope, scope);
}

export function readActiveScope(io?: ScopeIo): Promise<Scope | null> {
  return ioOrDefault(io)
    .readActiveScope()
    .catch(() => null);
}

export function readLastScope(io?: ScopeIo): Promise<Scope | null> {
  return ioOrDefault(io)
    .readLastScope()
    .catch(() => null);
}

/** After a restart, takes the active scope from storage, unless one was set, or somebody signed out, during the read. */
export async function hydrateActiveScope(io: ScopeIo): Promise<void> {
  if (activeScope) return;
  const stored = await readActiveScope(io);
  if (!signedOut) activeScope ??= stored;
}

let lastScopeWrites: Promise<void> = Promise.resolve();

/** The writes run in call order; one that starts after a sign-out writes nothing. */
export function rememberLastScope(scope: Scope, io: ScopeIo): Promise<void> {
  const write = lastScopeWrites.then(async () => {
    if (!signedOut) await io.rememberScope(scope);
  });
  lastScopeWrites = write.catch(() => undefined);
  return write;
}

export function whenLastScopeWritten(): Promise<void> {
  return lastScopeWrites;
}

const listeners = new Set<SyncListener>();

/** Gives the function that removes the listener. */
export function addSyncListener(listener: SyncListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function sendSyncStatus(event: SyncStatusEvent): void {
  for (const listener of [...listeners]) {
    try {
      listener({ ...event });
    } catch {
      // One listener's fault is not the others'.
    }
  }
}

const newsListeners = new Set<() => void>();

/** Hears of every pulled page that has brought something. Gives the function that removes the listener. */
export function addNewsListener(listener: () => void): () => void {
  newsListeners.add(listener);
  return () => void newsListeners.delete(listener);
}

export function tellNews(): void {
  for (const listener of [...newsListeners]) listener();
}

const gates = new Map<string, SyncGate>();
const failures = new Map<string, number>();
const wipedDuringRun = new Set<string>();

function gateOf(scope: Scope): SyncGate {
  const key = scopeKeyOf(scope);
  const gate = gates.get(key) ?? new SyncGate();
  gates.set(key, gate);
  return gate;
}

export function isSyncRunning(scope: Scope): boolean {
  return gateOf(scope).isRunning;
}

/** Completes once no pull of the scope is in flight; it never fails. */
export async function whenSyncEnded(scope: Scope): Promise<void> {
  const gate = gateOf(scope);
  while (gate.isRunning) await gate.run(async () => undefined).catch(() => undefined);
}

/**
 * Starts a run of the scope, or waits for the one in flight. Only when the scope was wiped under that one does the first
 * caller to wake start another.
 */
export async function admitRun(scope: Scope, run: () => Promise<void>): Promise<void> {
  const gate = gateOf(scope);
  const joins = gate.isRunning;
  await gate.run(run);
  if (joins && !signedOut && isScopeActive(scope) && wipedDuringRun.delete(scopeKeyOf(scope))) await gate.run(run);
}

export function markWipedDuringRun(scope: Scope): void {
  wipedDuringRun.add(scopeKeyOf(scope));
}

export function clearWipedDuringRun(scope: Scope): void {
  wipedDuringRun.delete(scopeKeyOf(scope));
}

/** Counts one more failed attempt in a row and gives their number; it outlives the run. */
export function countFailure(scope: Scope): number {
  const count = (failures.get(scopeKeyOf(scope)) ?? 0) + 1;
  failures.set(scopeKeyOf(scope), count);
  return count;
}

export function clearFailures(scope: Scope): void {
  failures.delete(scopeKeyOf(scope));
}

/** Unsent saves that were lost with a gym's copy, until a screen has shown them. */
export const accessRevokedLosses = new LossRecord("tovrek-staff-access-revoked-loss-v1");
export const dataResetLosses = new LossRecord("tovrek-staff-data-reset-loss-v1");
