import type { SnapshotStatus } from "@/data/local/readers";
import { lastSyncedLabel } from "./last-synced-label";
import type { StaffSyncState } from "./staff-sync";

export type SyncLineFacts = {
  status: StaffSyncState["status"];
  /** Null until the copy has been looked at. */
  snapshot: SnapshotStatus | null;
  /** A sync is under way, whatever its last status says. */
  syncing?: boolean;
  /** Saves that wait to be sent, and those that the server refused; null while not counted. */
  pending?: number | null;
  needsAttention?: number | null;
  resetLoss?: StaffSyncState["resetLoss"];
  /** Null while not known, which reads like connected. */
  connected: boolean | null;
  nowMs: number;
};

/** The sync bar's one line: how fresh the phone's copy is, and which saves are still here. */
export function syncLine({ status, snapshot, syncing = false, pending, needsAttention, resetLoss, connected, nowMs }: SyncLineFacts): string {
  const isUnderWay = (syncing || !snapshot) && !isOver(status);
  const sentence = statusSentence(isUnderWay ? "syncing" : status, resetLoss ?? null) ?? copySentence(snapshot, nowMs);
  const parts = [
    connected === false && "Offline",
    sentence,
    isUnderWay && snapshot?.hasSnapshot === false && "downloading…",
    isSome(pending) && `${pending} to send`,
    isSome(needsAttention) && `${needsAttention} ${needsAttention === 1 ? "needs" : "need"} attention`,
  ];
  return parts.filter(Boolean).join(" · ");
}

/** Whether the line says which saves may be lost: a running sync, an ended session and ended access come first. */
export function isResetTold({ status, snapshot, syncing, resetLoss }: Pick<SyncLineFacts, "status" | "snapshot" | "syncing" | "resetLoss">): boolean {
  return (resetLoss ?? null) !== null && snapshot !== null && !syncing && status !== "syncing" && !isOver(status);
}

function isOver(status: StaffSyncState["status"]): boolean {
  return status === "access-revoked" || status === "session-expired";
}

export function isSome(count: number | null | undefined): count is number {
  return typeof count === "number" && count > 0;
}

/** A first sync that was given up has left nothing, or only a part. */
function copySentence(snapshot: SnapshotStatus | null, nowMs: number): string {
  if (!snapshot?.hasSnapshot) return "Nothing saved on this phone yet — press Sync to try again";
  if (snapshot.snapshotInProgress) return "Saved only in part — press Sync to go on";
  return `Last synced ${lastSyncedLabel(snapshot.lastSyncedAtMs, nowMs)}`;
}

export function isCopyComplete(snapshot: SnapshotStatus | null): boolean {
  return Boolean(snapshot?.hasSnapshot && !snapshot.snapshotInProgress);
}

/** Null where the copy itself says enough. */
function statusSentence(status: StaffSyncState["status"], resetLoss: StaffSyncState["resetLoss"]): string | null {
  if (status === "syncing") return "Syncing…";
  if (status === "access-revoked") return "Access changed — sign in again";
  if (status === "session-expired") return "Session expired — sign in again";
  if (status !== "data-reset" && resetLoss === null) return null;
  const lost = typeof resetLoss === "number" ? `${resetLoss} unsent ${resetLoss === 1 ? "save" : "saves"}` : "unsent saves";
  return `Saved data was reset — ${lost} may be lost`;
}
