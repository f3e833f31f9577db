/*
 * Keeps a note as a fixed record plus a growing row of revisions, the last of which says what the
 * note is now. Create puts the note and its first revision; revise and retract pass through
 * noteToChange, which compares the revision the caller last saw with the current one, and then add
 * another. No revision is altered or removed here, so the text from before a retraction can still
 * be read.
 */
import { randomUUID } from "node:crypto";
import { type GymCall, isDeskStaff, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { type MemberNote, memberNotes, type NoteRevision, noteRevisions } from "@/server/records/members/member-note";
import { staffAssignments } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

const LIST_MAX = 200;
const KEY = { field: "requestKey", reused: "idempotency key already used for a different request" } as const;

export const memberNotesFamily = family("memberNotes", {
  list: {
    run: ({ records }, { memberId, includeRetracted = false }) => {
      records.need(members, memberId, "member not found");
      // Counts on the store giving the oldest first, as currentRevision does.
      const newest = records.where(memberNotes, { memberId }).toReversed();
      // The note itself does not know that it is retracted, so its last revision is asked.
      // Filtering comes before the cut to LIST_MAX, or hidden notes would use up places.
      const shown = newest.filter(({ id }) => includeRetracted || !currentRevision(records, id).retracted);
      return { notes: shown.slice(0, LIST_MAX).map((note) => noteAnswer(records, note)) };
    },
  },

  revisions: {
    run: ({ records }, { memberId, noteId }) => {
      const note = noteOf(records, memberId, noteId);
      const newest = records.where(noteRevisions, { noteId: note.id }).toReversed();
      return { revisions: newest.slice(0, LIST_MAX).map((revision) => revisionAnswer(records, revision)) };
    },
  },

  create: {
    allow: mayWrite,
    key: KEY,
    run: ({ records, assignment, now }, { memberId, body, branchId = null, memberVisible = false }) => {
      records.need(members, memberId, "member not found");
      if (branchId !== null) records.need(branches, branchId, "branch not found");
      const note = records.put(memberNotes, { id: randomUUID(), memberId, branchId, createdByAssignmentId: assignment.id, createdAt: now });
      // Has to come before noteAnswer, which looks up the current revision and refuses with a 404
      // when there is none.
      addRevision({ records, assignment, now }, note, { body, memberVisible, retracted: false });
      return noteAnswer(records, note);
    },
  },

  revise: {
    allow: mayWrite,
    key: KEY,
    run: (call, { memberId, noteId, expectedRevisionId, body, memberVisible }) => {
      const { note, current } = noteToChange(call, { memberId, noteId, expectedRevisionId });
      // Only a value that is left out falls back to the current one; an explicit false hides the
      // note from the member.
      addRevision(call, note, { body, memberVisible: memberVisible ?? current.memberVisible, retracted: false });
      return noteAnswer(call.records, note);
    },
  },

  retract: {
    allow: isDeskStaff,
    key: KEY,
    run: (call, change) => {
      const { note, current } = noteToChange(call, change);
      // A retraction is one more revision with no text; the visibility is kept.
      addRevision(call, note, { body: null, memberVisible: current.memberVisible, retracted: true });
      return noteAnswer(call.records, note);
    },
  },
});

/**
 * Refuses with its own words when visibility is asked for, as a plain false carries no reason. It
 * sees the request and not the stored note; noteToChange guards notes that are already visible.
 */
function mayWrite(call: GymCall, { memberVisible }: { memberVisible?: boolean }): boolean {
  if (memberVisible && !isOwnerOrAdmin(call)) refuse(403, "member visibility requires owner or admin");
  return isDeskStaff(call);
}

/**
 * A note of another member gets the same 404 as one that does not exist.
 */
function noteOf(records: Records, memberId: string, noteId: string): MemberNote {
  const note = records.need(memberNotes, noteId, "note not found");
  return note.memberId === memberId ? note : refuse(404, "note not found");
}

type Change = { memberId: string; noteId: string; expectedRevisionId: string };

/**
 * The order decides which refusal is seen: rights, then a stale revision, then retraction. With
 * revisions A and B, a caller who expects A gets a 409, and one who expects B goes on unless B is
 * a retraction.
 */
function noteToChange(call: GymCall, { memberId, noteId, expectedRevisionId }: Change) {
  const note = noteOf(call.records, memberId, noteId);
  const current = currentRevision(call.records, note.id);
  if (current.memberVisible && !isOwnerOrAdmin(call)) refuse(403, "member_visible_note_owner_admin_only");
  if (current.id !== expectedRevisionId) refuse(409, "note was changed by another edit");
  if (current.retracted) refuse(409, "note is already retracted");
  return { note, current };
}

type NewRevision = Pick<NoteRevision, "body" | "memberVisible" | "retracted">;

function addRevision({ records, assignment, now }: Pick<GymCall, "records" | "assignment" | "now">, note: MemberNote, revision: NewRevision): void {
  records.put(noteRevisions, { id: randomUUID(), noteId: note.id, ...revision, revisedByAssignmentId: assignment.id, createdAt: now });
}

function currentRevision(records: Records, noteId: string): NoteRevision {
  // The last one put counts as current, so revisions must stay in the order they were added.
  return records.where(noteRevisions, { noteId }).at(-1) ?? refuse(404, "note not found");
}

function noteAnswer(records: Records, note: MemberNote) {
  const createdByDisplayName = nameOf(records, note.createdByAssignmentId);
  return { ...note, createdByDisplayName, currentRevision: revisionAnswer(records, currentRevision(records, note.id)) };
}

function revisionAnswer(records: Records, { noteId: _, ...revision }: NoteRevision) {
  return { ...revision, revisedByDisplayName: nameOf(records, revision.revisedByAssignmentId) };
}

/**
 * Null stands for an assignment that is not found, so the note can still be shown.
 */
function nameOf(records: Records, assignmentId: string): string | null {
  const assignment = records.get(staffAssignments, assignmentId);
  return assignment ? staffName(records, assignment) : null;
}
