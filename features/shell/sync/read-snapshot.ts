import { EMPTY_SNAPSHOT, readSnapshotStatus, type SnapshotStatus, withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scope-store";
import { readScopeSyncMeta } from "@/data/local/sync-engine";

/** How complete and how old the gym's copy is; what cannot be read counts as no copy. */
export async function readSnapshot(scope: Scope): Promise<SnapshotStatus> {
  const { cursor } = await readScopeSyncMeta(scope);
  if (cursor === null) return EMPTY_SNAPSHOT;
  return (await withScopeReader(scope.accountId, scope.businessId, readSnapshotStatus)) ?? EMPTY_SNAPSHOT;
}
