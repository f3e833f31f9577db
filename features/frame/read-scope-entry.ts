import { isSwitchConfirmed } from "@/auth/selected-gym";
import { decideRouteScopeEntry, type RouteScopeEntry } from "@/data/local/scopes/scope-decisions";
import { getActiveScope, readActiveScope } from "@/data/local/sync/sync-state";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";

/** What cannot be told blocks. The unsent saves are counted only for a gym that is not open already. */
export async function readScopeEntry(accountId: string, businessId: string): Promise<RouteScopeEntry> {
  try {
    const facts = { routeBusinessId: businessId, accountId, active: getActiveScope() ?? (await readActiveScope()) };
    if (decideRouteScopeEntry({ ...facts, summary: null }) === "stay") return "stay";
    if (isSwitchConfirmed(businessId)) return "switch-ok";
    return decideRouteScopeEntry({ ...facts, summary: await readUnsentOutboxSummary() });
  } catch {
    return "blocked-unsent";
  }
}
