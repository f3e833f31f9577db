import { use } from "react";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import type { IsThere } from "@/data/saves/has-come";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useRequestKey } from "@/data/saves/use-request-key";
import { useToldSave } from "@/data/saves/use-told-save";
import type { MemberNote } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { noteFailureCopy } from "./note-rules";

type Notes = ApiClient["memberNotes"];
type NoteWrite = "create" | "revise" | "retract";
type Values<Write extends NoteWrite> = Omit<Parameters<Notes[Write]>[0], "requestKey">;

/** The notes among which one is written or changed. */
export type NoteList = {
  /** The newest first; null while they cannot be read. */
  notes: readonly MemberNote[] | null;
  /** Takes over a note as the server has just answered it. */
  take: (note: MemberNote) => void;
};

type NoteSave<Write extends NoteWrite> = {
  businessId: string;
  write: Write;
  list: NoteList;
  /** What the form holds. */
  draft?: unknown;
  /** Runs also when the form has been closed meanwhile. */
  onSaved: () => void;
};

/** Writes one note at a time. While the outcome is unknown the next press sends the same key, whatever was typed since. */
export function useNoteSave<Write extends NoteWrite>({ businessId, write, list, draft, onSaved }: NoteSave<Write>) {
  const { memberName } = use(OpenRecord);
  const { keyFor, settled } = useRequestKey(`member-note-${write}`);
  const { busy, status, run } = useToldSave({ title: "Note", about: memberName, facts: list.notes, draft, onSaved });
  const send = (values: Values<Write> & { memberId: string }, isThere: IsThere<readonly MemberNote[]>) => {
    const ended = (message: string) => {
      settled();
      return message;
    };
    const call = async () => {
      const procedure = gymApi(businessId).memberNotes[write] as (input: object) => Promise<MemberNote>;
      return procedure({ ...values, requestKey: keyFor() });
    };
    const look = async () => (await gymApi(businessId).memberNotes.list({ memberId: values.memberId })).notes;
    run(
      () =>
        sendUnkeyed(call, {
          saved: () => ended(""),
          refused: (error) => ended(noteFailureCopy(error)),
          unclear: noteFailureCopy,
          isThere,
          amend: list.take,
        }),
      { look, typed: "body" in values ? String(values.body) : "" },
    );
  };
  return { busy, status, send };
}
