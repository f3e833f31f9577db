import { createContext, use, useLayoutEffect, useState, useSyncExternalStore } from "react";
import { tellsModalDismissal } from "./modal-dismissal";

/** Longer than a layer takes to leave the screen. */
const LEAVING_MS = 700;

export type Turns = ReturnType<typeof createTurns>;

/** The layers that stand, or want to stand, over the screens or over one other layer, in the order in which they came. */
function createTurns() {
  let entries: readonly { layer: object }[] = [];
  const listeners = new Set<() => void>();
  const change = (next: typeof entries) => {
    entries = next;
    for (const listener of listeners) listener();
  };
  return {
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    isFree: (layer: object) => entries.length === 0 || entries[0]!.layer === layer,
    enter(layer: object) {
      const entry = { layer };
      const leave = () => change(entries.filter((other) => other !== entry));
      change([...entries, entry]);
      // By then what comes in its place has entered.
      return () => queueMicrotask(() => (entries.length > 1 ? void setTimeout(leave, LEAVING_MS) : leave()));
    },
  };
}

const overScreens = createTurns();

/** Each layer gives its own to its content. */
export const LayerTurns = createContext(overScreens);

/**
 * iPhones show one layer at a time over the screens, and one over each layer. What comes while another is there, or still leaving,
 * they would leave out for good: it waits for its turn.
 */
export function useTurn(isVisible: boolean): { mayShow: boolean; isOverAnother: boolean; above: Turns } {
  const turns = use(LayerTurns);
  const [above] = useState(createTurns);
  useLayoutEffect(() => (isVisible && tellsModalDismissal ? turns.enter(above) : undefined), [isVisible, turns, above]);
  const mayShow = useSyncExternalStore(turns.subscribe, () => !isVisible || turns.isFree(above));
  return { mayShow, isOverAnother: turns !== overScreens, above };
}
