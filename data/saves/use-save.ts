import { useCallback, useEffect, useRef, useState } from "react";
import { getStaffShift, whenStaffKnown } from "@/api/session-epoch";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useIsInFront } from "@/platform/page/in-front";
import { countSave } from "./saves-under-way";
import { useOneAtATime } from "./use-one-at-a-time";
import { ambiguousSaveCopy, lookFirstCopy, sessionEndedCopy } from "./write-attempts";

/**
 * Why something was not saved, or that nobody knows whether it was. Whoever has left the form also hears what went with it, `typed`, and
 * of a save that `mayBeSaved` only that, whatever the message advises in the form, and nothing once it `hasCome` to be there. `kind` is
 * why the server refused it: after "unauthorized" they have signed in again, and hear that the session had ended.
 */
export type SaveProblem = string | { message: string; kind?: string; typed?: string; mayBeSaved?: boolean; hasCome?: () => boolean };

/** What is done, and to whom or what: "Edit member", "Asha Rao". */
export type SaveSubject = { title: string; about?: string };

type SaveOptions = SaveSubject & {
  /** What it sends is on this phone already, and counts there as unsent. */
  isKept?: boolean;
};

type Save = {
  busy: boolean;
  /** How the last save ended, unless well; empty from the next one on. */
  problem: string;
  forgetProblem: () => void;
  /** The work gives what staff must hear of its end: null when all went well, or when a field says what is wrong. */
  save: (work: () => Promise<SaveProblem | null>, subject?: Partial<SaveSubject>) => void;
};

/**
 * One save at a time. Whoever has left the form by its end would take it for done, so that a dialog tells the problem then, and names
 * the subject: that of the form, or of one of its saves.
 */
export function useSave({ title, about = "", isKept = false }: SaveOptions): Save {
  const { busy, run } = useOneAtATime();
  const [problem, setProblem] = useState("");
  const subject = useRef({ title, about });
  const isInFront = useIsInFront();
  useEffect(() => {
    subject.current = { title, about };
  }, [title, about]);
  const save = useCallback(
    (work: () => Promise<SaveProblem | null>, ofSave?: Partial<SaveSubject>) =>
      run(async () => {
        const ofForm = subject.current;
        const shift = getStaffShift();
        setProblem("");
        const end = await (isKept ? work() : countSave(work()));
        if (!end) return;
        // The form may stand there for another member by now.
        const isOpen = () => subject.current.about === ofForm.about;
        if (isOpen()) setProblem(typeof end === "string" ? end : end.message);
        void tellProblem({ ...ofForm, ...ofSave, shift }, end, () => isOpen() && isInFront());
      }),
    [run, isInFront, isKept],
  );
  return { busy, problem, forgetProblem: useCallback(() => setProblem(""), []), save };
}

/**
 * For whoever can't read it in the form: a dialog, wherever they are by now. What somebody has typed in an earlier shift is for nobody
 * else to read.
 */
export async function tellProblem({ title, about, shift }: SaveSubject & { shift: number }, problem: SaveProblem, isRead = () => false): Promise<void> {
  const { message, kind, typed = "", mayBeSaved, hasCome }: Exclude<SaveProblem, string> = typeof problem === "string" ? { message: problem } : problem;
  // The newest data may take the form away, and with it what it says: they are drawn by then.
  if (isRead()) await new Promise((resolve) => setTimeout(resolve, 0));
  if (isRead() || hasCome?.()) return;
  await whenStaffKnown();
  if (shift !== getStaffShift()) return;
  const told = mayBeSaved ? ambiguousSaveCopy : kind === "unauthorized" ? sessionEndedCopy : message;
  const text = [about ? `${about}: ${told}` : told, typed].filter(Boolean).join("\n\n");
  // What is entered anew may go out as another request.
  await confirmDialog({ title, message: lookFirstCopy(text), confirmLabel: "OK" });
}
