import { recordKind } from "@/server/store/record-kind";

export type MemberNote = {
  id: string;
  memberId: string;
  /** Null speaks of the whole gym. */
  branchId: string | null;
  createdByAssignmentId: string;
  createdAt: string;
};

/** Notes are never changed in place; the latest revision holds. */
export type NoteRevision = {
  id: string;
  noteId: string;
  /** Null in the revision that retracts the note. */
  body: string | null;
  retracted: boolean;
  memberVisible: boolean;
  revisedByAssignmentId: string;
  createdAt: string;
};

export const memberNotes = recordKind<MemberNote>("memberNotes", { indexes: ["memberId"] });
export const noteRevisions = recordKind<NoteRevision>("noteRevisions", { indexes: ["noteId"] });
