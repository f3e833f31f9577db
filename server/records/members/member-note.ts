/*
 * A note and its revisions are separate kinds of record, joined by noteId. The stored shapes leave
 * out display names and the current revision, so whoever tells a note has to look these up.
 */
import type { InferOutput } from "valibot";
import type { memberNoteOutput, memberNoteRevisionOutput } from "@/contracts/members/member-notes";
import { recordKind } from "@/server/store/record-kind";

export type MemberNote = Omit<InferOutput<typeof memberNoteOutput>, "createdByDisplayName" | "currentRevision">;

/** Notes are never changed in place; the latest revision holds. */
export type NoteRevision = Omit<InferOutput<typeof memberNoteRevisionOutput>, "revisedByDisplayName"> & { noteId: string };

export const memberNotes = recordKind<MemberNote>("memberNotes", { indexes: ["memberId"] });
export const noteRevisions = recordKind<NoteRevision>("noteRevisions", { indexes: ["noteId"] });
