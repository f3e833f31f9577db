import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { useRequestKey } from "@/data/saves/use-request-key";
import { useSave } from "@/data/saves/use-save";
import { isAmbiguousNoteFailure, noteFailureCopy } from "./note-rules";

type Notes = ApiClient["memberNotes"];
type NoteWrite = "create" | "revise" | "retract";
type Values<Write extends NoteWrite> = Omit<Parameters<Notes[Write]>[0], "requestKey">;

type NoteSave<Write extends NoteWrite> = {
  busy: boolean;
  /** Why the last one failed. */
  error: string;
  /** `onSaved` runs also when the form has been closed meanwhile. */
  send: (values: Values<Write>, onSaved: () => void) => void;
};

/**
 * Writes one note at a time. While the outcome is unknown the next press sends the same key, whatever was typed since.
 * `onRefused` runs after each refusal: somebody else may have changed the note.
 */
export function useNoteSave<Write extends NoteWrite>(businessId: string, write: Write, onRefused?: () => void): NoteSave<Write> {
  const { busy, save } = useSave();
  const { keyFor, settled } = useRequestKey(`member-note-${write}`);
  const [error, setError] = useState("");
  const send = (values: Values<Write>, onSaved: () => void) =>
    save(async () => {
      setError("");
      const requestKey = keyFor();
      try {
        const call = gymApi(businessId).memberNotes[write] as (input: object) => Promise<unknown>;
        await call({ ...values, requestKey });
      } catch (failure) {
        setError(noteFailureCopy(failure));
        if (isAmbiguousNoteFailure(failure)) return;
        settled();
        onRefused?.();
        return;
      }
      settled();
      onSaved();
    });
  return { busy, error, send };
}
