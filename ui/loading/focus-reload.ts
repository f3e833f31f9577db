import { useFocusEffect } from "expo-router";
import { useCallback, useRef } from "react";
import { useLatest } from "./latest";
import { subscribeNewDay } from "./new-day";

/** Reloads a section each time its screen is shown again, and at midnight; the first time is the section's own first load. */
export function useFocusReload(reload: () => unknown): void {
  const latest = useLatest(reload);
  useOnReturn(reload);
  useFocusEffect(useCallback(() => subscribeNewDay(() => latest.current()), [latest]));
}

/** The same for what must not happen under the hands of whoever works there. */
export function useOnReturn(reload: () => unknown): void {
  const latest = useLatest(reload);
  const shownBefore = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (shownBefore.current) latest.current();
      shownBefore.current = true;
    }, [latest]),
  );
}
