/*
 * Drives the opening balances section of the staff finance page in a browser and compares what it
 * shows with the records the server holds. The first test carries one balance through its life: a
 * refused date, a lost answer, a colleague's correction in between, two corrections of its own,
 * the last a void. Its steps build on each other, since the row is found by the amount and number
 * of corrections that the step before left. The second test checks accessibility, control sizes
 * and cut off text on a narrow screen.
 */
import type { Page } from "@playwright/test";
import { choose, fill, press } from "../controls";
import { actAs } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";
import { recordsOf } from "./receivables";

type StoredBalance = { id: string; reference: string; corrections: object[] };

async function openBalances(page: Page): Promise<void> {
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Opening balances");
}

/**
 * The server hands out the balances unfiltered, so the reference typed in the form, "Page 31",
 * picks out the ones this test made.
 */
const balancesAt = async (trial: Parameters<typeof recordsOf>[0], reference: string) =>
  (await recordsOf<StoredBalance>(trial, "openingBalances")).filter((balance) => balance.reference === reference);

test("a balance from before is recorded once, and corrected only by whoever has seen the last correction", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openBalances(page);
  await press(page, "Record opening balance");
  await choose(page, "Kind of balance", "Gym owes a supplier");
  await choose(page, "Branch", "Marine Drive");
  // February has no 30th day, so the server refuses the form, while the amount in Indian grouping
  // must stay exactly as typed.
  await fill(page, { "Supplier name": "Old Linen House", "Amount (₹)": "1,00,000.50", "Cutover date (YYYY-MM-DD)": "2026-02-30", Reference: "Page 31" });
  await press(page, "Record balance");
  await expect(page.getByRole("alert")).toContainText("The server rejected these values.");
  await expect(page.getByLabel("Amount (₹)")).toHaveValue("1,00,000.50");
  await fill(page, { "Cutover date (YYYY-MM-DD)": "2026-02-28" });
  // The fault applies to one request: the balance is saved, but the page does not get the answer
  // and has to offer a retry.
  await trial.post("faults", { path: "openingBalances.create", kind: "lost-answer", times: 1 });
  await press(page, "Record balance");
  await expect(page.getByRole("button", { name: "Retry the same request" })).toBeVisible();
  // Whoever looks in the list finds out that it was saved; sent again, it is still one.
  await page.keyboard.press("Escape");
  // The amount goes into the pattern as it is, so callers escape its dots and may pass a longer
  // pattern such as "2 corrections.*₹80,000\\.25".
  const row = (amount: string) => page.getByRole("button", { name: new RegExp(`^Gym owes a supplier\\. Marine Drive · cutover 28 Feb 2026.*${amount}`) });
  await expect(row("₹1,00,000\\.50")).toBeVisible();
  await press(page, "Record opening balance");
  await press(page, "Retry the same request");
  await row("₹1,00,000\\.50").click();
  // A second balance under this reference would land in others, which would mean that the retry
  // had been booked as a new request.
  const [balance, ...others] = await balancesAt(trial, "Page 31");
  expect(others).toEqual([]);

  // Somebody else corrects it meanwhile, and the list hears of it: what is typed is still about the balance as it was.
  await fill(page, { "Corrected amount (₹)": "80000.25", "Reason (required)": "Bill found" });
  const colleague = await actAs(page.request, trial, "owner@tovrek.test");
  // Version 0 fits a balance that has no correction yet. The amount counts in paise: 9_000_000 is
  // ₹90,000.00, unlike the 80000.25 typed in the open form.
  const correction = { openingBalanceId: balance?.id, expectedVersion: 0, action: "replace", amountMinor: 9_000_000, reason: "Counted", requestKey: "other" };
  await colleague("openingBalances.correct", correction);
  // The event makes the page read its list again, as if the user had come back to the tab, while
  // the form stays open.
  await page.evaluate(() => void document.dispatchEvent(new Event("visibilitychange")));
  await expect(page.getByText("Replaced", { exact: true })).toBeVisible();
  await press(page, "Record correction");
  await expect(page.getByRole("alert")).toContainText("This opening balance was corrected since it was read.");
  await expect(page.getByLabel("Reason (required)")).toHaveValue("Bill found");
  // Over a slow network the next correction goes on from the answer to this one, not from the list.
  const letListCome = await holdRequests(page, "**/openingBalances/list");
  await press(page, "Record correction");
  // The colleague's correction is the first and this one the second. The void that follows is the
  // third and brings the amount to ₹0.00.
  await row("2 corrections.*₹80,000\\.25").click();
  await choose(page, "Kind of correction", "Void");
  await fill(page, { "Reason (required)": "Paid long ago" });
  await press(page, "Record correction");
  await row("3 corrections.*₹0\\.00.*Voided").click();
  letListCome();
  await expect(page.getByText("Voided — corrections stay as history above.", { exact: true })).toBeVisible();
});

test("the section and its form hold with large text", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await openBalances(page);
  await expect(page.getByRole("button", { name: /^Member advance/ })).toBeVisible();
  expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  await press(page, "Record opening balance");
  await expect(page.getByRole("radio", { name: "Fort Kochi" })).toBeVisible();
  await expect.poll(() => cutOffTexts(page)).toEqual([]);
  expect(await seriousFindings(page)).toEqual([]);
});
