import type { SyncStatus } from "@/data/local/sync-state";

/** What the phone holds of a gym. */
export type SnapshotStatus = {
  hasSnapshot: boolean;
  cursor: string | null;
  lastSyncedAtMs: number | null;
  visitWindowStart: string | null;
  snapshotInProgress: boolean;
};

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
