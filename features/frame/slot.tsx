/*
 * Keeps content in a closure beside the listeners that wait for it. Filling stores the content and
 * then tells them, and the reading component draws it again.
 */
import { type ReactNode, useSyncExternalStore } from "react";

/** Content that changes without anything around its place being drawn anew. */
export type Slot = { fill: (content: ReactNode) => void; subscribe: (listener: () => void) => () => void; read: () => ReactNode };

export function createSlot(): Slot {
  let shown: ReactNode = null;
  const listeners = new Set<() => void>();
  return {
    fill(content) {
      // Stored before anybody is told, because a listener reads it back.
      shown = content;
      for (const tell of listeners) tell();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    read: () => shown,
  };
}

export function Filled({ slot }: { slot: Slot }): ReactNode {
  return useSyncExternalStore(slot.subscribe, slot.read);
}
