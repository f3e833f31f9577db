import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { whenRead } from "@/api/saves";
import type { ApiClient } from "@/api/staff-api";
import { tellSaved } from "@/data/saves/tell-saved";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { useRequestKey } from "@/data/saves/use-request-key";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { useLateRefusal } from "@/features/frame/use-late-refusal";
import { noteFailureCopy } from "./note-rules";

type Notes = ApiClient["memberNotes"];
type NoteWrite = "create" | "revise" | "retract";
type Values<Write extends NoteWrite> = Omit<Parameters<Notes[Write]>[0], "requestKey">;

type NoteSave<Write extends NoteWrite> = {
  busy: boolean;
  /** Why the last one failed. */
  error: string;
  /** It may have been written all the same. */
  isUnclear: boolean;
  /** `onSaved` runs also when the form has been closed meanwhile. */
  send: (values: Values<Write>, onSaved: () => void) => void;
  /** The unclear one has been found: the next press is a new write. */
  settle: () => void;
};

const NONE = { message: "", isUnclear: false };

/** Writes one note at a time. While the outcome is unknown the next press sends the same key, whatever was typed since. */
export function useNoteSave<Write extends NoteWrite>(businessId: string, write: Write): NoteSave<Write> {
  const { busy, run: save } = useOneAtATime();
  const { keyFor, settled } = useRequestKey(`member-note-${write}`);
  const [{ message, isUnclear }, setFailure] = useState(NONE);
  const tellWhoLeft = useLateRefusal("Note");
  const send = (values: Values<Write>, onSaved: () => void) =>
    save(async () => {
      setFailure(NONE);
      const requestKey = keyFor();
      try {
        const call = gymApi(businessId).memberNotes[write] as (input: object) => Promise<unknown>;
        await call({ ...values, requestKey });
      } catch (failure) {
        const mayBeWritten = classifyWriteFailure(failure) === "ambiguous";
        if (mayBeWritten) await whenRead();
        else settled();
        const reason = noteFailureCopy(failure);
        // With the text of the note, which has gone with its form.
        tellWhoLeft("body" in values ? `${reason}\n\n${values.body}` : reason);
        return setFailure({ message: reason, isUnclear: mayBeWritten });
      }
      settled();
      await tellSaved();
      onSaved();
    });
  const settle = () => {
    settled();
    setFailure(NONE);
  };
  return { busy, error: message, isUnclear, send, settle };
}
