import { useCallback, useState } from "react";
import { useHeld } from "@/ui/forms/use-held";

/** What stands in a form: `change` takes the fields that are other now. */
export function useEntries<Entries extends object>(first: Entries) {
  const [entries, setEntries] = useState(first);
  const change = useCallback((part: Partial<Entries>) => setEntries((before) => ({ ...before, ...part })), []);
  return { entries, change };
}

type EntriesOn<Facts> = {
  /** As the server says now. */
  newest: Facts;
  /** What exactly the entries are about: what was typed for one is never sent for another. */
  subjectOf?: (facts: Facts) => string | undefined;
  /** The last request was refused or given up: until something is entered the form goes on with the newest facts. */
  beginsAnew: boolean;
};

/** Entries about something that colleagues change too: as long as they stand there, the form keeps the facts with which it began. */
export function useEntriesOn<Facts, Entries extends object>(first: Entries, { newest, subjectOf = () => undefined, beginsAnew }: EntriesOn<Facts>) {
  const [initial] = useState(first);
  const [typed, setTyped] = useState({ subject: subjectOf(newest), entries: first });
  const isTyped = (Object.keys(initial) as (keyof Entries)[]).some((field) => typed.entries[field] !== initial[field]);
  const facts = useHeld(newest, isTyped && !beginsAnew);
  const subject = subjectOf(facts);
  const entriesOf = (held: typeof typed) => (held.subject === subject ? held.entries : initial);
  const change = (part: Partial<Entries>) => setTyped((before) => ({ subject, entries: { ...entriesOf(before), ...part } }));
  return { facts, entries: entriesOf(typed), change };
}
