import { createContext, use, useCallback, useEffect, useRef } from "react";
import { countSaved } from "@/api/saves";
import { useLatest } from "@/ui/loading/latest";

/** Says of one control whether it still holds what somebody has entered. */
type Entry = () => boolean;

/** What is entered on a screen and not saved yet. Its controls keep it by themselves. */
export const ScreenEntries = createContext<Set<Entry> | null>(null);

type Control = {
  /** As while its form is being saved: what was entered before a save that succeeds meanwhile is none any more. */
  isLocked: boolean;
  /** Back at the text with which it began, a field holds nothing. Without one, a control holds something from its first change on. */
  text?: string;
};

/** Gives what a control calls right before each change that somebody makes. */
export function useEntry({ isLocked, text }: Control): () => void {
  const entries = use(ScreenEntries);
  const latest = useLatest(text);
  const entry = useRef<Entry | null>(null);
  const drop = useCallback(() => {
    if (entry.current) entries?.delete(entry.current);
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
    entry.current = () => before === undefined || latest.current !== before;
    entries.add(entry.current);
  };
}
