import { EMPTY_SNAPSHOT, readSnapshotStatus, type SnapshotStatus, withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";

/** How complete and how old the gym's copy is; without a cursor, and when it cannot be read, there is no copy. */
export async function readSnapshot({ accountId, businessId }: Scope): Promise<SnapshotStatus> {
  const snapshot = await withScopeReader(accountId, businessId, readSnapshotStatus);
  return snapshot?.hasSnapshot ? snapshot : EMPTY_SNAPSHOT;
}
