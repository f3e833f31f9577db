import { useSyncExternalStore } from "react";

/** Above a tab bar of one row. */
const USUAL_DISTANCE = 64;
const BANNER_ROOM = 64;

let tabBarHeight = 0;
type PinnedBar = { height: number; isAboveTabs: boolean };
/** In the order in which they came: the newest is in front. */
const pinnedBars = new Map<string, PinnedBar>();
let bannerShown = false;
const listeners = new Set<() => void>();

/** The tab bar tells its height without the safe area: large text gives it a second row. */
export function noteTabBarHeight(height: number): void {
  tabBarHeight = height;
  for (const listener of listeners) listener();
}

/** Likewise for a bar that a screen keeps at its end, above the tab bar or without one; null once it is gone. */
export function notePinnedBar(id: string, bar: PinnedBar | null): void {
  if (bar) pinnedBars.set(id, bar);
  else pinnedBars.delete(id);
  for (const listener of listeners) listener();
}

/** The banner tells when it appears and when it is gone. */
export function noteBanner(shown: boolean): void {
  bannerShown = shown;
  for (const listener of listeners) listener();
}

/** How far above the safe area's end the banner stands clear of both bars. */
export function useBannerDistance(): number {
  return Math.max(USUAL_DISTANCE, useSyncExternalStore(subscribe, barsHeight) + 8);
}

function barsHeight(): number {
  const pinned = [...pinnedBars.values()].at(-1);
  return pinned ? Math.max(tabBarHeight, pinned.height + (pinned.isAboveTabs ? tabBarHeight : 0)) : tabBarHeight;
}

/** What a scrolling screen leaves free at its end, so that the banner covers none of its controls. */
export function useBannerRoom(): number {
  return useSyncExternalStore(subscribe, () => bannerShown) ? BANNER_ROOM : 0;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
