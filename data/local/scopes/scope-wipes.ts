import { WipeRefusedError, wipeEngineDb } from "@/data/local/engine-db";
import { asPullStore, openStaffDb } from "@/data/local/staff-db";
import {
  accessRevokedLosses,
  clearFailures,
  dataResetLosses,
  getActiveScope,
  markEngineSignedOut,
  readActiveScope,
  readLastScope,
  setActiveScope,
  whenLastScopeWritten,
} from "@/data/local/sync/sync-state";
import { readOutboxCounts, unsentCount } from "@/data/local/unsent-saves";
import { isOpenElsewhere } from "@/platform/database/database";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { countHeldPayment, heldPaymentEntry } from "./held-payments";
import type { Loss } from "./loss-record";
import { clearMemberPhotoCache } from "./photo-cache";
import { readSavesLeft, type SavesLeft, writeSavesLeft } from "./saves-left";
import { ioOrDefault, type ScopeIo } from "./scope-io";
import {
  dbFileName,
  includesScope,
  isSameScope,
  orphanScopeFileNames,
  readKnownScopes,
  readKnownScopesStrict,
  type Scope,
  updateKnownScopes,
} from "./scope-store";
import {
  clearBindingUnconfirmed,
  clearOnlineValidation,
  forgetSessionAccount,
  markBindingUnconfirmed,
  readSessionAccount,
  recordOnlineValidation,
  rememberSessionAccount,
} from "./session-account";

export type AccessRevokedLoss = Loss;
export type DataResetLoss = Loss;

type WipeGuards = {
  refuseIfActive?: boolean;
  /** Counts the scope's unsent saves just before the wipe, which goes on only at exactly 0; null is "unknown". */
  recheckUnsent?: (scope: Scope) => Promise<number | null>;
};

/** Deletes a scope's key and database file. Any guard also protects the active scope. */
export async function wipeScope(scope: Scope, io?: ScopeIo, guards: WipeGuards = {}): Promise<void> {
  const storage = ioOrDefault(io);
  const isGuarded = guards.refuseIfActive || guards.recheckUnsent;
  await wipeEngineDb(
    scope,
    () => deleteStoredScope(scope, storage, [heldPaymentEntry(scope)]),
    isGuarded ? { precheck: () => refuseIfNeeded(scope, guards) } : {},
  );
  forgetTraces(scope);
}

/**
 * For a gym whose access has ended. What goes with the copy stands on record before anything is deleted: no save is lost in silence,
 * whenever the application ends. A copy that stays keeps its saves, and the failure comes with their number.
 */
export async function wipeRevokedScope(scope: Scope, io?: ScopeIo): Promise<{ loss: AccessRevokedLoss; failure?: unknown }> {
  const storage = ioOrDefault(io);
  let loss: AccessRevokedLoss = "unknown";
  let takeBack: (() => Promise<void>) | undefined;
  const noteLoss = async () => {
    loss = (await readUnsentForUnconfirmedWipe(scope, storage)) ?? "unknown";
    takeBack = await accessRevokedLosses.add(scope, loss, storage.knownScopes);
  };
  try {
    await wipeEngineDb(scope, () => deleteStoredScope(scope, storage, [heldPaymentEntry(scope)]), { precheck: noteLoss });
  } catch (failure) {
    await takeBack?.();
    return { loss, failure };
  }
  forgetTraces(scope);
  return { loss };
}

/**
 * For a damaged copy that is filled anew: the gym stays, and with it a payment whose outcome is unknown and the unsent saves that can
 * still be read. Gives whether others may be lost, which is on record before anything is deleted, too.
 */
export async function resetCopy(scope: Scope, io?: ScopeIo): Promise<boolean> {
  const storage = ioOrDefault(io);
  const openWith = (keyHex: string | null) => openStaffDb(scope.accountId, scope.businessId, { keyHex: keyHex ?? "" });
  let left: SavesLeft = { rows: [], isWhole: false };
  let takeBack: (() => Promise<void>) | undefined;
  const takeStock = async () => {
    left = await readSavesLeft(async () => openWith(await storage.readKey(scope)));
    takeBack = await dataResetLosses.add(scope, "unknown", storage.knownScopes);
  };
  const carryOver = async () => {
    if (left.rows.length === 0) return;
    const db = await openWith((await storage.getOrCreateKey(scope)).key);
    await writeSavesLeft(db, left).finally(() => db.close());
  };
  let isCarriedOver = false;
  const replace = async () => {
    await deleteStoredScope(scope, storage, []);
    isCarriedOver = await carryOver().then(
      () => true,
      () => false,
    );
  };
  await wipeEngineDb(scope, replace, { precheck: takeStock });
  forgetTraces(scope);
  const isLoss = !left.isWhole || !isCarriedOver;
  if (!isLoss) await takeBack?.();
  return isLoss;
}

