import { useEffect, useRef, useState } from "react";
import { noteChange, whenRead } from "@/api/saves";
import { announce } from "@/platform/page/announce";
import { useIsInFront } from "@/platform/page/in-front";
import { hasCome } from "./has-come";
import { readNow } from "./read-now";
import { failed, isUnclear, type SaveOutcome, type SaveStatus, succeeded, type UnclearSave } from "./send-attempt";
import { type SaveSubject, useSave } from "./use-save";
import { lookFirstCopy } from "./write-attempts";

type ToldSaveOptions<Facts> = SaveSubject & {
  /** What the save changes, as it was read last; null while it cannot be read. */
  facts: Facts | null;
  /** What a form would send now: what is said of an unclear save goes with the first change. */
  draft?: unknown;
  /** What whoever has left the form would have to type again after a problem. */
  typed?: string;
  /** Lets the panel around a form keep the form's sheet open meanwhile. */
  onBusyChange?: (busy: boolean) => void;
  /** Takes the sentence of a success, which otherwise stands here. Until the form has gone, it can't be sent again as it is. */
  onSaved?: (message: string) => void;
};

type RunOptions<Facts> = Partial<SaveSubject> & {
  /** Tells what is saved from all else that goes through the same hook: the id of a row, the name of an action. */
  subject?: string;
  /** Reads the facts. It is for what would be there twice if an unclear save were followed by a new one. */
  look?: () => Promise<Facts>;
  /** In place of that of the form. */
  typed?: string;
};

/** `before`: the facts at its first try. */
type Try<Facts> = { outcome: SaveOutcome<Facts>; draft: unknown; before: Facts | null };

/**
 * One save at a time, with what is said of its outcome: nothing while it runs, then what the work gives. Whoever has left the form
 * would enter an unclear save anew: it is looked for then, and told as one that may have been saved, whatever its sentence in the form.
 *
 * unclear → saved, as soon as the facts, which are read again by themselves, show it
 *         → an advice to look first, once the same request can't be sent any more; whoever sends all the same has it looked for
 * saved   → nothing more is said, once the facts have shown it and do so no more
 */
