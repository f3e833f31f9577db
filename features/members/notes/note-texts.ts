/*
 * Puts the facts about a note into words: who, how long ago and for which branch. The time comes
 * in as an argument, so the results can be tested.
 */
import type { MemberNote } from "@/features/members/record/member-record";

const UNNAMED = "a staff member";

type Branch = { id: string; name: string };

/** What a card says of a note besides its text. */
export function noteFacts({ branchId, currentRevision }: Pick<MemberNote, "branchId" | "currentRevision">, branches: readonly Branch[], now: number): string {
  const { retracted, revisedByDisplayName, createdAt } = currentRevision;
  // Null means the whole gym; an id that is not in the list still reads "A branch".
  const branch = branchId === null ? "Whole gym" : (branches.find(({ id }) => id === branchId)?.name ?? "A branch");
  return `${retracted ? "Retracted" : "Current version"} by ${staffNameOf(revisedByDisplayName)} · ${noteAge(createdAt, now)} · ${branch}`;
}

export const staffNameOf = (name: string | null) => name ?? UNNAMED;

export function noteAge(createdAt: string, now: number): string {
  // Cuts towards zero: 90 minutes give "1h ago", and a time slightly ahead of the clock gives
  // "just now".
  const minutes = Math.trunc((now - Date.parse(createdAt)) / 60_000);
  // Without this an unreadable date would fail every comparison below and end as "NaNd ago".
  if (Number.isNaN(minutes)) return "";
  if (minutes < 1) return "just now";
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.trunc(minutes / 60);
  return hours < 24 ? `${hours}h ago` : `${Math.trunc(hours / 24)}d ago`;
}
