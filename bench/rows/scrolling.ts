import { type Browser, chromium, type Page } from "@playwright/test";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import type { BenchRow, Sample } from "../row";
import { serveFolder } from "../serve-folder";

const SECONDS = 10;
/** More than fifty members a second. */
const PIXELS_PER_SECOND = 4000;
/** A phone's processor against this machine's. */
const SLOWDOWN = 3;
const LONG_FRAME_MS = 20;

let served: Awaited<ReturnType<typeof serveFolder>>;
let browser: Browser;

/** A quick thumb moves through the list; the page counts the frames that come late. */
export const row: BenchRow = {
  name: "scrolling",
  compares: "frames over 20 ms in ten seconds of a list of 10,000 members, against the platform's own list",
  unit: "frames",
  limit: 0.5,
  rounds: 3,
  prepare: async () => {
    served = await serveFolder(ensureWebBuild({ withGallery: true, outputName: "web-with-gallery" }));
    browser = await chromium.launch({ executablePath: await findBrowser() });
  },
  ours: async () => {
    const { longFrames, blankScreens } = await scroll("ours");
    if (blankScreens > 0) throw new Error(`The list was blank ${blankScreens} times while it scrolled.`);
    return { value: longFrames };
  },
  reference: async (): Promise<Sample> => ({ value: (await scroll("plain")).longFrames }),
  finish: async () => {
    await browser.close();
    served.close();
  },
};

async function scroll(list: "ours" | "plain"): Promise<{ longFrames: number; blankScreens: number }> {
  const context = await browser.newContext({ viewport: { width: 360, height: 640 } });
  try {
    // The script runner wraps named functions in a helper that the page does not have.
    await context.addInitScript("globalThis.__name = (named) => named");
    const page = await context.newPage();
    await page.goto(`${served.origin}/kit?list=${list}`);
    await page.getByText("M-00003").waitFor();
    await page.waitForTimeout(500);
    const devtools = await context.newCDPSession(page);
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    const readFrames = await watchFrames(page);
    await devtools.send("Input.synthesizeScrollGesture", {
      x: 180,
      y: 320,
      yDistance: -PIXELS_PER_SECOND * SECONDS,
      speed: PIXELS_PER_SECOND,
      gestureSourceType: "mouse",
    });
    const { scrolled, ...counts } = await readFrames();
    if (scrolled < (PIXELS_PER_SECOND * SECONDS) / 4) throw new Error(`The list moved by ${scrolled} pixels only.`);
    return counts;
  } finally {
    await context.close();
  }
}

type Frames = { longFrames: number; blankScreens: number; scrolled: number };

/** Starts counting; the answer ends it. */
async function watchFrames(page: Page): Promise<() => Promise<Frames>> {
  const counter = await page.evaluateHandle((longFrame) => {
    const counts = { longFrames: 0, blankScreens: 0, watching: true };
    const hasRowAt = (y: number) => document.elementFromPoint(100, y)?.closest('[role="button"]');
    let frames = 0;
    let previous = performance.now();
    const count = (now: number) => {
      if (!counts.watching) return;
      if (now - previous > longFrame) counts.longFrames += 1;
      previous = now;
      frames += 1;
      // Looking at every frame would slow both lists down.
      if (frames % 10 === 0 && ![40, 320, 600].every(hasRowAt)) counts.blankScreens += 1;
      requestAnimationFrame(count);
    };
    requestAnimationFrame(count);
    return counts;
  }, LONG_FRAME_MS);
  return () =>
    counter.evaluate((counts) => {
      counts.watching = false;
      const scrolled = Math.max(...Array.from(document.querySelectorAll("*"), (element) => element.scrollTop));
      return { longFrames: counts.longFrames, blankScreens: counts.blankScreens, scrolled };
    });
}
