import { createContext, type RefObject, use, useCallback, useEffect, useRef } from "react";
import type { HostInstance } from "react-native";
import { countSaved } from "@/api/saves";
import { useReveal } from "@/ui/blocks/pinned-bar";
import { useLatest } from "@/ui/loading/latest";

export type Entry = {
  /** Whether its control still holds what somebody has entered. */
  isHeld: () => boolean;
  /** Brings the control into view. */
  show: () => void;
};

/** What is entered on a screen and not saved yet. Its controls keep it by themselves. Null around those that change only what is shown. */
export const ScreenEntries = createContext<Set<Entry> | null>(new Set());

/** The same of all screens. */
const everywhere = new Set<Entry>();

/** Whether anything entered is not saved yet: on any of the open screens, or on the one with these `ScreenEntries`. */
export function isSomethingEntered(entries: ReadonlySet<Entry> | null = everywhere): boolean {
  return [...(entries ?? [])].some(({ isHeld }) => isHeld());
}

type Control = {
  /** As while its form is being saved: what was entered before a save that succeeds meanwhile is none any more. */
  isLocked: boolean;
  /** Back at the value with which it began, a control holds nothing. */
  value: string | boolean;
  view: RefObject<HostInstance | null>;
};

/** Gives what a control calls right before each change that somebody makes. */
export function useEntry({ isLocked, value, view }: Control): () => void {
  const entries = use(ScreenEntries);
  const latest = useLatest(value);
  const reveal = useReveal();
  const entry = useRef<Entry | null>(null);
  const drop = useCallback(() => {
    if (entry.current) {
      entries?.delete(entry.current);
      everywhere.delete(entry.current);
    }
    entry.current = null;
  }, [entries]);
  useEffect(() => drop, [drop]);
  useEffect(() => {
    if (!isLocked) return;
    const before = countSaved();
    return () => {
      if (countSaved() > before) drop();
    };
  }, [isLocked, drop]);
  return () => {
    if (!entries || entry.current) return;
    const before = latest.current;
    entry.current = { isHeld: () => latest.current !== before, show: () => reveal(view.current) };
    entries.add(entry.current);
    everywhere.add(entry.current);
  };
}
