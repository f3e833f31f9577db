import { noteOutdated, whenRead } from "@/api/saves";
import { endConfirmedSwitch } from "@/auth/selected-gym";
import { hasSignedOut } from "@/auth/staff-session";
import type { SnapshotStatus } from "@/data/local/readers";
import { isSameScope, type Scope } from "@/data/local/scopes/scope-store";
import { restoreDataResetLosses } from "@/data/local/scopes/scope-wipes";
import { registerBackgroundSync } from "@/data/local/sync/background-sync";
import { addPauseListener, untilPaused } from "@/data/local/sync/retry-pause";
import {
  addSyncListener,
  dataResetLosses,
  isSyncRunning,
  markEngineSignedIn,
  type SyncStatus,
  type SyncStatusEvent,
  setActiveScope,
  whenSyncEnded,
} from "@/data/local/sync/sync-state";
import { SYNC_INTERVAL_MS } from "@/data/local/sync/sync-timing";
import { startSync } from "@/data/outbox/start-sync";
import { learnSyncedTimeZone } from "@/features/frame/hold-gym-time-zone";
import { subscribeForeground } from "@/platform/device/application-state";
import { readNetworkState, subscribeNetworkState } from "@/platform/network/network-state";
import { readSnapshot } from "./read-snapshot";
import { runSyncCycle } from "./sync-cycle";

/** What a sync header knows of its gym. */
export type SyncView = {
  /** The last status that was not "syncing". */
  settled: "idle" | Exclude<SyncStatus, "syncing">;
  /** The newest status is "syncing". A run may end without a further one. */
  isPulling: boolean;
  /** A cycle or a pull is under way, whatever its last status. */
  isRunning: boolean;
  snapshot: SnapshotStatus | null;
  /** It stays on record until the header has said it. */
  resetLoss: number | "unknown" | null;
};

export type SyncWatch = { runCycle: () => Promise<void>; stop: () => void };

const RELOADS_SNAPSHOT: readonly SyncStatus[] = ["up-to-date", "access-revoked", "session-expired", "data-reset"];

/**
 * Makes the gym the active one and keeps its copy in step until it is stopped: a cycle at once, every 15 minutes, on each
 * return to the front and of the network. Cycles under way at the stop still finish. Never start one after a sign-out: it
 * would bring the gym's copy back.
 */
export function watchSync(scope: Scope, show: (change: Partial<SyncView>) => void): SyncWatch {
  let stopped = false;
  const update = (change: Partial<SyncView>) => {
    if (!stopped) show(change);
  };

  let snapshotReads = 0;
  let newestShown = 0;
  let isPartial = false;
  const readCopy = async () => {
    snapshotReads += 1;
    const read = snapshotReads;
    const snapshot = await readSnapshot(scope);
    if (read < newestShown) return;
    newestShown = read;
    isPartial = snapshot.snapshotInProgress;
    update({ snapshot });
  };
  let lastRead = Promise.resolve();
  const showSnapshot = () => {
    lastRead = readCopy();
  };

  let cycles = 0;
  /**
   * Told once the copy was read after it: staff would else be asked to go on with one that is complete, or that the cycle goes on with.
   * Nor does a screen say "just now" above figures that are only being read again.
   */
  const showEnd = async () => {
    do {
      await whenSyncEnded(scope);
      await lastRead;
      await whenRead();
    } while (isSyncRunning(scope));
    update({ isPulling: false, isRunning: isPartial && cycles > 0 });
  };

  /** The newest state was asked for then; null once whoever shows it has heard. */
  let askedAt: number | null = null;
  const hear = ({ scope: from, status, resetLoss }: SyncStatusEvent) => {
    if (!isSameScope(from, scope)) return;
    if (status === "syncing") update({ isPulling: true, isRunning: true });
    else update({ settled: status, isPulling: false, isRunning: isSyncRunning(scope) });
    if (resetLoss !== undefined) update({ resetLoss });
    if (RELOADS_SNAPSHOT.includes(status)) showSnapshot();
    if (status === "up-to-date") void learnSyncedTimeZone(scope);
    if (status === "up-to-date" && askedAt !== null) {
      noteOutdated(askedAt);
      askedAt = null;
    }
    void showEnd();
  };

  const runCycle = async () => {
    if (hasSignedOut()) return;
    update({ isRunning: true });
    cycles += 1;
    const cycle = runSyncCycle(scope).then(() => {
      cycles -= 1;
      showSnapshot();
      return showEnd();
    });
    await untilPaused(scope, cycle);
  };

  const askAnew = () => {
    askedAt = performance.now();
    return runCycle();
  };

  const showEarlierLoss = async () => {
    await restoreDataResetLosses();
    const resetLoss = dataResetLosses.of(scope);
    if (resetLoss !== null) update({ resetLoss });
  };

  startSync();
  markEngineSignedIn(scope);
  void setActiveScope(scope);
  void registerBackgroundSync();
  endConfirmedSwitch(scope.businessId);
  const stopListening = addSyncListener(hear);
  void showEarlierLoss();
  // The screen's sections begin with it, and read by themselves.
  void runCycle();
  showSnapshot();
  // While the pull only waits, the button is free: a press makes it try again.
  const stopHearingPauses = addPauseListener(scope, (isPaused) => update({ isPulling: !isPaused, isRunning: !isPaused }));
  let isAway = false;
  // No change tells of a network that is missing from the start.
  void readNetworkState().then(
    ({ connected }) => {
      isAway ||= connected === false;
    },
    () => undefined,
  );
  const stopWatchingNetwork = subscribeNetworkState(({ connected }) => {
    if (isAway && connected) void askAnew();
    isAway = connected === false;
  });
  const stopWatchingFront = subscribeForeground((inForeground) => {
    if (inForeground) void askAnew();
  });
  const timer = setInterval(askAnew, SYNC_INTERVAL_MS);

  return {
    runCycle: askAnew,
    stop() {
      stopped = true;
      stopListening();
      stopHearingPauses();
      stopWatchingNetwork();
      stopWatchingFront();
      clearInterval(timer);
    },
  };
}
