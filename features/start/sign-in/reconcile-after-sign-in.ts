import { whenAccountBound } from "@/auth/bind-account";
import { readAccount } from "@/auth/read-account";
import type { UnsentOutboxSummary } from "@/data/local/scopes/scope-decisions";
import { isSameScope, type Scope } from "@/data/local/scopes/scope-store";

type Reconciliation = { action: "continue" } | { action: "warn"; total: number | "unknown" };

/**
 * Binds the phone to the account that has just signed in, and warns of unsent saves unless all of them belong to the gym
 * in which this account worked last. Whatever cannot be read warns.
 */
export async function reconcileAfterSignIn(): Promise<Reconciliation> {
  try {
    const [outbox, sync] = await Promise.all([import("@/data/outbox/outbox-db"), import("@/data/local/sync/sync-state")]);
    // Before the count: with it goes the copy of a gym that the account has lost, which is told by itself.
    const me = await readAccount();
    await whenAccountBound();
    return decideReconciliation(await outbox.readUnsentOutboxSummary(), me.ok ? me.data.account.id : null, await sync.readLastScope());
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
