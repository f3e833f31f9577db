import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { type Browser, type BrowserContext, chromium, type Page } from "@playwright/test";
import { moveDate } from "../scripts/move-date";

/** An ordinary Wednesday evening at the gym. */
const MOMENT = process.env.MOMENT ?? "2036-06-18T18:40:00+05:30";

const MINUTE_MS = 60_000;
const DAY_MS = 1440 * MINUTE_MS;
/** The gym is in India. */
const AHEAD_OF_UTC_MS = 330 * MINUTE_MS;
const SESSION_MS = 30 * DAY_MS;

/** By how much the clocks of the present journey are moved. */
let movedBy = 0;

/** Here and on the server it is that moment again, or for a journey that needs the whole of a day the first minute after midnight. */
export async function startAtMoment(server: ChildProcess, { withinDay }: { withinDay: boolean }): Promise<void> {
  const moment = Date.parse(MOMENT);
  const tenToMidnight = moment - ((moment + AHEAD_OF_UTC_MS + 10 * MINUTE_MS) % DAY_MS);
  moveDate(0);
  movedBy = (withinDay ? Math.max(moment, tenToMidnight + 11 * MINUTE_MS) : moment) - Date.now();
  if (!(movedBy > -SESSION_MS)) throw new Error(`MOMENT=${MOMENT} is no time, or so long ago that a browser takes a new session for an ended one.`);
  moveDate(movedBy);
  server.send(movedBy);
  await once(server, "message");
}

/** On this page, which is not loaded anew, and for the journey it is a day later. The server's clock is set by its trial controls. */
export async function moveToNextDay(page: Page): Promise<void> {
  movedBy += DAY_MS;
  moveDate(movedBy);
  await page.evaluate(moveDate, movedBy);
}

type Open = (...input: unknown[]) => Promise<BrowserContext>;

/** From now on the pages of every browser tell the journey's time, also of those that a journey opens itself. */
export function movePages(browser: Browser): void {
  for (const [owner, name] of [
    [browser, "newContext"],
    [chromium, "launchPersistentContext"],
  ] as const) {
    const opener: Record<string, Open> = Object.getPrototypeOf(owner);
    const open = opener[name]!;
    opener[name] = async function (...input) {
      const context = await open.apply(this, input);
      await context.addInitScript(moveDate, movedBy);
      return context;
    };
  }
}
