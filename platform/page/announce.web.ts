/** A region that has only just appeared is not listened to yet, and one text must not swallow the next. */
const SPEAK_AFTER_MS = 100;
const FORGET_AFTER_MS = 2_000;

const HIDDEN = "position:absolute;width:1px;height:1px;margin:-1px;overflow:hidden;clip-path:inset(50%);white-space:nowrap";

/** Lets a screen reader speak a text that nothing else on the screen announces. */
export function announce(text: string): void {
  const regions = [document.body, ...document.querySelectorAll("dialog:modal")].map(regionIn);
  const spoken = document.createElement("p");
  spoken.textContent = text;
  // An open dialog silences the page around it; one that has closed meanwhile is still drawn for a moment, and would be heard as well.
  const isHeard = ({ parentElement }: Element) => parentElement === document.body || parentElement?.matches(":modal");
  setTimeout(() => regions.findLast(isHeard)?.append(spoken), SPEAK_AFTER_MS);
  setTimeout(() => spoken.remove(), FORGET_AFTER_MS);
}

function regionIn(holder: Element): Element {
  const known = holder.querySelector(":scope > [data-announcer]");
  if (known) return known;
  const region = document.createElement("div");
  region.dataset.announcer = "";
  region.setAttribute("aria-live", "polite");
  region.style.cssText = HIDDEN;
  holder.append(region);
  return region;
}
