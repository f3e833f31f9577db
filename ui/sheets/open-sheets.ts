import { useEffect, useSyncExternalStore } from "react";

let open = 0;
const listeners = new Set<() => void>();

/** For what must not change below an open sheet: it is drawn anew once the last one has closed. */
export function useIsSheetOpen(): boolean {
  return useSyncExternalStore(subscribeSheetsClosed, () => open > 0);
}

function subscribeSheetsClosed(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function useOpenSheet(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    open += 1;
    return () => {
      open -= 1;
      if (open === 0) for (const listener of listeners) listener();
    };
  }, [isOpen]);
}