function forgetTraces(scope: Scope): void {
  clearFailures(scope);
  void clearMemberPhotoCache();
}

async function refuseIfNeeded(scope: Scope, { recheckUnsent }: WipeGuards): Promise<void> {
  const active = getActiveScope();
  if (active && isSameScope(active, scope)) throw new WipeRefusedError("Offline scope is the selected gym; refusing to wipe it without confirmation.");
  if (recheckUnsent && (await recheckUnsent(scope).catch(() => null)) !== 0) {
    throw new WipeRefusedError("Offline scope still holds unsent saves; refusing to wipe it without confirmation.");
  }
  if (await isOpenElsewhere(dbFileName(scope.accountId, scope.businessId))) {
    throw new WipeRefusedError("Offline scope is open in another tab; refusing to wipe it without confirmation.");
  }
}

/** The key goes first: without it, a file that stays behind cannot be read. */
async function deleteStoredScope(scope: Scope, io: ScopeIo, entries: readonly string[]): Promise<void> {
  await io.deleteKey(scope);
  for (const entry of entries) await io.knownScopes.deleteItem(entry);
  await io.deleteFile(scope).catch(unlessMissing);
}

function unlessMissing(error: unknown): void {
  if (!isMissingFileErrorMessage(error)) throw error;
}

/** Knows more forms than the database registry does, such as the unquoted name that iOS gives. */
export function isMissingFileErrorMessage(error: unknown): boolean {
  const message = String((error as { message?: unknown } | null | undefined)?.message ?? "");
  return /DatabaseNotFound|does not exist|ENOENT/.test(message) || /not[- ]?found|missing|no such file/i.test(message);
}

/** Null when it cannot be told. For use inside a wipe, which holds the scope's turn: it opens the file by itself. */
export async function readUnsentForUnconfirmedWipe(scope: Scope, io: ScopeIo): Promise<number | null> {
  try {
    const held = await countHeldPayment(scope, io.knownScopes);
    const key = await io.readKey(scope);
    if (!key) {
      const files = await io.listDbFiles();
      return files && !files.includes(dbFileName(scope.accountId, scope.businessId)) ? held : null;
    }
    const db = await openStaffDb(scope.accountId, scope.businessId, { keyHex: key });
    try {
      return held + unsentCount(await readOutboxCounts(asPullStore(db)));
    } finally {
      await db.close().catch(() => undefined);
    }
  } catch {
    return null;
  }
}

/** Deletes the database files that belong to no known scope and have no key; gives their names. */
export async function cleanupOrphanScopeFiles(io?: ScopeIo): Promise<string[]> {
  const storage = ioOrDefault(io);
  const known = await readKnownScopesStrict(storage.knownScopes).catch(() => null);
  const files = known && (await storage.listDbFiles().catch(() => null));
  if (!files) return [];
  const deleted: string[] = [];
  for (const name of orphanScopeFileNames(files, known, (scope) => dbFileName(scope.accountId, scope.businessId))) {
    if (await storage.hasKeyForDbFile(name).catch(() => true)) continue;
    const isGone = await storage.deleteDbFileByName(name).then(() => true, isMissingFileErrorMessage);
    if (isGone) deleted.push(name);
  }
  return deleted;
}

/** A count of 0 removes an earlier loss. The operations on losses never fail. */
export function recordAccessRevokedLoss(scope: Scope, loss: AccessRevokedLoss, io?: ScopeIo): Promise<void> {
  return accessRevokedLosses.record(scope, loss, ioOrDefault(io).knownScopes);
}

export function recordDataResetLoss(scope: Scope, loss: DataResetLoss, io?: ScopeIo): Promise<void> {
  return dataResetLosses.record(scope, loss, ioOrDefault(io).knownScopes);
}

export function persistAccessRevokedLosses(io?: ScopeIo): Promise<void> {
  return accessRevokedLosses.persist(ioOrDefault(io).knownScopes);
}

export function persistDataResetLosses(io?: ScopeIo): Promise<void> {
  return dataResetLosses.persist(ioOrDefault(io).knownScopes);
}

