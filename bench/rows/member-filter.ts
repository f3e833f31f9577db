import type { Page } from "@playwright/test";
import { type FilledPhone, fillPhone, PATIENCE_MS } from "../filled-phone";
import { heaviestStep } from "../page-work";
import { drawPlainRows } from "../plain-rows";
import type { BenchRow } from "../row";

/** The chips that leave members out, with what the rows of each say. */
const FILTERS = [
  ["Scheduled", "Starts"],
  ["No period", "No period"],
  ["Expiring", "Expires soon"],
  ["Ended", "Expired"],
  ["Archived", "Archived"],
] as const;

let phone: FilledPhone;
let page: Page;

export const row: BenchRow = {
  name: "member-filter",
  compares: "the page's work for the slowest filter of 10,000 saved members until its rows are drawn, against eighteen rows drawn plainly by React",
  unit: "ms",
  limit: 15,
  rounds: 3,
  prepare: async () => {
    phone = await fillPhone();
    // The script runner wraps named functions in one that the page does not have.
    await phone.context.addInitScript("globalThis.__name = (named) => named");
    page = await phone.context.newPage();
    await page.goto(phone.membersPage);
    await page.getByText("Last synced just now").filter({ visible: true }).waitFor({ timeout: PATIENCE_MS });
    // Until then the application still loads its other screens, and the rows their first photos.
    for (const choice of choices) await choice();
  },
  ours: async () => ({ value: await heaviestStep(page, choices) }),
  reference: async () => ({ value: await drawPlainRows(phone.context) }),
  finish: async () => phone.close(),
};

const choices = FILTERS.map((filter) => () => page.evaluate(choose, filter));

async function choose([chip, caption]: readonly [chip: string, caption: string]): Promise<void> {
  document.querySelector<HTMLElement>(`[role="radio"][aria-label^="${chip}"]`)!.click();
  return new Promise((resolve) => {
    const look = () => {
      const rows = [...document.querySelectorAll('[role="button"][aria-label]')].filter((row) => / \d+, .+, /.test(row.getAttribute("aria-label")!));
      const isDrawn = rows.length > 0 && rows.every((row) => row.getAttribute("aria-label")!.includes(`, ${caption}, `));
      if (isDrawn) requestAnimationFrame(() => setTimeout(resolve));
      else requestAnimationFrame(look);
    };
    look();
  });
}
