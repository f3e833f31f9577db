/*
 * Measures the page's work from a reload until a given text appears, for the members page without
 * a network and for an empty application with one. Both sides share one browser context and one
 * function, which loads the address once unmeasured and then reloads it.
 */
import type { Page } from "@playwright/test";
import { buildEmptyApplication } from "../empty-application";
import { type FilledPhone, fillPhone, PATIENCE_MS } from "../filled-phone";
import { pageWork } from "../page-work";
import type { BenchRow, Sample } from "../row";
import { serveFolder } from "../serve-folder";

const FIRST_NUMBER = "00001 ·";

let empty: Awaited<ReturnType<typeof serveFolder>>;
let phone: FilledPhone;

/** The desk restarts the application while the network is gone: how long until somebody can be found. */
export const row: BenchRow = {
  name: "first-member-row",
  compares: "the page's work for the first member row from a copy of 10,000 after a reload without a network, against an empty application",
  unit: "ms",
  limit: 5,
  prepare: async () => {
    empty = await serveFolder(buildEmptyApplication("web"));
    phone = await fillPhone();
  },
  ours: async () => {
    await phone.context.setOffline(true);
    try {
      return await reload(phone.membersPage, FIRST_NUMBER);
    } finally {
      // The reference loads from a server in this same context, so the network must come back even
      // when the reload throws.
      await phone.context.setOffline(false);
    }
  },
  reference: () => reload(empty.origin, "Empty"),
  finish: async () => {
    await phone.close();
    empty.close();
  },
};

/** Until the frame in which the page holds the text. */
async function reload(address: string, text: string): Promise<Sample> {
  const page = await phone.context.newPage();
  try {
    await page.goto(address);
    await waitForText(page, text);
    await page.waitForLoadState("networkidle");
    return {
      value: await pageWork(page, async () => {
        // Waiting for the commit alone lets the search begin early, and by then the old document,
        // which already held the text, is gone.
        await page.reload({ waitUntil: "commit" });
        await waitForText(page, text);
      }),
    };
  } finally {
    await page.close();
  }
}

async function waitForText(page: Page, text: string): Promise<void> {
  // Right after the commit the body may still be missing, which counts as not found until a later
  // frame.
  await page.waitForFunction((wanted) => document.body?.textContent?.includes(wanted), text, { polling: "raf", timeout: PATIENCE_MS });
}
