import {
  getActiveScope,
  hydrateActiveScope,
  isEngineSignedOut,
  isScopeActive,
  readLastScope,
  rememberLastScope,
  setActiveScope,
} from "@/data/local/sync/sync-state";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { ioOrDefault, type ScopeIo } from "./scope-io";
import { copyScope, includesScope, isSameScope, registerKnownScope, type Scope, updateKnownScopes } from "./scope-store";
import { readUnsentForUnconfirmedWipe, wipeScope } from "./scope-wipes";
import { isBindingUnconfirmed, isScopeBoundToSessionAccount, readSessionAccount } from "./session-account";

/** The unsent saves on the phone: how many, and the scopes that hold any. */
export type UnsentOutboxSummary = { total: number; scopes: Scope[] };

type ReadUnsentSummary = () => Promise<UnsentOutboxSummary | null>;

/** The outbox stands on this engine, so its reader is handed in at start-up. Until then no scope counts as free of unsent saves. */
let readUnsentSummary: ReadUnsentSummary = async () => null;

export function provideUnsentSummary(read: ReadUnsentSummary): void {
  readUnsentSummary = read;
}

/**
 * Runs before each pull: lists the scope as known, remembers it as the last one, and wipes the copies of other gyms that hold
 * no unsent saves. Does nothing for a scope that is not active; fails when the list or the last scope cannot be written.
 */
export function ensureScopeReady(scope: Scope, io?: ScopeIo): Promise<void> {
  let summary: Promise<UnsentOutboxSummary | null> | undefined;
  return readyScope(scope, ioOrDefault(io), async (other, storage) => {
    summary ??= readUnsentSummary().catch(() => null);
    const unsent = await summary;
    if (!unsent || includesScope(unsent.scopes, other)) return "kept";
    return wipeOther(other, storage, { recheckUnsent: (checked: Scope) => readUnsentForUnconfirmedWipe(checked, storage) });
  });
}

/** Makes the scope active and wipes every other one, unsent saves included. Always answers `ok`: never report from it. */
export async function confirmScopeSwitch(scope: Scope, io?: ScopeIo): Promise<{ ok: true }> {
  await setActiveScope(scope, io);
  await readyScope(scope, ioOrDefault(io), (other, storage) => wipeOther(other, storage, { refuseIfActive: true })).catch(() => undefined);
  return { ok: true };
}

type Fate = "wiped" | "failed" | "kept";

async function readyScope(scope: Scope, io: ScopeIo, decideOther: (other: Scope, io: ScopeIo) => Promise<Fate>): Promise<void> {
  if (isEngineSignedOut()) return;
  await hydrateActiveScope(io);
  if (!isScopeActive(scope)) return;
  const { previous } = await registerKnownScope(scope, io.knownScopes);
  await rememberLastScope(scope, io);
  if (isEngineSignedOut()) return;

  const met: Record<Fate, Scope[]> = { wiped: [], failed: [], kept: [] };
  for (const other of previous) {
    if (isSameScope(other, scope)) continue;
    // Once another gym is active, this step may no longer decide about anybody's copy.
    const isOvertaken = isEngineSignedOut() || !isScopeActive(scope);
    met[isOvertaken ? "kept" : await decideOther(other, io)].push(other);
  }
  if (isEngineSignedOut()) return;

  await updateKnownScopes(io.knownScopes, (current) => {
    const first = [scope, ...met.failed, ...met.kept];
    const active = getActiveScope();
    const isGone = (other: Scope) => includesScope(met.wiped, other) && !(active && isSameScope(active, other));
    return [...first, ...current.filter((other) => !includesScope(first, other) && !isGone(other))];
  });
}

async function wipeOther(other: Scope, io: ScopeIo, guards: Parameters<typeof wipeScope>[2]): Promise<Fate> {
  return wipeScope(other, io, guards).then(
    () => "wiped",
    () => "failed",
  );
}

export type RouteScopeEntry = "stay" | "switch-ok" | "blocked-unsent";

type RouteScopeFacts = {
  routeBusinessId?: string | null;
  accountId: string | null;
  active: Scope | null;
  /** Null when it could not be read. */
  summary: UnsentOutboxSummary | null;
};

/** Whether a link into a gym may open here, or another gym's unsent saves come first. */
export function decideRouteScopeEntry({ routeBusinessId, accountId, active, summary }: RouteScopeFacts): RouteScopeEntry {
  if (!routeBusinessId) return "stay";
  if (active?.businessId === routeBusinessId && (accountId === null || active.accountId === accountId)) return "stay";
  if (!summary) return "blocked-unsent";
  if (summary.total === 0) return "switch-ok";
  const onlyInTarget = accountId !== null && summary.scopes.every((holder) => isSameScope(holder, { accountId, businessId: routeBusinessId }));
  return onlyInTarget ? "switch-ok" : "blocked-unsent";
}

type SwitchWarningFacts = { shown: number | "unknown"; fresh: UnsentOutboxSummary | null; chosenScope: Scope | null };

/** Whether a warning that was shown still covers the unsent saves counted just before the switch. */
export function decideSwitchWarningRefresh({
  shown,
  fresh,
  chosenScope,
}: SwitchWarningFacts): { proceed: true } | { proceed: false; unsent: number | "unknown" } {
  if (!fresh) return shown === "unknown" ? { proceed: true } : { proceed: false, unsent: "unknown" };
  const onlyInChosen = chosenScope !== null && fresh.scopes.every((holder) => isSameScope(holder, chosenScope));
  if (fresh.total === 0 || onlyInChosen) return { proceed: true };
  return shown === "unknown" || fresh.total > shown ? { proceed: false, unsent: fresh.total } : { proceed: true };
}

/** The scope that may be used without the network: the last one, while it belongs to the remembered account. Never fails. */
export async function readSessionBoundLastScope(io?: ScopeIo, backend?: KeyValueBackend): Promise<Scope | null> {
  if (isBindingUnconfirmed()) return null;
  const storage = ioOrDefault(io);
  const [last, accountId] = await Promise.all([readLastScope(storage), readSessionAccount(backend ?? storage.knownScopes)]);
  return last && isScopeBoundToSessionAccount(last, accountId) ? copyScope(last) : null;
}
