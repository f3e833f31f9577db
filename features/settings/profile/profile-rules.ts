/*
 * Holds the checks and sentences for the gym's name and timezone, without state or requests. The
 * forms ask it whether a value may be saved, and the save hook takes from it the name of each
 * write and the words for its outcome.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";
import { NAME_MAX_LENGTH, typedName } from "@/contracts/fields/typed-texts";
import { formatDayOf } from "@/ui/text/display-dates";

export const businessNameMaxLength = NAME_MAX_LENGTH;

/**
 * `ok` tells the two apart: a name can be read only after a passed check, an error only after a
 * failed one.
 */
type NameCheck = { ok: true; name: string } | { ok: false; error: string };

export function validateBusinessName(text: string, current: string): NameCheck {
  // Everything below judges the name as `typedName` returns it, and that is also the name handed
  // back for saving.
  const name = typedName(text);
  if (!name) return { ok: false, error: "Enter a gym name." };
  // Exactly 120 characters still pass. `length` counts UTF-16 units, so many emoji take two or
  // more.
  if (name.length > businessNameMaxLength) return { ok: false, error: `Keep the name within ${businessNameMaxLength} characters.` };
  if (name === current) return { ok: false, error: "Enter a different name before saving." };
  return { ok: true, name };
}

/** The server alone judges whether the zone exists. */
export function isTimezoneSaveEnabled({ timezone, confirmed, current }: { timezone: string; confirmed: boolean; current: string }): boolean {
  const zone = timezone.trim();
  // The current zone is compared as it stands, letter case included; only the typed one is
  // trimmed.
  return zone !== "" && zone !== current && confirmed;
}

type TimezoneChange = { oldTimezone: string; newTimezone: string; changedAt: string; changedByDisplayName: string | null };

export function formatTimezoneLastChanged({ oldTimezone, newTimezone, changedAt, changedByDisplayName }: TimezoneChange): string {
  // The day comes from `formatDayOf`, so it is the day in the gym's zone and not the one in the
  // UTC timestamp.
  return `Last changed by ${changedByDisplayName ?? "A former staff member"} on ${formatDayOf(changedAt)}: ${oldTimezone} → ${newTimezone}.`;
}

/** Another value to change from or to is another write. */
export function profileWriteAttemptEntity({ command, current, next }: { command: string; current: string; next: string }): string {
  // JSON keeps the parts and their order apart: A to B and B to A give different strings, and a
  // quote or comma inside a name cannot blur the borders.
  return JSON.stringify([command, current, next]);
}

export function gymRenameSavedCopy({ replayed, name }: { replayed: boolean; name: string }): string {
  // `replayed` comes from the server's answer and only changes the wording; both sentences report
  // that the name is in force.
  return replayed ? `The gym is already named ${name}.` : `Gym name saved: ${name}.`;
}

export function gymTimezoneSavedCopy({ replayed, timezone }: { replayed: boolean; timezone: string }): string {
  return replayed ? `The timezone is already ${timezone}.` : `Timezone saved: ${timezone}.`;
}

export function profileOvertakenCopy(field: "name" | "timezone", value: string): string {
  return `The ${field} was changed to ${value} meanwhile. Save again to replace it.`;
}

/** Null for a refusal without a sentence of its own. */
export function businessTimezoneFailureCopy(kind: FailureKind): string | null {
  // A conflict means something else here than in the general sentences, where it stands for a
  // setting that changed since the page loaded.
  if (kind === "conflict") return "That change was already recorded. Reload to see the current timezone.";
  if (kind === "invalid") return "Enter a valid IANA timezone and confirm that business-day boundaries will shift.";
  return kind === "forbidden" ? "Only the owner can change the business timezone." : null;
}

export function settingsWriteFailureCopy(error: unknown): string {
  // Sorts by the kind that `readFailure` finds, so a raw error of whatever shape can be passed in.
  switch (readFailure(error).kind) {
    case "unauthorized":
      return "Your staff session ended. Sign in again to continue.";
    case "forbidden":
      return "Only the gym owner can change this.";
    case "no-answer":
      return "Needs internet. Connect to the internet and try again.";
    case "conflict":
      return "This setting changed since the page loaded. Reload and try again.";
    // Takes "invalid" and every other kind without a case above.
    default:
      return "The change was refused. Check the fields and try again.";
  }
}
