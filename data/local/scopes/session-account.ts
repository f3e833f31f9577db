/*
 * Keeps two entries in secure storage, the account id of the session and the account and time of
 * the last online confirmation, together with one flag in memory that puts the remembered account
 * in doubt. Each entry has its own writer, reader and remover, and these take the backend as a
 * parameter with `secureStorage` as the default. The flag belongs to the module: it is false after
 * each load and is not stored, so a restart of the app begins without it.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import type { Scope } from "./scope-store";

/** When the server last confirmed a session, and whose. */
export type OnlineValidation = { accountId: string; atMs: number };

export const SESSION_ACCOUNT_KEY = "tovrek-staff-session-account-v1";
export const SESSION_LAST_ONLINE_KEY = "tovrek-staff-last-online-validated-at-v1";

/** Set while an online check could not tie the remembered account to the one signed in; blocks every offline use. */
let bindingUnconfirmed = false;

export function isBindingUnconfirmed(): boolean {
  return bindingUnconfirmed;
}

export function markBindingUnconfirmed(): void {
  bindingUnconfirmed = true;
}

export function clearBindingUnconfirmed(): void {
  bindingUnconfirmed = false;
}

/** The stored entries are best effort: a failed write is ignored, a failed read gives null. */
export async function rememberSessionAccount(accountId: string, backend: KeyValueBackend = secureStorage): Promise<void> {
  if (accountId) await backend.setItem(SESSION_ACCOUNT_KEY, accountId).catch(() => undefined);
}

export async function readSessionAccount(backend: KeyValueBackend = secureStorage): Promise<string | null> {
  // `||` also turns an empty text into null, so callers meet one value for "no account".
  return (await backend.getItem(SESSION_ACCOUNT_KEY).catch(() => null)) || null;
}

export async function forgetSessionAccount(backend: KeyValueBackend = secureStorage): Promise<void> {
  await backend.deleteItem(SESSION_ACCOUNT_KEY).catch(() => undefined);
}

export function isScopeBoundToSessionAccount(scope: Scope, rememberedAccountId: string | null): boolean {
  // Two empty ids would be equal, so the first test keeps an empty remembered id from matching a
  // scope.
  return Boolean(rememberedAccountId) && rememberedAccountId === scope.accountId;
}

export async function recordOnlineValidation(accountId: string, atMs: number = Date.now(), backend: KeyValueBackend = secureStorage): Promise<void> {
  // JSON would write NaN or an infinite time as null. Leaving early keeps the earlier entry
  // instead.
  if (!accountId || !Number.isFinite(atMs)) return;
  const validation: OnlineValidation = { accountId, atMs: Math.floor(atMs) };
  await backend.setItem(SESSION_LAST_ONLINE_KEY, JSON.stringify(validation)).catch(() => undefined);
}

export async function readLastOnlineValidatedAt(backend: KeyValueBackend = secureStorage): Promise<OnlineValidation | null> {
  try {
    const stored: unknown = JSON.parse((await backend.getItem(SESSION_LAST_ONLINE_KEY)) ?? "null");
    const { accountId, atMs } = (stored ?? {}) as Partial<Record<keyof OnlineValidation, unknown>>;
    if (typeof accountId !== "string" || !accountId) return null;
    // A time of 0 or below counts as no confirmation; 1500.9 is read as 1500.
    return typeof atMs === "number" && Number.isFinite(atMs) && atMs > 0 ? { accountId, atMs: Math.floor(atMs) } : null;
  } catch {
    return null;
  }
}

export async function clearOnlineValidation(backend: KeyValueBackend = secureStorage): Promise<void> {
  await backend.deleteItem(SESSION_LAST_ONLINE_KEY).catch(() => undefined);
}
