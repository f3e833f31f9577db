/*
 * Measures the page's work for opening each of the five tabs and reports the heaviest, next to
 * drawing plain rows. Preparation visits all the tabs once so that their code is loaded, waits for
 * the sync to finish and then holds the API requests. From then on the samples reuse this one
 * page, and the steps run in the order of the tab list.
 */
import { type Browser, type BrowserContext, chromium, type Page } from "@playwright/test";
import { type RunningServer, startServer } from "@/server/start-server";
import { holdRequests } from "../../e2e/hold-requests";
import { openTab } from "../../e2e/open-tab";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import { heaviestStep } from "../page-work";
import { drawPlainRows } from "../plain-rows";
import type { BenchRow } from "../row";

const PATIENCE_MS = 600_000;
/**
 * Today comes last, so preparation and each sample end there and the next one begins with a change
 * of tab.
 */
const TABS = ["Members", "Attendance", "Finance", "More", "Today"];

let server: RunningServer;
let browser: Browser;
let phone: BrowserContext;
let page: Page;

/** Staff go to and fro between the tabs all day. */
export const row: BenchRow = {
  name: "tab-opening",
  compares: "the page's work for the slowest of the five tabs until it is drawn, once its code is there, against eighteen rows drawn plainly by React",
  unit: "ms",
  limit: 14,
  rounds: 3,
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 10_000, webRoot: ensureWebBuild(), announce: () => {} });
    browser = await chromium.launch({ executablePath: await findBrowser() });
    phone = await browser.newContext({ viewport: { width: 360, height: 640 } });
    await openSession(phone.request, server.origin, "owner@tovrek.test");
    // The script runner wraps named functions in a helper that the page does not have.
    await phone.addInitScript("globalThis.__name = (named) => named");
    page = await phone.newPage();
    await page.goto(`${server.origin}/staff/live`);
    for (const tab of TABS) await openTab(page, tab);
    // The sync has to be through before requests are held, or the 10,000 members might not all
    // have arrived.
    await page.getByText("Last synced just now").filter({ visible: true }).waitFor({ timeout: PATIENCE_MS });
    // Each opening reads anew, and Today also syncs. How much of that fell into the measured moment would depend on the machine.
    await holdRequests(page, "**/api/**");
  },
  ours: async () => ({
    value: await heaviestStep(
      page,
      TABS.map((tab) => () => page.evaluate(open, tab)),
    ),
  }),
  reference: async () => ({ value: await drawPlainRows(phone) }),
  finish: async () => {
    await browser.close();
    await server.close();
  },
};

/**
 * Runs inside the page, so it knows nothing but the name it is given. A missing tab throws at the
 * click.
 */
async function open(name: string): Promise<void> {
  document.querySelector<HTMLElement>(`[role="tab"][aria-label="${name}"]`)!.click();
  return new Promise((resolve) => {
    const look = () => {
      // Headings of other screens may be in the document without being seen. The option makes
      // checkVisibility treat visibility: hidden as not visible too.
      const isDrawn = [...document.querySelectorAll("h1")].some(
        (heading) => heading.textContent === name && heading.checkVisibility({ visibilityProperty: true }),
      );
      // Resolving from a timeout after the frame callback keeps the drawing of that frame within
      // the measured step.
      if (isDrawn) requestAnimationFrame(() => setTimeout(resolve));
      else requestAnimationFrame(look);
    };
    look();
  });
}
