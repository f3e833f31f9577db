import { readLocalBranches, readSnapshotStatus, withScopeReader } from "@/data/local/readers";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { useAsync } from "@/ui/loading/use-async";
import type { MemberSegment } from "./member-segments";
import { NOTHING_READ, readFurtherMembers, type SavedMembers } from "./read-saved-members";

/** The list's first members, and the number of branches, as the copy on this phone had them when the tab opened. */
export type EarlyMembers = { accountId: string; segment: MemberSegment; saved: SavedMembers; branchCount: number };

/**
 * Reads the copy while session and access are still being checked, which takes as long. Nobody sees it before these are
 * settled, and then only the account that it belongs to.
 */
export function useEarlyMembers(businessId: string | null, segment: MemberSegment): EarlyMembers | null {
  const read = useAsync(async () => businessId && readEarlyMembers(businessId, segment), [businessId]);
  return (read.status === "ready" && read.data) || null;
}

async function readEarlyMembers(businessId: string, segment: MemberSegment): Promise<EarlyMembers | null> {
  const scope = await readScopeForBusiness(businessId);
  if (!scope) return null;
  const { accountId } = scope;
  return withScopeReader(accountId, businessId, async (store) => {
    const { hasSnapshot } = await readSnapshotStatus(store);
    if (!hasSnapshot) return null;
    const saved = await readFurtherMembers(store, { segment, branchId: null }, NOTHING_READ);
    return { accountId, segment, saved, branchCount: (await readLocalBranches(store)).length };
  });
}
