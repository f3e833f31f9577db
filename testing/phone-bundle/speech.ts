import { setInterval } from "node:timers";
import { readNews } from "./screen";

/** What the application lets a screen reader say. */
const spoken: string[] = [];

export const speak = (text: string): void => void spoken.push(text);

export const hasSpoken = (text: string): boolean => spoken.some((said) => said.includes(text));

export const LOOK_MS = 100;
/** Looks, not time: on a busy machine one long pause could end before what is due within it. */
const ENOUGH_LOOKS = 20;

let isAwaited = false;

/** Whether something that has come into view may still be spoken. */
export const isToBeHeard = () => isAwaited;

/** Tells of each text that came into view by itself, stayed there, and was not heard, or was heard twice. */
export function listen(platform: "android" | "ios", tell: (failure: string) => void): void {
  /** How often each was met so far, without a break; no number for what was out of sight meanwhile. */
  let met = new Map<string, number>();
  setInterval(() => {
    const meetings = new Map<string, number>();
    isAwaited = false;
    for (const { tag, text, isInSight, isRegion } of readNews()) {
      const key = `${tag} ${text}`;
      const looks = isInSight ? (met.get(key) ?? 0) + 1 : Number.NaN;
      meetings.set(key, looks);
      // Android reads a view that is marked so by itself; on iPhones, and to a text on both, the mark does nothing.
      const isReadBySystem = isRegion && platform === "android";
      const isSpoken = isReadBySystem ? spoken.some((said) => text.includes(said)) : hasSpoken(text);
      if (looks < ENOUGH_LOOKS && (isReadBySystem || !isSpoken)) isAwaited = true;
      if (looks === ENOUGH_LOOKS && isSpoken === isReadBySystem)
        tell(`"${text}" ${isReadBySystem ? "is read out twice" : "comes without a word to a screen reader"}.`);
    }
    met = meetings;
  }, LOOK_MS);
}
