import { useEffect, useState } from "react";
import { subscribeForeground } from "@/platform/device/application-state";

const MINUTE_MS = 60_000;

/** Calls the listener now and then, and when the application comes to the front: timers rest while a phone sleeps. */
export function subscribeClock(listener: () => void, everyMs = MINUTE_MS): () => void {
  const timer = setInterval(listener, everyMs);
  const stopWatchingFront = subscribeForeground(listener);
  return () => {
    clearInterval(timer);
    stopWatchingFront();
  };
}

/** The time for what is drawn. Whatever reads the clock itself while drawing is remembered, and stays for days. */
export function useNow(everyMs?: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => subscribeClock(() => setNow(Date.now()), everyMs), [everyMs]);
  return now;
}
