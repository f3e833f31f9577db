import { setTimeout } from "node:timers";
import { isAsking } from "./network";
import type { startPhone } from "./phone";
import { countDrawings, goBack, lostWords, press, readButtons, readPlace, readScreen, type, window } from "./screen";
import { isToBeHeard, LOOK_MS } from "./speech";

const PATIENCE_MS = 30_000;
/** A screen that draws nothing new for so long has all its answers. */
const COMPLETE_MS = 150;
const STEP_MS = 5;
/** No answer is waited for when only the window has changed. */
const SETTLED_MS = 40;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export async function until(what: string, is: () => unknown): Promise<void> {
  for (let waited = 0; !(await is()); waited += 25) {
    if (waited > PATIENCE_MS) throw new Error(`${what} never came. The screen says:\n${readScreen()}`);
    await pause(25);
  }
}

/** In short steps: on a busy machine one long pause could end before what is due within it. */
async function drawn(stillMs: number): Promise<void> {
  let before = -1;
  for (let still = 0; still < stillMs; still += STEP_MS) {
    await pause(STEP_MS);
    if (before !== countDrawings() || isAsking()) still = 0;
    before = countDrawings();
  }
}

const SMALLEST = { width: 320, height: 568, fontScale: 2 };
const COMMON = { width: 360, height: 640, fontScale: 2 };
/** All is pressed in the last one, where sheets have the least room. */
const WINDOWS = [COMMON, { ...COMMON, fontScale: 1.3 }, { ...COMMON, fontScale: 1 }, { ...SMALLEST, fontScale: 1 }, SMALLEST];

/** Rows of a list differ in names and numbers, and do the same; so do the buttons that explain a part of the screen. */
const kindOf = (name: string) => name.replace(/^About .*/, "About").replace(/\d/.test(name) ? /\b[A-Z]\w*|\d+/g : /(?<= )[A-Z]\w*/g, "");

/** Goes through the application as its user does; `tell` hears of every word that is lost, and where. */
export function createWalk(phone: ReturnType<typeof startPhone>, tell: (failure: string) => void) {
  const told = new Set<string>();
  /** Nobody can go on after these. */
  const pressed = new Set(["Sign out", "Sign out and use a different account"].map(kindOf));

  async function reads(place: string): Promise<void> {
    await drawn(SETTLED_MS);
    for (const { text, problem } of lostWords()) {
      const failure = `"${text}" ${problem}`;
      if (!told.has(failure)) tell(`${place}, ${window.width} wide, texts at ${window.fontScale * 100} %: ${failure}`);
      told.add(failure);
    }
  }

  /** Until all that has come into view had its time to be spoken. */
  async function listens(): Promise<void> {
    do await pause(2 * LOOK_MS);
    while (isToBeHeard());
  }

  /** What is typed in a sheet stands above the keyboard, with its buttons and what became of them. */
  async function readsTyping(place: string): Promise<void> {
    phone.turnKeyboard(true);
    await reads(place);
    phone.turnKeyboard(false);
  }

  async function inAllWindows(read: () => Promise<void>): Promise<void> {
    for (const held of WINDOWS) {
      phone.change(held);
      await read();
    }
  }

  async function goes(path: string): Promise<void> {
    phone.openLink(`tovrek:/${path}`);
    await drawn(COMPLETE_MS);
    if (readScreen().includes("Unmatched Route")) throw new Error(`There is no screen for ${path}.`);
  }

  /** Whether the place lies on the way back. */
  async function returns(place: number): Promise<boolean> {
    await until("The way back", async () => {
      if (readPlace().tag === place || !goBack()) return true;
      await drawn(SETTLED_MS);
    });
    return readPlace().tag === place;
  }

  /** The last one first: what a press brings is tried before the next section takes its place. */
  async function pressesAll(path: string): Promise<void> {
    for (;;) {
      const here = readPlace().tag;
      const name = readButtons().findLast((button) => !pressed.has(kindOf(button)));
      if (name === undefined) return;
      pressed.add(kindOf(name));
      await press(name);
      await reads(`${path}, "${name}"`);
      await listens();
      if (readPlace().isTyping) await readsTyping(`${path}, "${name}"`);
      if (!(await returns(here))) await goes(path);
    }
  }

  return {
    goes,
    hasPressed: (name: string) => pressed.has(kindOf(name)),
    readsTyping: (place: string) => inAllWindows(() => readsTyping(place)),

    /** Reads a screen, presses all that is there and leaves it. */
    async visits(path: string): Promise<void> {
      const before = readPlace().tag;
      await goes(path);
      // Its button comes with the first letter.
      await type("Search members", "Isha");
      await inAllWindows(() => reads(path));
      await listens();
      await pressesAll(path);
      await returns(before);
    },
  };
}
