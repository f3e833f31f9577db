import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { isRefusedAs, readFailure } from "@/api/read-failure";
import type { MemberNote } from "@/features/members/record/member-record";
import { useNewestRun } from "@/ui/loading/newest-run";
import { noteFailureCopy } from "./note-rules";

export type NoteListState =
  { status: "loading" } | { status: "ready"; notes: readonly MemberNote[] } | { status: "denied" } | { status: "failed"; message: string };

type NotesOf = {
  businessId: string;
  memberId: string;
  online: boolean;
  /** The notes that were read with the rest of the record: they stand there from the start and need no read of their own. */
  known?: readonly MemberNote[] | null;
};

const LOADING = { status: "loading" } as const;

/** A member's notes by the server, the newest first. Every new read draws all cards anew, so that none works on a note that is no more. */
export function useMemberNotes({ businessId, memberId, online, known }: NotesOf) {
  const [includeRetracted, setIncludeRetracted] = useState(false);
  const [reads, setReads] = useState(0);
  const start: NoteListState = online && known && reads === 0 && !includeRetracted ? { status: "ready", notes: known } : LOADING;
  const { result } = useNewestRun<NoteListState>(
    async () => (online && start === LOADING ? readNotes(businessId, { memberId, includeRetracted }) : start),
    [businessId, memberId, includeRetracted, reads, online],
    start,
  );
  return {
    list: result,
    includeRetracted,
    toggleRetracted: () => setIncludeRetracted((included) => !included),
    reload: () => setReads((count) => count + 1),
  };
}

async function readNotes(businessId: string, query: { memberId: string; includeRetracted: boolean }): Promise<NoteListState> {
  try {
    const { notes } = await gymApi(businessId).memberNotes.list(query);
    return { status: "ready", notes };
  } catch (error) {
    return isRefusedAs("FORBIDDEN", readFailure(error)) ? { status: "denied" } : { status: "failed", message: noteFailureCopy(error) };
  }
}
