/*
 * Checks the finance reports in the browser: the range and its charts, the limit on typed days,
 * the exported CSV, and the layout with large text. The first test takes the current day from the
 * page's own date field and works out the other dates from it, so page, file name and expectations
 * share one calendar. The second measures the total at normal size first, because the growth after
 * enlarging is judged against that height.
 */
import { readFile } from "node:fs/promises";
import type { Locator } from "@playwright/test";
import { choose, fill } from "../controls";
import { expect, test } from "../journey";
import { openTab } from "../open-tab";
import { enlargeText } from "../page-checks";
import { signIn } from "../sign-in";

test("a report shows its range, follows typed days and goes out as a file", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Reports");
  const total = page.getByRole("group", { name: /^Collected: ₹/ });
  await expect(total).toBeVisible();
  const range = page.getByRole("radiogroup", { name: "Range" });
  // The last 30 days are shown, though nobody chose them.
  await expect(range.getByRole("radio", { checked: true })).toHaveCount(0);
  await choose(page, "Range", "Last 7 days");
  await expect(range.getByRole("radio", { name: "Last 7 days" })).toBeChecked();
  await expect(page.getByRole("img", { name: /^Collected per day: ₹/ })).toBeVisible();

  await choose(page, "Range", "Custom");
  const first = page.getByLabel("From (YYYY-MM-DD)");
  const last = page.getByLabel("To (YYYY-MM-DD)");
  const today = await last.inputValue();
  // A bare date is read as midnight UTC, so subtracting whole days never slips by an hour: 6 days
  // before 2026-03-01 gives 2026-02-23.
  const daysAgo = (days: number) => new Date(Date.parse(today) - days * 86_400_000).toISOString().slice(0, 10);
  // Both ends count, so the last 7 days begin 6 days ago.
  await expect(first).toHaveValue(daysAgo(6));
  // With both ends counted, 366 days ago until today would be 367 days, one more than allowed. The
  // end date is emptied and the total disappears.
  await first.fill(daysAgo(366));
  await expect(last).toHaveValue("");
  await expect(page.getByText("Pick an inclusive range of at most 366 days.")).toBeVisible();
  await expect(total).toBeHidden();
  await fill(page, { "From (YYYY-MM-DD)": daysAgo(100) });
  await expect(total).toBeVisible();
  await expect(page.getByRole("img", { name: /^Collected by method: ₹/ })).toBeVisible();
  // The chart per day was there for 7 days and is left out for a range of about 100.
  await expect(page.getByRole("img", { name: /^Collected per day/ })).toBeHidden();

  // The wait for the download has to begin before the click that starts it.
  const saved = page.waitForEvent("download");
  await page.getByRole("button", { name: "Share CSV" }).click();
  const file = await saved;
  expect(file.suggestedFilename()).toBe(`tovrek-finance-report-${daysAgo(100)}_${today}.csv`);
  const lines = (await readFile(await file.path(), "utf8")).split("\r\n");
  // Cells are quoted, so the split is made at the quotes and comma between them. Index 9 is the
  // tenth cell, the amount in paise.
  const collected = lines.filter((line) => line.includes('"collected"')).map((line) => Number(line.split('","')[9]));
  const shown = await total.getAttribute("aria-label");
  // A label of ₹1,234.50 becomes 1234.50 and then 123_450 paise. Rounding removes the tiny error
  // that multiplying a decimal fraction can leave.
  expect(collected.reduce((sum, minor) => sum + minor, 0)).toBe(Math.round(Number(shown!.replace(/[^\d.]/g, "")) * 100));
});

test("large text on a narrow screen breaks neither an amount nor a long title", async ({ page, trial }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Reports");
  // The pattern asks for an amount of at least a lakh, such as ₹1,23,456, because a short one
  // would fit on the narrow screen anyway.
  const total = page.getByRole("group", { name: /^Collected: ₹\d,\d\d,/ }).getByText(/^₹/);
  const before = (await total.boundingBox())!.height;
  await enlargeText(page);
  // The growth shows that the larger text has taken effect; counting lines before that would prove
  // nothing.
  await expect.poll(async () => (await total.boundingBox())!.height / before).toBeGreaterThan(1.3);
  await expect.poll(() => countLines(total)).toBe(1);
  await openTab(page, "Attendance");
  await expect.poll(() => countLines(page.getByRole("heading", { name: "Attendance", exact: true, level: 1 }))).toBe(1);
});

/**
 * Counts the distinct heights at which the text's boxes begin: pieces side by side share a top, a
 * wrapped line adds another. The callback runs in the browser, so it can use nothing from this
 * module.
 */
const countLines = (text: Locator) =>
  text.evaluate((element) => {
    const range = document.createRange();
    range.selectNodeContents(element);
    return new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size;
  });
