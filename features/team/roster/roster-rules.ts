/*
 * Works out what the roster shows from plain assignments: the two lists, the figures above them
 * and the initials in each avatar. The functions are pure and leave their input unchanged.
 */
import type { TeamAssignment } from "@/features/team/model/permission-model";
import { teamCapabilityTier } from "@/features/team/model/permission-tables";

/**
 * Both lists keep the order in which the assignments came.
 */
export function splitRoster(assignments: readonly TeamAssignment[]): { active: TeamAssignment[]; ended: TeamAssignment[] } {
  const withStatus = (wanted: TeamAssignment["status"]) => assignments.filter(({ status }) => status === wanted);
  return { active: withStatus("active"), ended: withStatus("ended") };
}

export type RosterCounts = { active: number; leaders: number; attendance: number; ended: number };

/** A role without powers counts as active alone. */
export function rosterCounts(assignments: readonly TeamAssignment[]): RosterCounts {
  // The tiers are counted within this list, so an admin who has left is not counted among the
  // leaders.
  const working = assignments.filter(({ status }) => status !== "ended");
  const inTier = (tier: string) => working.filter(({ role }) => teamCapabilityTier(role) === tier).length;
  // The ended figure is what remains after the active ones, so the two always add up to the number
  // of assignments.
  return { active: working.length, leaders: inTier("admin"), attendance: inTier("attendance_staff"), ended: assignments.length - working.length };
}

/** The initials of the first and the last word, also of words that begin with a digit. */
export function rosterInitials(displayName: string): string {
  // Trimmed first, since leading blanks would otherwise yield an empty first word. A blank name
  // becomes one empty word and ends up as "?".
  const words = displayName.trim().split(/\s+/);
  // A single word is used once, so "Cher" gives "C" and not "CC". From "anna maria smith" only
  // anna and smith remain, giving "AS". The first character is then taken by code point, so a
  // character outside the basic range is not cut in half.
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words;
  return (
    ends
      .map((word) => Array.from(word ?? "")[0] ?? "")
      .join("")
      .toUpperCase() || "?"
  );
}
