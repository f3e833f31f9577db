import { useSyncExternalStore } from "react";

/** Above a tab bar of one row. */
const USUAL_DISTANCE = 64;
const BANNER_ROOM = 64;

let tabBarHeight = 0;
let pinnedBarHeight = 0;
let bannerShown = false;
const listeners = new Set<() => void>();

/** The tab bar tells its height without the safe area: large text gives it a second row. */
export function noteTabBarHeight(height: number): void {
  tabBarHeight = height;
  for (const listener of listeners) listener();
}

/** Likewise for a bar that a screen without tabs keeps at its end; 0 once it is gone. */
export function notePinnedBarHeight(height: number): void {
  pinnedBarHeight = height;
  for (const listener of listeners) listener();
}

/** The banner tells when it appears and when it is gone. */
export function noteBanner(shown: boolean): void {
  bannerShown = shown;
  for (const listener of listeners) listener();
}

/** How far above the safe area's end the banner stands clear of either bar. */
export function useBannerDistance(): number {
  return Math.max(USUAL_DISTANCE, useSyncExternalStore(subscribe, () => Math.max(tabBarHeight, pinnedBarHeight)) + 8);
}

/** What a scrolling screen leaves free at its end, so that the banner covers none of its controls. */
export function useBannerRoom(): number {
  return useSyncExternalStore(subscribe, () => bannerShown) ? BANNER_ROOM : 0;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