export function restoreAccessRevokedLosses(io?: ScopeIo): Promise<void> {
  return accessRevokedLosses.restore(ioOrDefault(io).knownScopes);
}

export function restoreDataResetLosses(io?: ScopeIo): Promise<void> {
  return dataResetLosses.restore(ioOrDefault(io).knownScopes);
}

/** Gives a loss once, to its own account alone. */
export function consumeAccessRevokedLoss(scope: Scope, accountId: string | null | undefined, io?: ScopeIo): AccessRevokedLoss | null {
  return accessRevokedLosses.consume(scope, accountId, ioOrDefault(io).knownScopes);
}

export function consumeDataResetLoss(scope: Scope, accountId: string | null | undefined, io?: ScopeIo): DataResetLoss | null {
  return dataResetLosses.consume(scope, accountId, ioOrDefault(io).knownScopes);
}

/** The confirmed discard of what an earlier sign-in left on the phone, unsent saves included. Never fails. */
export async function confirmWipeOtherScopes(io?: ScopeIo): Promise<void> {
  const storage = ioOrDefault(io);
  await setActiveScope(null, storage);
  await storage.forgetLastScope().catch(() => undefined);
  await wipeAndUnlist(await readKnownScopes(storage.knownScopes), storage);
}

/** Ends the engine's work for whoever was signed in. Every step runs; only then does the first failed wipe fail it. */
export async function wipeScopesOnSignOut(io?: ScopeIo): Promise<void> {
  // Before the first wait, so that no run, ready step or last-scope write begins any more.
  markEngineSignedOut();
  const storage = ioOrDefault(io);
  await whenLastScopeWritten();
  const known = await readKnownScopes(storage.knownScopes);
  const last = await readLastScope(storage);
  await accessRevokedLosses.keepOnly(last?.accountId ?? null, storage.knownScopes);
  await dataResetLosses.keepOnly(last?.accountId ?? null, storage.knownScopes);

  const scopes = last && !includesScope(known, last) ? [...known, last] : known;
  const firstFailure = await wipeAndUnlist(scopes, storage, async () => {
    await storage.forgetLastScope().catch(() => undefined);
    await storage.forgetActiveScope().catch(() => undefined);
    clearBindingUnconfirmed();
    await forgetSessionAccount(storage.knownScopes);
    await clearOnlineValidation(storage.knownScopes);
  });
  if (firstFailure) throw firstFailure.error;
}

/** Wipes the scopes one after the other and takes them off the list; those that failed stay on it, first, for a later try. */
async function wipeAndUnlist(scopes: Scope[], io: ScopeIo, beforeUnlisting?: () => Promise<void>): Promise<{ error: unknown } | undefined> {
  const failed: { scope: Scope; error: unknown }[] = [];
  for (const scope of scopes) await wipeScope(scope, io).catch((error: unknown) => failed.push({ scope, error }));
  await beforeUnlisting?.();
  const kept = failed.map(({ scope }) => scope);
  await updateKnownScopes(io.knownScopes, (current) => [...kept, ...current.filter((scope) => !includesScope(scopes, scope))]).catch(() => undefined);
  return failed[0];
}

/** Forgets the active and the last scope when either belongs to another account. Never fails; no database is touched. */
export async function reconcileSessionAccount(accountId: string, io?: ScopeIo): Promise<void> {
  if (!accountId) return;
  const storage = ioOrDefault(io);
  const stored = [await readLastScope(storage), await readActiveScope(storage)];
  if (stored.every((scope) => !scope || scope.accountId === accountId)) return;
  await setActiveScope(null, storage);
  await storage.forgetLastScope().catch(() => undefined);
}

type OnlineSessionOptions = { io?: ScopeIo; sessionBackend?: KeyValueBackend; nowMs?: number };

/**
 * Binds the phone's copies to the account that the server has just named. Never fails.
 * Drop the server's answer when the session epoch moved while waiting for it: it may name the person before.
 */
export async function confirmOnlineSessionAccount(accountId: string, options: OnlineSessionOptions = {}): Promise<void> {
  if (!accountId) return;
  const io = ioOrDefault(options.io);
  const backend = options.sessionBackend ?? io.knownScopes;
  if ((await readSessionAccount(backend)) !== accountId) {
    await reconcileSessionAccount(accountId, io);
    await rememberSessionAccount(accountId, backend);
  }
  if ((await readSessionAccount(backend)) === accountId) clearBindingUnconfirmed();
  else markBindingUnconfirmed();
  await recordOnlineValidation(accountId, options.nowMs, backend);
}