export function useToldSave<Facts = null>({ facts, draft, typed: typedInForm = "", onBusyChange, onSaved, ...form }: ToldSaveOptions<Facts>) {
  const { busy, save } = useSave(form);
  const isInFront = useIsInFront();
  /** The last one of each subject: what becomes of one says nothing of another. */
  const [tries, setTries] = useState<Readonly<Record<string, Try<Facts>>>>({});
  /** What is being saved, and then what something is said of; empty where nothing is. */
  const [subject, setSubject] = useState("");
  const newestDraft = useRef(draft);
  useEffect(() => {
    newestDraft.current = draft;
  }, [draft]);
  const isSaved = useRef(false);

  /** A save of a subject that may have been made, as long as the form holds what was sent. */
  const unclearOf = (name: string) => {
    const { outcome, draft: sent, before = null } = tries[name] ?? {};
    if (!outcome || !isUnclear(outcome) || !Object.is(sent, draft)) return null;
    return { outcome, before, isThere: hasCome(outcome.isThere, { before, newest: facts }) };
  };
  const last = busy ? undefined : tries[subject];
  const unclear = last ? unclearOf(subject) : null;
  const isThere = unclear?.isThere === true;
  const isHandedOn = last?.outcome.tone === "muted" && onSaved !== undefined;
  // What the server has refused is told also where the newest facts have changed the form.
  const isOutdated = last && isUnclear(last.outcome) && !last.outcome.kind && !unclear;
  const status: SaveOutcome<Facts> | null = !last || isHandedOn || isThere || isOutdated ? null : last.outcome;

  const show = (name: string, newest: Try<Facts>) => {
    setTries((held) => ({ ...held, [name]: newest }));
    setSubject(name);
  };
  const tell = (name: string, newest: Try<Facts>) => {
    const { message, tone } = newest.outcome;
    show(name, newest);
    isSaved.current = tone === "muted";
    if (!isSaved.current) return;
    onSaved?.(message);
    // The facts themselves show it, to those who see.
    if (!message) announce("Saved.");
  };
  useEffect(() => {
    if (isThere) tell(subject, { outcome: succeeded(unclear.outcome.settle(), unclear.outcome.isThere), draft, before: unclear.before });
  });
  /** The save that the facts have shown. Once they do so no more, somebody has changed it since. */
  const shown = useRef<SaveOutcome<Facts>>(undefined);
  useEffect(() => {
    if (!last || !status?.isThere || isUnclear(status) || facts === null) return;
    if (hasCome(status.isThere, { before: last.before, newest: facts })) shown.current = status;
    else if (shown.current === status) setSubject("");
  });
  useEffect(() => {
    if (!unclear?.outcome.heldUntil) return;
    const { outcome, before } = unclear;
    const runOut = () => show(subject, { outcome: { ...outcome, message: lookFirstCopy(outcome.message), heldUntil: null }, draft, before });
    const timer = setTimeout(runOut, unclear.outcome.heldUntil - Date.now());
    return () => clearTimeout(timer);
  });

  /** A work that gives null has sent nothing, and nothing is said of it. It hears whether an earlier try may have been saved. */
  const run = (
    work: (mayBeSaved: boolean) => Promise<SaveOutcome<Facts> | null>,
    { subject: name = "form", look, typed = typedInForm, ...ofSave }: RunOptions<Facts> = {},
  ) =>
    save(async () => {
      const held = unclearOf(name);
      const { outcome: earlier = null, before } = held && !held.isThere ? held : { before: facts };
      setSubject(name);
      onBusyChange?.(true);
      try {
        let outcome = (earlier && look && (await lookFor(earlier, { before, look }))) ?? (await work(earlier !== null));
        if (!outcome) setSubject("");
        if (!outcome) return null;
        // Only the server's refusal of the same request tells what became of the try before; that of another one may come of it.
        const isSettled = isUnclear(outcome) || outcome.tone === "muted" || (earlier && isHeld(earlier) && outcome.kind);
        if (earlier && !isSettled) outcome = { ...earlier, ...outcome };
        if (isUnclear(outcome) && look && !isInFront()) outcome = (await findSaved(outcome, { before, newest: await readNow(look) })) ?? outcome;
        // Whoever has typed on during the save must hear of it too, and lose nothing once the facts show what was sent.
        const isTypedOn = !Object.is(newestDraft.current, draft);
        tell(name, { outcome: isTypedOn && isUnclear(outcome) ? failed(lookFirstCopy(outcome.message)) : outcome, draft, before });
        if (outcome.tone === "muted") return null;
        return { message: outcome.message, kind: outcome.kind, typed, mayBeSaved: isUnclear(outcome), hasCome: () => isSaved.current };
      } finally {
        onBusyChange?.(false);
      }
    }, ofSave);

  return {
    busy: busy || isThere || (isHandedOn && Object.is(last?.draft, draft)),
    subject,
    status,
    run,
    /** Of something else that stands in the same line. */
    say: (message: string, tone: SaveStatus["tone"] = "muted") => show("said", { outcome: { message, tone }, draft, before: null }),
    clear: () => setSubject(""),
  };
}

const isHeld = ({ heldUntil }: UnclearSave<never>) => heldUntil !== null && Date.now() < heldUntil;

type Look<Facts> = { before: Facts | null; look: () => Promise<Facts> };

/** Null when the save may go out: as the same request, or because the last one is not there. */
async function lookFor<Facts>(unclear: UnclearSave<Facts>, { before, look }: Look<Facts>): Promise<SaveOutcome<Facts> | null> {
  if (isHeld(unclear)) return null;
  const newest = await readNow(look);
  if (newest === null) return { ...unclear, message: "The last try may have been saved and could not be looked for, so nothing was sent. Try again." };
  return findSaved(unclear, { before, newest });
}

/** The success of an unclear save that the newest facts show; else null. */
async function findSaved<Facts>(unclear: UnclearSave<Facts>, facts: { before: Facts | null; newest: Facts | null }): Promise<SaveOutcome<Facts> | null> {
  if (!hasCome(unclear.isThere, facts)) return null;
  // The screen itself has not read it yet.
  noteChange();
  await whenRead();
  return succeeded(unclear.settle(), unclear.isThere);
}
