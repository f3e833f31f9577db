import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { type Browser, type BrowserContext, chromium } from "@playwright/test";
import { moveDate } from "../scripts/move-date";

/** An ordinary Wednesday evening at the gym. */
const MOMENT = process.env.MOMENT ?? "2036-06-18T18:40:00+05:30";

const SESSION_MS = 30 * 86_400_000;

/** By how much the clocks of the present journey are moved. */
let movedBy = 0;

/** Here and on the server it is that moment again. */
export async function startAtMoment(server: ChildProcess): Promise<void> {
  moveDate(0);
  movedBy = Date.parse(MOMENT) - Date.now();
  if (!(movedBy > -SESSION_MS)) throw new Error(`MOMENT=${MOMENT} is no time, or so long ago that a browser takes a new session for an ended one.`);
  moveDate(movedBy);
  server.send(movedBy);
  await once(server, "message");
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
