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

/** `before`: the facts at the first try of an unclear save. */
type Try<Facts, Outcome = SaveOutcome<Facts>> = { subject: string; outcome: Outcome; draft?: unknown; before: Facts | null };

/**
 * One save at a time, with what is said of its outcome: nothing while it runs, then what the work gives. Whoever has left the form
 * would enter an unclear save anew: it is looked for then, and told as one that may have been saved, whatever its sentence in the form.
 *
 * unclear → saved, as soon as the facts, which are read again by themselves, show it
 *         → an advice to look first, once the same request can't be sent any more; whoever sends all the same has it looked for
 */
export function useToldSave<Facts = null>({ facts, draft, typed: typedInForm = "", onBusyChange, onSaved, ...form }: ToldSaveOptions<Facts>) {
  const { busy, save } = useSave(form);
  const isInFront = useIsInFront();
  const [subject, setSubject] = useState("");
  const [last, setLast] = useState<Try<Facts> | null>(null);
  /** The last try of each subject that nobody has answered, whatever has become of others since. */
  const unclearTries = useRef(new Map<string, Try<Facts, UnclearSave<Facts>>>());
  const newestDraft = useRef(draft);
  useEffect(() => {
    newestDraft.current = draft;
  }, [draft]);
  const isOfDraft = last !== null && Object.is(last.draft, draft);
  const unclear = isOfDraft && isUnclear(last.outcome) ? last.outcome : null;
  const isThere = unclear !== null && hasCome(unclear.isThere, { before: last?.before ?? null, newest: facts });
  const isHandedOn = last !== null && last.outcome.tone === "muted" && onSaved !== undefined;
  const status: SaveStatus | null = !last || isHandedOn || isThere || (isUnclear(last.outcome) && !unclear) ? null : last.outcome;

  const tell = (newest: Try<Facts>) => {
    const { outcome } = newest;
    setLast(newest);
    if (outcome.tone !== "muted") return;
    onSaved?.(outcome.message);
    // The facts themselves show it, to those who see.
    if (!outcome.message) announce("Saved.");
  };
  useEffect(() => {
    if (!last || !isThere) return;
    unclearTries.current.delete(last.subject);
    tell({ ...last, outcome: succeeded(unclear.settle()) });
  });
  useEffect(() => {
    if (!unclear?.heldUntil) return;
    const runOut = () => setLast((held) => held && { ...held, outcome: { ...unclear, message: lookFirstCopy(unclear.message), heldUntil: null } });
    const timer = setTimeout(runOut, unclear.heldUntil - Date.now());
    return () => clearTimeout(timer);
  }, [unclear]);

  const earlierTry = (name: string) => {
    const earlier = unclearTries.current.get(name);
    const isOpen = earlier && Object.is(earlier.draft, draft) && !hasCome(earlier.outcome.isThere, { before: earlier.before, newest: facts });
    return isOpen ? earlier : null;
  };

  /** A work that gives null has sent nothing, and nothing is said of it. It hears whether an earlier try may have been saved. */
  const run = (
    work: (mayBeSaved: boolean) => Promise<SaveOutcome<Facts> | null>,
    { subject: name = "", look, typed = typedInForm, ...ofSave }: RunOptions<Facts> = {},
  ) =>
    save(async () => {
      const earlier = earlierTry(name);
      const before = earlier ? earlier.before : facts;
      setSubject(name);
      onBusyChange?.(true);
      setLast(null);
      try {
        let outcome = (earlier && look && (await lookFor(earlier.outcome, { before, look }))) ?? (await work(earlier !== null));
        if (!outcome) return null;
        // Without a request key a refusal says nothing of the try before, which may be why.
        if (earlier && !isHeld(earlier.outcome) && outcome.tone === "danger" && !isUnclear(outcome)) outcome = { ...earlier.outcome, ...outcome };
        if (isUnclear(outcome) && look && !isInFront()) outcome = (await findSaved(outcome, { before, newest: await readNow(look) })) ?? outcome;
        if (isUnclear(outcome)) unclearTries.current.set(name, { subject: name, outcome, draft, before });
        else unclearTries.current.delete(name);
        // Whoever has typed on during the save must hear of it too, and lose nothing once the facts show what was sent.
        const isTypedOn = !Object.is(newestDraft.current, draft);
        tell({ subject: name, outcome: isTypedOn && isUnclear(outcome) ? failed(lookFirstCopy(outcome.message)) : outcome, draft, before });
        if (outcome.tone === "muted") return null;
        const mayBeSaved = isUnclear(outcome);
        return { message: outcome.message, kind: outcome.kind, typed, mayBeSaved, hasCome: () => mayBeSaved && !unclearTries.current.has(name) };
      } finally {
        onBusyChange?.(false);
      }
    }, ofSave);

  return {
    busy: busy || isThere || (isHandedOn && isOfDraft),
    /** That of the newest save, also when it has ended. */
    subject,
    status,
    run,
    /** Of something else that stands in the same line. */
    say: (message: string, tone: SaveStatus["tone"] = "muted") => setLast({ subject: "", outcome: { message, tone }, before: null }),
    clear: () => setLast(null),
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
async function findSaved<Facts>(unclear: UnclearSave<Facts>, facts: { before: Facts | null; newest: Facts | null }): Promise<SaveStatus | null> {
  if (!hasCome(unclear.isThere, facts)) return null;
  // The screen itself has not read it yet.
  noteChange();
  await whenRead();
  return succeeded(unclear.settle());
}
