/*
 * Holds the rules the note forms and lists share: who may change a note, what a revision says
 * about visibility, how a changed note enters a list, and which sentence a failure gets. Failures
 * pass through readFailure; a known reason picks the sentence first, and the broader kind is the
 * fallback.
 */
import { type FailureKind, readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { MEMBER_NOTE_MAX_LENGTH } from "@/contracts/members/member-values";
import type { MemberNote } from "@/features/members/record/member-record";

export const noteBodyMaxLength = MEMBER_NOTE_MAX_LENGTH;

export const visibleNoteOwnerAdminOnlyCopy = "Only an owner or administrator can edit, retract or change a note the member can see. The note was not changed.";

/**
 * A null role, like any other role, gives false.
 */
export const canMarkMemberVisible = (role: string | null) => role === "owner" || role === "admin";

/** Everybody may change what only the gym reads. */
export const canChangeNote = (role: string | null, memberVisible: boolean) => !memberVisible || canMarkMemberVisible(role);

/** Left out, a revision keeps the note's visibility. */
export function noteAudiencePayload(canPublish: boolean, memberVisible: boolean): { memberVisible?: boolean } {
  // The empty object matters: spreading memberVisible: false instead would ask for a change of
  // visibility from somebody who may not decide on it.
  return canPublish ? { memberVisible } : {};
}

/** The list with a note as it is now, the newest first as the server gives them. */
export function withNote(notes: readonly MemberNote[], changed: MemberNote, includeRetracted = false): MemberNote[] {
  // A known note is replaced where it stands, and an unknown one goes to the front, which keeps
  // the newest first.
  const isKnown = notes.some(({ id }) => id === changed.id);
  const all = isKnown ? notes.map((note) => (note.id === changed.id ? changed : note)) : [changed, ...notes];
  // The filter runs after the replacement, so a note just retracted drops out: [a, b] with b
  // retracted becomes [a], unless retracted notes are included.
  return all.filter(({ currentRevision }) => includeRetracted || !currentRevision.retracted);
}

export function noteFailureCopy(error: unknown): string {
  const { kind, reason } = readFailure(error);
  // A 403 with "business selection required" gives "Choose a gym to continue."; a 403 whose reason
  // is not listed gives the copy for "forbidden".
  return REASONS.find(([named]) => named === reason)?.[1] ?? FAILURES[kind];
}

/** Of a read: nobody may take a note that is saved for a lost one. */
export function noteReadFailureCopy(error: unknown): string {
  // Compares the sentence itself, so this covers both kinds that use NOT_SAVED. Other failures
  // keep their copy for reads too.
  const copy = noteFailureCopy(error);
  return copy === NOT_SAVED ? "The notes could not be loaded. Try again." : copy;
}

/**
 * Reasons are compared whole, so each must match the server's wording to the letter.
 */
const REASONS: readonly [reason: RefusalOf<"memberNotes">, copy: string][] = [
  ["business selection required", "Choose a gym to continue."],
  ["member visibility requires owner or admin", "Only an owner or administrator can mark a note visible to the member. The note was not saved."],
  ["member_visible_note_owner_admin_only", visibleNoteOwnerAdminOnlyCopy],
  ["note was changed by another edit", "Another staff member changed this note. Reopen it to see the latest version, then save again."],
  ["note is already retracted", "This note is already retracted."],
  ["idempotency key already used for a different request", "This save conflicts with an earlier one, so nothing was written. Start a new save to try again."],
];

/**
 * Must stand above FAILURES, which reads it while the module loads. noteReadFailureCopy recognises
 * it, so give no other failure this same sentence.
 */
const NOT_SAVED = "The internal note could not be saved. Try again.";

/**
 * The Record type makes the compiler ask for a sentence for each FailureKind.
 */
const FAILURES: Record<FailureKind, string> = {
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot do this in this gym.",
  "not-found": "That member was not found in your gym.",
  conflict: "That note was already saved. Refresh the list.",
  invalid: "Tovrek did not accept these values. Check the fields.",
  "no-answer": "Tovrek could not be reached. Check your connection and try again.",
  "too-many": NOT_SAVED,
  server: NOT_SAVED,
};
