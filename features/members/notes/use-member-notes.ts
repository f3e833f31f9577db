import { use, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import type { MemberNote } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { isSomethingEntered, ScreenEntries } from "@/ui/forms/screen-entries";
import { useLiveRun } from "@/ui/loading/use-live-run";
import { noteReadFailureCopy, withNote } from "./note-rules";

export type NoteListState =
  { status: "loading" } | { status: "ready"; notes: readonly MemberNote[] } | { status: "denied" } | { status: "failed"; message: string };

type NotesOf = {
  businessId: string;
  memberId: string;
  online: boolean;
  /** The notes that were read with the rest of the record: without the retracted ones there is nothing more to ask for. */
  known?: readonly MemberNote[] | null;
};

const LOADING = { status: "loading" } as const;

/** A member's notes by the server, the newest first. */
export function useMemberNotes({ businessId, memberId, online, known }: NotesOf) {
  const [includeRetracted, setIncludeRetracted] = useState(false);
  const isKnown = Boolean(known) && !includeRetracted;
  const mustAsk = online && !isKnown;
  const entries = use(ScreenEntries);
  const { result, reload, amend } = useLiveRun<NoteListState>(
    async () => (mustAsk ? readNotes(businessId, { memberId, includeRetracted }, () => isSomethingEntered(entries)) : LOADING),
    [businessId, memberId, includeRetracted, mustAsk],
    LOADING,
    { isNoAnswer: ({ status }) => status === "failed" },
  );
  const { amend: amendRecord } = use(OpenRecord);
  /** Takes over a note as the server has just answered it. */
  const take = (note: MemberNote) => {
    amendRecord((record) => ({ ...record, notes: record.notes && withNote(record.notes, note) }));
    amend((held) => (held.status === "ready" ? { ...held, notes: withNote(held.notes, note, includeRetracted) } : held));
  };
  const list: NoteListState = known && isKnown ? { status: "ready", notes: known } : result;
  return { list, take, includeRetracted, toggleRetracted: () => setIncludeRetracted((included) => !included), reload };
}

async function readNotes(businessId: string, query: { memberId: string; includeRetracted: boolean }, isSomethingTyped: () => boolean): Promise<NoteListState> {
  try {
    const { notes } = await gymApi(businessId).memberNotes.list(query);
    return { status: "ready", notes };
  } catch (error) {
    // With the panel would go what somebody is typing there: it then stays until that is saved or given up.
    const mayLeave = readFailure(error).kind === "forbidden" && !isSomethingTyped();
    return mayLeave ? { status: "denied" } : { status: "failed", message: noteReadFailureCopy(error) };
  }
}
