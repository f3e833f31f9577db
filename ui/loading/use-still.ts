import { useCallback, useEffect, useRef, useState } from "react";
import { useLatest } from "./latest";

/** A browser tells of a tap a little after the finger has gone. */
const TAP_MS = 100;
/** A finger whose end nobody heard of holds nothing for longer. */
const LONGEST_PRESS_MS = 3000;

/**
 * Keeps rows as they were from the moment at which a finger touches one of them until its tap has arrived: a list that changes
 * under the finger would open another row, or none.
 */
export function useStill<Value>(value: Value): { still: Value; hold: () => void; release: () => void } {
  const [held, setHeld] = useState<{ value: Value } | null>(null);
  const still = held ? held.value : value;
  const latest = useLatest(still);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const letGoIn = useCallback((ms: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setHeld(null), ms);
  }, []);
  useEffect(() => () => clearTimeout(timer.current), []);
  const hold = useCallback(() => {
    setHeld({ value: latest.current });
    letGoIn(LONGEST_PRESS_MS);
  }, [latest, letGoIn]);
  const release = useCallback(() => letGoIn(TAP_MS), [letGoIn]);
  return { still, hold, release };
}
