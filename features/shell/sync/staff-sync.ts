import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { hasSignedOut } from "@/auth/staff-session";
import type { SnapshotStatus } from "@/data/local/readers";
import type { SyncStatus } from "@/data/local/sync/sync-state";
import { useAnsweredAgain } from "@/ui/loading/use-outdated";
import { type SyncView, type SyncWatch, watchSync } from "./watch-sync";

export type StaffSyncState = {
  /** "idle" until the gym's first sync event. */
  status: "idle" | SyncStatus;
  syncing: boolean;
  /** Null until the first read has ended. */
  snapshot: SnapshotStatus | null;
  /** Starts a cycle: send, pull, send. */
  refresh: () => void;
  /** Runs a cycle and completes when it has ended; it never fails. */
  refreshAsync: () => Promise<void>;
  /** Unsent saves that went with a copy that had to be reset. */
  resetLoss: number | "unknown" | null;
};

const START: SyncView = { settled: "idle", isPulling: false, isRunning: false, snapshot: null, resetLoss: null };

/** Keeps the gym's copy in step while the screen is there. Both ids are needed, and somebody signed in, before anything starts. */
export function useStaffSync(accountId: string | null | undefined, businessId: string | null | undefined): StaffSyncState {
  const [view, setView] = useState(START);
  const watch = useRef<SyncWatch | null>(null);

  useEffect(() => {
    if (!accountId || !businessId || hasSignedOut()) return;
    setView((previous) => ({ ...previous, isPulling: false, isRunning: false, resetLoss: null }));
    const started = watchSync({ accountId, businessId }, (change) => setView((previous) => ({ ...previous, ...change })));
    watch.current = started;
    return () => {
      watch.current = null;
      started.stop();
    };
  }, [accountId, businessId]);

  const [isAskedAgain, setIsAskedAgain] = useState(false);
  const refreshAsync = useCallback(async () => {
    setIsAskedAgain(false);
    await watch.current?.runCycle();
  }, []);
  const isOffline = view.settled === "offline";
  useAnsweredAgain(async () => {
    setIsAskedAgain(true);
    await watch.current?.runCycle();
    setIsAskedAgain(false);
  }, isOffline);
  // While the server is away the header would flicker at each try.
  const isUnseen = isAskedAgain && isOffline;
  return useMemo(
    () => ({
      status: view.isPulling && !isUnseen ? "syncing" : view.settled,
      syncing: (view.isPulling || view.isRunning) && !isUnseen,
      snapshot: view.snapshot,
      refresh: () => void refreshAsync(),
      refreshAsync,
      resetLoss: view.resetLoss,
    }),
    [view, isUnseen, refreshAsync],
  );
}
