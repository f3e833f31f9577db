import { readFailure } from "@/api/read-failure";
import type { ServiceRefusal } from "@/contracts/fields/refusals";
import { MEMBER_NOTE_MAX_LENGTH } from "@/contracts/members/member-lists";
import type { MembersRefusal } from "@/contracts/members/refusals";

export type NoteFailureKind = "unauthorized" | "forbidden" | "business-selection-required" | "not-found" | "duplicate" | "invalid" | "network" | "server";

export const noteBodyMaxLength = MEMBER_NOTE_MAX_LENGTH;

export const visibleNoteOwnerAdminOnlyCopy = "Only an owner or administrator can edit, retract or change a note the member can see. The note was not changed.";

export const canMarkMemberVisible = (role: string | null) => role === "owner" || role === "admin";

/** Everybody may change what only the gym reads. */
export const canChangeNote = (role: string | null, memberVisible: boolean) => !memberVisible || canMarkMemberVisible(role);

/** Left out, a revision keeps the note's visibility. */
export function noteAudiencePayload(canPublish: boolean, memberVisible: boolean): { memberVisible?: boolean } {
  return canPublish ? { memberVisible } : {};
}

/** Only the code decides; a failure without one counts as no answer. */
export function noteFailureKind(error: unknown): NoteFailureKind {
  const { code, reason } = readFailure<ServiceRefusal>(error);
  if (code === "FORBIDDEN") return reason === "business selection required" ? "business-selection-required" : "forbidden";
  if (!code) return "network";
  return KIND_OF_CODE.get(code) ?? "server";
}

/** The note may have been written all the same. */
export function isAmbiguousNoteFailure(error: unknown): boolean {
  const kind = noteFailureKind(error);
  return kind === "network" || kind === "server";
}

export function noteFailureCopy(error: unknown): string {
  const { code, reason } = readFailure(error);
  const known = REASONS.find(([ofCode, ofReason]) => ofCode === code && ofReason === reason);
  return known ? known[2] : KINDS[noteFailureKind(error)];
}

const KIND_OF_CODE = new Map<string, NoteFailureKind>([
  ["UNAUTHORIZED", "unauthorized"],
  ["NOT_FOUND", "not-found"],
  ["CONFLICT", "duplicate"],
  ["BAD_REQUEST", "invalid"],
]);

const REASONS: readonly [code: string, reason: MembersRefusal | ServiceRefusal, copy: string][] = [
  ["FORBIDDEN", "member visibility requires owner or admin", "Only an owner or administrator can mark a note visible to the member. The note was not saved."],
  ["FORBIDDEN", "member_visible_note_owner_admin_only", visibleNoteOwnerAdminOnlyCopy],
  ["CONFLICT", "note was changed by another edit", "Another staff member changed this note. Reopen it to see the latest version, then save again."],
  ["CONFLICT", "note is already retracted", "This note is already retracted."],
  [
    "CONFLICT",
    "idempotency key already used for a different request",
    "This save conflicts with an earlier one, so nothing was written. Start a new save to try again.",
  ],
];

const KINDS: Record<NoteFailureKind, string> = {
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot do this in this gym.",
  "business-selection-required": "Choose a gym to continue.",
  "not-found": "That member was not found in your gym.",
  duplicate: "That note was already saved. Refresh the list.",
  invalid: "Tovrek did not accept these values. Check the fields.",
  network: "Tovrek could not be reached. Check your connection and try again.",
  server: "The internal note could not be saved. Try again.",
};
