import type { Page } from "@playwright/test";
import { type FilledPhone, fillPhone, PATIENCE_MS, slowDown } from "../filled-phone";
import { median } from "../median";
import type { BenchRow } from "../row";

/** The chips that leave members out, with what the rows of each say. */
const FILTERS = [
  ["Scheduled", "Starts"],
  ["No period", "No period"],
  ["Expiring", "Expires soon"],
  ["Ended", "Expired"],
  ["Archived", "Archived"],
] as const;

const TURNS = 7;

let phone: FilledPhone;
let page: Page;

export const row: BenchRow = {
  name: "member-filter",
  compares:
    "the slowest filter of 10,000 saved members from its choice until its rows are drawn, against a page's 2,800 plain lines, which take a fifth of a second",
  unit: "ms",
  limit: 1,
  prepare: async () => {
    phone = await fillPhone();
    // The script runner wraps named functions in a helper that the page does not have.
    await phone.context.addInitScript("globalThis.__name = (named) => named");
    page = await phone.context.newPage();
    await page.goto(phone.membersPage);
    await page.getByText("Last synced just now").filter({ visible: true }).waitFor({ timeout: PATIENCE_MS });
    await slowDown(page);
    // Until then the application still loads its other screens, and the rows their first photos.
    await chooseEach();
  },
  // One after another, as somebody tries them; what a single choice took by chance says nothing about its filter.
  rounds: 1,
  ours: async () => {
    const turns: number[][] = [];
    while (turns.length < TURNS) turns.push(await chooseEach());
    return { value: Math.max(...FILTERS.map((_, filter) => median(turns.map((times) => times[filter]!)))) };
  },
  reference: async () => {
    const times: number[] = [];
    while (times.length < TURNS) times.push(await page.evaluate(timeLines, 2_800));
    return { value: median(times) };
  },
  finish: async () => phone.close(),
};

async function chooseEach(): Promise<number[]> {
  const times: number[] = [];
  for (const filter of FILTERS) times.push(await page.evaluate(timeFilter, filter));
  return times;
}

async function timeFilter([chip, caption]: readonly [chip: string, caption: string]): Promise<number> {
  const startedAt = performance.now();
  document.querySelector<HTMLElement>(`[role="radio"][aria-label^="${chip}"]`)!.click();
  return new Promise((resolve) => {
    const look = () => {
      const rows = [...document.querySelectorAll('[role="button"][aria-label]')].filter((row) => / \d+, .+, /.test(row.getAttribute("aria-label")!));
      const isDrawn = rows.length > 0 && rows.every((row) => row.getAttribute("aria-label")!.includes(`, ${caption}, `));
      if (isDrawn) requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - startedAt)));
      else requestAnimationFrame(look);
    };
    look();
  });
}

/** How fast the page draws in this run: the machine may be busy, and a limit in milliseconds would tell of that alone. */
function timeLines(count: number): number {
  const startedAt = performance.now();
  const list = document.body.appendChild(document.createElement("div"));
  for (let number = 0; number < count; number += 1) {
    const line = list.appendChild(document.createElement("div"));
    line.style.padding = "8px";
    line.append(`Member ${number}`);
  }
  list.getBoundingClientRect();
  list.remove();
  return performance.now() - startedAt;
}
