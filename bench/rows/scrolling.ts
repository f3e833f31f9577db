/*
 * Scrolls the long member list of the gallery build by a fixed distance in each frame and gives
 * the page's work per frame, next to the work of drawing plain rows. Each sample opens a new page,
 * so the list starts from the top. The scroll function runs inside the page and throws if rows are
 * missing or the distance is wrong, so a list that skips work cannot pass as a quick one.
 */
import { type Browser, type BrowserContext, chromium } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import { pageWork } from "../page-work";
import { drawPlainRows } from "../plain-rows";
import type { BenchRow } from "../row";
import { serveFolder } from "../serve-folder";

const FRAMES = 400;
/** At sixty frames a second more than fifty members a second. */
const PIXELS_A_FRAME = 64;

let served: Awaited<ReturnType<typeof serveFolder>>;
let browser: Browser;
let context: BrowserContext;

/** A quick thumb moves through the list. */
export const row: BenchRow = {
  name: "scrolling",
  compares: "the page's work for each frame of a moving list of 10,000 members, against eighteen rows drawn plainly by React",
  unit: "ms",
  limit: 1.45,
  prepare: async () => {
    served = await serveFolder(ensureWebBuild({ withGallery: true, outputName: "web-with-gallery" }));
    browser = await chromium.launch({ executablePath: await findBrowser() });
    context = await browser.newContext({ viewport: { width: 360, height: 640 } });
    // The script runner wraps named functions in a helper that the page does not have.
    await context.addInitScript("globalThis.__name = (named) => named");
  },
  ours: async () => {
    const page = await context.newPage();
    try {
      await page.goto(`${served.origin}/kit?list=long`);
      await page.getByText("M-00003").waitFor();
      await page.waitForLoadState("networkidle");
      // The work of the whole run is shared out over its 400 frames.
      return { value: (await pageWork(page, () => page.evaluate(scroll, { frames: FRAMES, pixels: PIXELS_A_FRAME }))) / FRAMES };
    } finally {
      await page.close();
    }
  },
  reference: async () => ({ value: await drawPlainRows(context) }),
  finish: async () => {
    await browser.close();
    served.close();
  },
};

/**
 * Playwright sends this function to the page as source text, so it cannot see the constants above
 * and gets them as an argument.
 */
async function scroll({ frames, pixels }: { frames: number; pixels: number }): Promise<void> {
  // The list is recognised by its shape: its content is more than 100 times as high as its visible
  // part.
  const list = Array.from(document.querySelectorAll("*")).find(({ scrollHeight, clientHeight }) => clientHeight > 0 && scrollHeight > 100 * clientHeight)!;
  const hasRowAt = (y: number) => document.elementFromPoint(100, y)?.closest('[role="button"]');
  for (let frame = 1; frame <= frames; frame += 1) {
    list.scrollTop += pixels;
    await new Promise(requestAnimationFrame);
    // Looking at every frame would be most of the work.
    if (frame % 10 === 0 && ![5, 320, 635].every(hasRowAt)) throw new Error(`The list was blank after ${frame} frames.`);
  }
  // 400 frames of 64 pixels make 25,600. A list that ended early or moved by itself would give
  // another number.
  if (list.scrollTop !== frames * pixels) throw new Error(`The list moved by ${list.scrollTop} pixels only.`);
}
