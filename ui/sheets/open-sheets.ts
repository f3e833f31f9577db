import { useEffect, useSyncExternalStore } from "react";

let open = 0;
const listeners = new Set<() => void>();

/** Whether a sheet stands above any screen. */
export function isSheetOpen(): boolean {
  return open > 0;
}

/** Hears when the last open sheet has closed; gives the function that ends it. */
export function subscribeSheetsClosed(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The same for what must not change below an open sheet: it is drawn anew once the last one has closed. */
export function useIsSheetOpen(): boolean {
  return useSyncExternalStore(subscribeSheetsClosed, isSheetOpen);
}

export function useOpenSheet(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    open += 1;
    return () => {
      open -= 1;
      // What goes with the sheet is still there at this moment.
      queueMicrotask(() => {
        if (open === 0) for (const listener of listeners) listener();
      });
    };
  }, [isOpen]);
}
