/*
 * Measures how long the finance page takes to draw a period once its last answer has arrived, in a
 * slowed, phone-sized browser against a server with its data in memory. The preparation starts the
 * server, adds payments, signs in and leaves the page open; each round then switches that page to
 * the year, takes the time and switches back to the week. Server, browser and page are module
 * variables, so the preparation must have ended before a round runs. The reference is a constant
 * 1000 ms, so the limit of 1 means one second at most.
 */
import { randomUUID } from "node:crypto";
import { type Browser, chromium, type Page } from "@playwright/test";
import { gyms } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { payments } from "@/server/records/payments/payments";
import { type RunningServer, startServer } from "@/server/start-server";
import { Records } from "@/server/store/records";
import { openSession } from "../../e2e/sign-in";
import { findBrowser } from "../../scripts/find-browser";
import { ensureWebBuild } from "../../scripts/web-build";
import type { BenchRow, Sample } from "../row";

const PAYMENTS = 50_000;
const TWO_YEARS_MS = 730 * 86_400_000;
/** A phone's processor against this machine's. */
const SLOWDOWN = 4;

let server: RunningServer;
let browser: Browser;
let page: Page;

/** The owner asks for the year: how long its figures take once the server has answered. */
export const row: BenchRow = {
  name: "year-of-money",
  compares: "the year's collections of 10,000 members and 50,000 payments on screen after their last answer, against a second",
  unit: "ms",
  limit: 1,
  prepare: async () => {
    server = await startServer({ port: 0, dataFile: ":memory:", controls: true, members: 10_000, webRoot: ensureWebBuild(), announce: () => {} });
    // Comes before the page is opened, so that no answer the page already holds was worked out
    // without these payments.
    addPayments(server);
    browser = await chromium.launch({ executablePath: await findBrowser() });
    const phone = await browser.newContext({ viewport: { width: 360, height: 640 } });
    await openSession(phone.request, server.origin, "owner@tovrek.test");
    // The script runner wraps named functions in a helper that the page does not have.
    await phone.addInitScript("globalThis.__name = (named) => named");
    page = await phone.newPage();
    await page.goto(`${server.origin}/staff/live/finance`);
    await page.getByText("Money in vs money out").waitFor();
    // Throttling starts only once the page has loaded: the preparation runs at full speed and the
    // timed switches run slowed.
    await (await phone.newCDPSession(page)).send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
  },
  ours: async () => {
    const sample = await timePeriod("Year", "Vs previous 12 months");
    // Going back to the week makes the next click on the year a real change again. Its own time is
    // thrown away.
    await timePeriod("Week", "Vs previous 7 days");
    return sample;
  },
  reference: async () => ({ value: 1000 }),
  finish: async () => {
    await browser.close();
    await server.close();
  },
};

/**
 * Tops one gym up to 50,000 payments by copying a payment that has an actualMoneyAt. Payments
 * already there count towards the total. The dates step back evenly over two years: count 25,000
 * is half of 730 days, so it lies 365 days ago. The remainder deals the payments out to the
 * members in turn.
 */
function addPayments({ service: { store } }: RunningServer): void {
  const gym = new Records(store, null).all(gyms).find(({ name }) => name === "Harbour Strength Club")!;
  const records = new Records(store, gym.id, false);
  const model = records.all(payments).find(({ actualMoneyAt }) => actualMoneyAt)!;
  const people = records.all(members);
  store.write(() => {
    for (let count = records.all(payments).length; count < PAYMENTS; count++) {
      const actualMoneyAt = new Date(Date.now() - (count / PAYMENTS) * TWO_YEARS_MS).toISOString();
      records.put(payments, { ...model, id: randomUUID(), memberId: people[count % people.length]!.id, actualMoneyAt });
    }
  });
}

function timePeriod(chip: string, drawn: string): Promise<Sample> {
  return page.evaluate(
    async ([chip, drawn]) => {
      // Drops the entries of earlier clicks, so that the latest responseEnd below belongs to this
      // one. The click must cause at least one financeReports request, because the maximum of an
      // empty list is -Infinity.
      performance.clearResourceTimings();
      document.querySelector<HTMLElement>(`[role="radio"][aria-label="${chip}"]`)!.click();
      await new Promise<void>((resolve) => {
        // A frame callback runs before its frame is painted, so the timeout set inside it puts the
        // end of the measurement after that painting.
        const look = () => (document.body.textContent?.includes(drawn!) ? requestAnimationFrame(() => setTimeout(resolve)) : requestAnimationFrame(look));
        look();
      });
      const answers = performance.getEntriesByType("resource").filter(({ name }) => name.includes("financeReports")) as PerformanceResourceTiming[];
      return { value: performance.now() - Math.max(...answers.map(({ responseEnd }) => responseEnd)) };
    },
    [chip, drawn],
  );
}
