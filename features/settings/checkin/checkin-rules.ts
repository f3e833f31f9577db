/*
 * Holds the wording for check-in modes and member trials, and the key that tells one trial save
 * from another. The functions keep no state: they turn a setting or a kind of failure into text
 * for the panels and their save hooks.
 */
import type { FailureKind } from "@/api/read-failure";
import type { BranchCheckinSetting } from "@/features/settings/setting-reads";
import { formatDateTime } from "@/ui/text/display-dates";

export type CheckinMode = BranchCheckinSetting["mode"];

/**
 * Sets the order of the choices. A mode missing here still compiles, whereas the labels below must
 * name each one.
 */
export const checkinModes: readonly CheckinMode[] = ["automatic", "staff_confirmed"];

export const checkinModeLabels: Record<CheckinMode, string> = {
  automatic: "Automatic check-in",
  staff_confirmed: "Staff confirms each check-in",
};

/** The mode in force, and who set it when. */
export function checkinChangeLabel({ mode, changedAt, changedByDisplayName }: BranchCheckinSetting): string {
  const by = changedByDisplayName ? ` by ${changedByDisplayName}` : "";
  // Without a date the name is left out too, as in "Automatic check-in · no change recorded".
  return `${checkinModeLabels[mode]} · ${changedAt ? `changed ${formatDateTime(changedAt)}${by}` : "no change recorded"}`;
}

export function checkinSavedCopy({ branchName, mode }: { branchName: string; mode: CheckinMode }): string {
  return `${branchName}: ${checkinModeLabels[mode]}.`;
}

export function checkinFailureCopy(kind: FailureKind): string {
  if (kind === "forbidden") return "You no longer have authority to change these settings.";
  if (kind === "conflict") return "Settings changed elsewhere. The latest values are being reloaded.";
  // Any kind not handled above ends here.
  return "The setting could not be saved. Check your connection and try again.";
}

/** Each state that was read has attempts of its own. */
export function trialSettingAttemptEntity({ enabled, version }: { enabled: boolean; version: number }): string {
  // The caller passes the wanted state with the version it read: turning trials on against version
  // 3 gives "on:v3", against version 4 "on:v4".
  return `${enabled ? "on" : "off"}:v${version}`;
}

export function trialSettingSavedCopy({ enabled }: { enabled: boolean }): string {
  return `Member free trials are ${enabled ? "on" : "off"}.`;
}

export function trialFailureCopy(kind: FailureKind): string {
  if (kind === "forbidden") return "Only the gym owner can change member trials.";
  if (kind === "conflict") return "The trial setting changed since this page loaded. Reload and try again.";
  return "The trial setting could not be saved. Try again.";
}
