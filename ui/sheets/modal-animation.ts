import { useSyncExternalStore } from "react";
import { AccessibilityInfo } from "react-native";

let isReduced: boolean | undefined;
const listeners = new Set<() => void>();

/** How a sheet comes in: as asked, or without movement for people who prefer that. */
export function useModalAnimation(animation: "slide" | "fade"): "slide" | "fade" | "none" {
  return useSyncExternalStore(subscribe, () => isReduced) ? "none" : animation;
}

/** Asks the platform once for all sheets: of several subscriptions a browser gives up the last one alone. */
function subscribe(listener: () => void): () => void {
  if (isReduced === undefined) {
    isReduced = false;
    AccessibilityInfo.isReduceMotionEnabled().then(show, () => undefined);
    AccessibilityInfo.addEventListener("reduceMotionChanged", show);
  }
  listeners.add(listener);
  return () => listeners.delete(listener);
}

function show(reduced: boolean): void {
  isReduced = reduced;
  for (const listener of listeners) listener();
}
