import { addPageStyle } from "./page-style";

/** Around what has no focus ring of its own: a part that scrolls by keys. */
const FOCUS_RING = ":where(:focus-visible) { outline: 2px solid light-dark(#0e7490, #3dd6ff); outline-offset: -2px; }";

/** Scroll bars, form parts, dialogs and focus rings of the browser follow the scheme that the application shows. */
export function showColorScheme(scheme: "light" | "dark", _followsPhone?: boolean): void {
  document.documentElement.style.colorScheme = scheme;
  addPageStyle("focus", FOCUS_RING);
}
