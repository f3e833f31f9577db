import { readCachedOfflineSession } from "@/api/cached-session";
import { discardFilesOfLastRun } from "@/data/local/scopes/readable-files";
import { readSessionBoundLastScope } from "@/data/local/scopes/scope-decisions";
import { isSameScope, type Scope } from "@/data/local/scopes/scope-store";
import { cleanupOrphanScopeFiles } from "@/data/local/scopes/scope-wipes";
import { isBindingUnconfirmed, readSessionAccount } from "@/data/local/scopes/session-account";
import { mayRunInBackground, registerBackgroundTask } from "@/platform/device/background-task";
import { pullNowBackground } from "./sync-engine";
import { readActiveScope } from "./sync-state";

export const STAFF_SYNC_TASK_NAME = "tovrek-staff-sync";
const MINIMUM_INTERVAL_MINUTES = 15;

/** Pulls one gym once, from stored state alone; it never sends a save. Only a wipe that fails is a failure. */
export async function runBackgroundSync(): Promise<"success" | "failure"> {
  try {
    const scope = await resolveBackgroundScope();
    if (scope) await pullNowBackground(scope);
    return "success";
  } catch {
    return "failure";
  }
}

/** Called by every gym screen that mounts a sync header. Never fails. */
export async function registerBackgroundSync(): Promise<void> {
  discardFilesOfLastRun();
  await cleanupOrphanScopeFiles().catch(() => undefined);
  const mayRun = await mayRunInBackground().catch(() => true);
  if (mayRun) await registerBackgroundTask(STAFF_SYNC_TASK_NAME, MINIMUM_INTERVAL_MINUTES).catch(() => undefined);
}

export async function resolveBackgroundScope(): Promise<Scope | null> {
  if (isBindingUnconfirmed()) return null;
  const scope = await readSessionBoundLastScope();
  if (!scope) return null;
  const [active, sessionAccountId, cached] = await Promise.all([readActiveScope(), readSessionAccount(), readCachedOfflineSession().catch(() => null)]);
  return resolveBackgroundScopeFromParts({ scope, active, sessionAccountId, cachedAccountId: cached?.accountId ?? null, bindingUnconfirmed: false });
}

type BackgroundScopeParts = {
  scope: Scope | null;
  active: Scope | null;
  sessionAccountId: string | null;
  cachedAccountId: string | null;
  bindingUnconfirmed: boolean;
};

/** The last gym, when nothing on the phone says that another account or another gym is in use. */
export function resolveBackgroundScopeFromParts(parts: BackgroundScopeParts): Scope | null {
  const { scope, active, sessionAccountId, cachedAccountId, bindingUnconfirmed } = parts;
  if (!scope || bindingUnconfirmed || !sessionAccountId) return null;
  if (sessionAccountId !== scope.accountId || cachedAccountId !== sessionAccountId) return null;
  return active && !isSameScope(active, scope) ? null : scope;
}
