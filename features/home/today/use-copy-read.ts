import { useEffect, useRef } from "react";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { useNewestRun } from "@/ui/loading/newest-run";
import { useOutdated } from "@/ui/loading/use-outdated";

type CopyRead<Data> = {
  accountId: string | null;
  sync: StaffSyncState | null;
  /** Something better stands in its place: nothing is read then, and a gym's first sync is not held up. */
  isCovered?: boolean;
  read: (accountId: string) => Promise<Data | null>;
};

type Outcome<Data> = { status: "loading" | "ready"; data: Data | null };

const LOADING = { status: "loading", data: null } as const;

/**
 * What this phone's copy of a gym says, for each set of `keys`; null without a copy. What a sync has brought is read as it comes, while
 * the last answer stands.
 */
export function useCopyRead<Data>({ accountId, sync, isCovered = false, read }: CopyRead<Data>, keys: readonly unknown[]): Outcome<Data> {
  const { hasSnapshot = false, cursor = null } = sync?.snapshot ?? {};
  const owner = hasSnapshot && !isCovered ? accountId : null;
  const run = async (): Promise<Outcome<Data>> => ({ status: "ready", data: owner === null ? null : await read(owner) });
  const { result, reread } = useNewestRun<Outcome<Data>>(run, [owner, ...keys], LOADING);
  useOutdated(reread);
  const lastCursor = useRef(cursor);
  useEffect(() => {
    if (owner !== null && lastCursor.current !== null && lastCursor.current !== cursor) void reread();
    lastCursor.current = cursor;
  }, [owner, cursor, reread]);
  // Nobody has looked yet whether there is a copy.
  const isAwaited = accountId !== null && !isCovered && sync?.snapshot === null;
  return isAwaited ? LOADING : result;
}
