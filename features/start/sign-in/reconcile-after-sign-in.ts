import { getStaffSessionEpoch } from "@/api/session-epoch";
import type { StaffApi } from "@/api/staff-api";
import type { UnsentOutboxSummary } from "@/data/local/scope-decisions";
import { isSameScope, type Scope } from "@/data/local/scope-store";

export type Reconciliation = { action: "continue" } | { action: "warn"; total: number | "unknown" };

/**
 * Binds the phone to the account that has just signed in, and warns of unsent saves unless all of them belong to the gym
 * in which this account worked last. Whatever cannot be read warns.
 */
export async function reconcileAfterSignIn({ getApi }: { getApi: () => Pick<StaffApi, "base"> | null }): Promise<Reconciliation> {
  const epoch = getStaffSessionEpoch();
  try {
    const [outbox, engine, sync] = await Promise.all([
      import("@/data/outbox/outbox-db"),
      import("@/data/local/scope-wipes"),
      import("@/data/local/sync-state"),
    ]);
    const summary = await outbox.readUnsentOutboxSummary();
    const me = await getApi()
      ?.base.me()
      .catch(() => null);
    const accountId = me?.account.id ?? null;
    // An answer that comes after a sign-out names whoever was signed in before.
    if (accountId && epoch === getStaffSessionEpoch()) await engine.confirmOnlineSessionAccount(accountId).catch(() => undefined);
    return decideReconciliation(summary, accountId, await sync.readLastScope());
  } catch {
    return { action: "warn", total: "unknown" };
  }
}

export function decideReconciliation(summary: UnsentOutboxSummary | null, accountId: string | null, lastScope: Scope | null): Reconciliation {
  if (!summary) return { action: "warn", total: "unknown" };
  if (summary.total <= 0) return { action: "continue" };
  const expected = accountId && lastScope ? { accountId, businessId: lastScope.businessId } : null;
  const onlyExpected = expected !== null && summary.scopes.every((holder) => isSameScope(holder, expected));
  return onlyExpected ? { action: "continue" } : { action: "warn", total: summary.total };
}
