import { type Scope, scopeKeyOf } from "@/data/local/scopes/scope-store";
import { isNotADatabaseError, type StaffDb } from "./staff-db";

/**
 * One queue for each scope's database: uses and wipes run one at a time in call order, and the database stays open between
 * them. A wipe raises the scope's generation, and work that began under an older one is refused.
 * Never use a scope's database inside its own work: it would wait for itself.
 */
type Entry = { db: StaffDb | null; generation: number; lastTurn: Promise<unknown>; damage: unknown };

const entries = new Map<string, Entry>();

/** Work that began before its scope was wiped. */
export class ScopeWipedError extends Error {
  readonly scopeWiped = true;

  constructor(scope: Scope) {
    super(`Offline scope was wiped during the operation (${scope.accountId}).`);
  }
}

export function isScopeWipedError(error: unknown): boolean {
  return (error as { scopeWiped?: unknown } | null | undefined)?.scopeWiped === true;
}

/** A guard's no to a wipe; nothing was removed. */
export class WipeRefusedError extends Error {
  readonly wipeRefused = true;
}

export function isWipeRefusedError(error: unknown): boolean {
  return (error as { wipeRefused?: unknown } | null | undefined)?.wipeRefused === true;
}

/** Read it before the scope's key: whoever waits behind a wipe must not open the new database with the old key. */
export function currentWipeGeneration(scope: Scope): number {
  return entryOf(scope).generation;
}

export function withEngineDb<Result>(
  scope: Scope,
  open: () => Promise<StaffDb>,
  work: (db: StaffDb) => Promise<Result>,
  expectedGeneration?: number,
): Promise<Result> {
  const entry = entryOf(scope);
  return inTurn(entry, async () => {
    if (expectedGeneration !== undefined && expectedGeneration !== entry.generation) throw new ScopeWipedError(scope);
    try {
      if (entry.db?.isLost?.()) await close(entry);
      entry.db ??= await open();
      return await work(entry.db);
    } catch (error) {
      if (isNotADatabaseError(error)) await noteDamage(entry, error);
      throw error;
    }
  });
}

/** On a phone, a connection that has met a damaged page reads nothing more: the next use opens the file anew. */
async function noteDamage(entry: Entry, error: unknown): Promise<void> {
  entry.damage = error;
  await close(entry);
}

async function close(entry: Entry): Promise<void> {
  const open = entry.db;
  entry.db = null;
  await open?.close().catch(() => undefined);
}

/** The failure by which any use has found the file damaged since the last call or wipe; undefined for none. */
export function takeDamage(scope: Scope): unknown {
  const entry = entryOf(scope);
  const { damage } = entry;
  entry.damage = undefined;
  return damage;
}

/** `remove` deletes the scope's stored data; a `precheck` that fails leaves everything as it was. */
export function wipeEngineDb(scope: Scope, remove: () => Promise<void>, { precheck }: { precheck?: () => Promise<void> } = {}): Promise<void> {
  const entry = entryOf(scope);
  return inTurn(entry, async () => {
    await close(entry);
    await precheck?.();
    entry.generation += 1;
    entry.damage = undefined;
    await removeUntilClosed(remove);
  });
}

const REMOVE_TRIES = 3;

async function removeUntilClosed(remove: () => Promise<void>): Promise<void> {
  for (let failures = 1; ; failures += 1) {
    try {
      return await remove();
    } catch (error) {
      if (isWipeRefusedError(error)) throw error;
      const message = messageOf(error);
      if (saysMissing(message)) return;
      if (!saysStillOpen(message) || failures >= REMOVE_TRIES) throw error;
    }
  }
}

function saysMissing(message: string): boolean {
  return /DatabaseNotFound|does not exist|ENOENT|[Mm]issing file/.test(message) || /database '[^']+' not found|no such file/i.test(message);
}

function saysStillOpen(message: string): boolean {
  return /currently open|Unable to delete database|DeleteDatabase|is open|SQLITE_BUSY/.test(message);
}

function messageOf(error: unknown): string {
  if (typeof error === "object" && error !== null) return String((error as { message?: unknown }).message ?? "");
  return String(error ?? "");
}

function entryOf(scope: Scope): Entry {
  const key = scopeKeyOf(scope);
  let entry = entries.get(key);
  if (!entry) {
    entry = { db: null, generation: 0, lastTurn: Promise.resolve(), damage: undefined };
    entries.set(key, entry);
  }
  return entry;
}

function inTurn<Result>(entry: Entry, turn: () => Promise<Result>): Promise<Result> {
  const result = entry.lastTurn.then(turn);
  entry.lastTurn = result.catch(() => undefined);
  return result;
}
