import { randomBytes } from "@/platform/device/random";
import { withDeviceLock } from "@/platform/storage/device-lock";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";

/** One staff account in one gym: what a saved copy belongs to. */
export type Scope = { accountId: string; businessId: string };

export const DB_FILE_PREFIX = "tovrek-staff-";
export const DB_KEY_PREFIX = "tovrek-staff-db-key-";
export const KNOWN_SCOPES_KEY = "tovrek-staff-known-scopes";

const DB_FILE_SUFFIX = ".db";

export function scopeKeyOf(scope: Scope): string {
  return `${scope.accountId}\n${scope.businessId}`;
}

export function isSameScope(one: Scope, other: Scope): boolean {
  return one.accountId === other.accountId && one.businessId === other.businessId;
}

export function includesScope(scopes: readonly Scope[], scope: Scope): boolean {
  return scopes.some((listed) => isSameScope(listed, scope));
}

/** A new record of the two ids alone, so that a caller's own record stays the caller's. */
export function copyScope({ accountId, businessId }: Scope): Scope {
  return { accountId, businessId };
}

/** 32-bit FNV-1a over whole 16-bit code units; the names of existing files depend on it. */
export function fnv1aHex(text: string): string {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index += 1) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  return (hash >>> 0).toString(16).padStart(8, "0");
}

export function scopeTag(accountId: string, businessId: string): string {
  return fnv1aHex(`${accountId}\n${businessId}`) + fnv1aHex(`${businessId}\n${accountId}`);
}

export function dbFileName(accountId: string, businessId: string): string {
  return DB_FILE_PREFIX + scopeTag(accountId, businessId) + DB_FILE_SUFFIX;
}

export function isScopeFileName(fileName: string): boolean {
  return fileName.startsWith(DB_FILE_PREFIX) && fileName.endsWith(DB_FILE_SUFFIX);
}

export function dbKeyStoreKey(accountId: string, businessId: string): string {
  return DB_KEY_PREFIX + scopeTag(accountId, businessId);
}

export function dbKeyStoreKeyForDbFile(fileName: string): string | null {
  if (!isScopeFileName(fileName)) return null;
  const tag = fileName.slice(DB_FILE_PREFIX.length, -DB_FILE_SUFFIX.length);
  return /^[0-9a-f]{16}$/.test(tag) ? DB_KEY_PREFIX + tag : null;
}

export function isKeyHexShape(value: unknown): value is string {
  return typeof value === "string" && value.length === 64 && /^[0-9a-f]+$/.test(value);
}

export async function readDbKeyHex(accountId: string, businessId: string): Promise<string | null> {
  const stored = await secureStorage.getItem(dbKeyStoreKey(accountId, businessId));
  return isKeyHexShape(stored) ? stored : null;
}

/** Only for callers that hold the scope's database turn: two makings of one key must not overlap. */
export async function getOrCreateDbKeyHex(accountId: string, businessId: string): Promise<string> {
  const stored = await readDbKeyHex(accountId, businessId);
  return stored ?? withDeviceLock(dbKeyStoreKey(accountId, businessId), () => createDbKeyHex(accountId, businessId));
}

async function createDbKeyHex(accountId: string, businessId: string): Promise<string> {
  // Another tab that opens the gym at the same moment may have made it: a second key would lock its database.
  const stored = await readDbKeyHex(accountId, businessId);
  if (stored) return stored;
  const created = Array.from(randomBytes(32), (byte) => byte.toString(16).padStart(2, "0")).join("");
  await secureStorage.setItem(dbKeyStoreKey(accountId, businessId), created);
  return created;
}

export function deleteDbKey(accountId: string, businessId: string): Promise<void> {
  return secureStorage.deleteItem(dbKeyStoreKey(accountId, businessId));
}

/** Fails when the storage does; malformed content reads as an empty list. */
export async function readKnownScopesStrict(backend: KeyValueBackend = secureStorage): Promise<Scope[]> {
  return parseScopes(await backend.getItem(KNOWN_SCOPES_KEY));
}

export function readKnownScopes(backend?: KeyValueBackend): Promise<Scope[]> {
  return readKnownScopesStrict(backend).catch(() => []);
}

/** Adds the scope unless it is listed; `previous` is the list as it was. */
export function registerKnownScope(scope: Scope, backend: KeyValueBackend = secureStorage): Promise<{ previous: Scope[]; isNew: boolean }> {
  return afterEarlierListWrites(async () => {
    const previous = await readKnownScopesStrict(backend);
    if (includesScope(previous, scope)) return { previous, isNew: false };
    await backend.setItem(KNOWN_SCOPES_KEY, JSON.stringify([...previous, copyScope(scope)]));
    return { previous, isNew: true };
  });
}

export function updateKnownScopes(backend: KeyValueBackend = secureStorage, update: (current: Scope[]) => Scope[]): Promise<Scope[]> {
  return afterEarlierListWrites(async () => {
    const written = update(await readKnownScopesStrict(backend)).map(copyScope);
    await backend.setItem(KNOWN_SCOPES_KEY, JSON.stringify(written));
    return written;
  });
}

/** The database files that belong to none of the scopes. */
export function orphanScopeFileNames(fileNames: readonly string[], scopes: readonly Scope[], fileNameOf: (scope: Scope) => string): string[] {
  const owned = new Set(scopes.map(fileNameOf));
  return fileNames.filter((name) => isScopeFileName(name) && !owned.has(name));
}

export function parseScope(value: unknown): Scope | null {
  const { accountId, businessId } = (value ?? {}) as Partial<Record<keyof Scope, unknown>>;
  return typeof accountId === "string" && typeof businessId === "string" ? { accountId, businessId } : null;
}

function parseScopes(text: string | null): Scope[] {
  if (!text) return [];
  try {
    const value: unknown = JSON.parse(text);
    return Array.isArray(value) ? value.map(parseScope).filter((scope) => scope !== null) : [];
  } catch {
    return [];
  }
}

let lastListWrite: Promise<unknown> = Promise.resolve();

/** One queue for the whole application: a read and its write never interleave with another's. A failure reaches only its own caller. */
function afterEarlierListWrites<Result>(write: () => Promise<Result>): Promise<Result> {
  const writeAlone = () => withDeviceLock(KNOWN_SCOPES_KEY, write);
  const result = lastListWrite.then(writeAlone, writeAlone);
  lastListWrite = result.catch(() => undefined);
  return result;
}
