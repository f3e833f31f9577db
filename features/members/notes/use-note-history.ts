/*
 * Reads the versions of one note and gives them as a loading, ready or failed state.
 */
import { gymApi } from "@/api/gym-api";
import type { MemberNote } from "@/features/members/record/member-record";
import { useLiveRun } from "@/ui/loading/use-live-run";
import { noteReadFailureCopy } from "./note-rules";

export type NoteHistoryState =
  { status: "loading" } | { status: "ready"; revisions: readonly MemberNote["currentRevision"][] } | { status: "failed"; message: string };

const LOADING = { status: "loading" } as const;

/** All versions of one note, the newest first. */
export function useNoteHistory(businessId: string, memberId: string, noteId: string): NoteHistoryState {
  // Failures are caught and returned as a state with a sentence for reads, so the caller draws
  // them instead of handling an exception.
  const read = async (): Promise<NoteHistoryState> => {
    try {
      const { revisions } = await gymApi(businessId).memberNotes.revisions({ memberId, noteId });
      return { status: "ready", revisions };
    } catch (error) {
      return { status: "failed", message: noteReadFailureCopy(error) };
    }
  };
  // The three ids are the run's dependencies. A caught failure looks like an ordinary result, so
  // isNoAnswer marks it as none.
  return useLiveRun<NoteHistoryState>(read, [businessId, memberId, noteId], LOADING, { isNoAnswer: ({ status }) => status === "failed" }).result;
}
