/*
 * Opens the settings screen as owner, reception and admin, and checks what each may see and
 * change. The expected panels are held in one ordered list, which is compared with the headings
 * read from the page. Controls a role may not use are either absent or shown disabled, and the
 * tests tell these two cases apart. Reception receives one extra right beforehand, to show that a
 * single grant opens its own panel and nothing else that is checked here.
 */
import type { Page } from "@playwright/test";
import { panel } from "../controls";
import { grantFinance } from "../gym-calls";
import { expect, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { openSettings } from "./settings-page";

/**
 * The order counts, since the comparison is with the order on the page. The support panel must
 * stay last, because the reception test cuts off the last entry.
 */
const PANELS = [
  "Business profile",
  "Receiving accounts",
  "How payments are collected",
  "Online payments",
  "Tax and currency",
  "Branch check-in",
  "Member free trials",
  "WhatsApp reminders",
  "Tovrek support",
];

/**
 * Reads the label ids of the regions first and then the text of the elements they point to.
 * Neither step waits for content, so the screen must have finished loading before this is called.
 */
const titles = async (page: Page) => {
  const shown = await page.getByRole("region").evaluateAll((regions) => regions.map((region) => region.getAttribute("aria-labelledby")));
  return page.evaluate((ids) => ids.map((id) => id && document.getElementById(id)?.textContent), shown);
};

test("the owner may change everything", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  await expect(page.getByRole("group", { name: "Harbour Strength Club at a glance" })).toContainText("Signed in as Owner");
  await expect(panel(page, "Tovrek support").getByRole("button", { name: "New request" })).toBeVisible();
  await expect(panel(page, "Online payments").getByText("Received events")).toBeVisible();
  expect(await titles(page)).toEqual(PANELS);
  for (const action of ["Rename gym", "Change timezone", "Add receiving account", "Update credentials", "Change settings", "Set all automatic check-in"])
    await expect(page.getByRole("button", { name: action })).toBeEnabled();
  for (const name of ["Post captured payments automatically", "Offer free trials to new members", "Renewal reminders"])
    await expect(page.getByRole("checkbox", { name })).toBeEnabled();
});

test("reception reads the settings and what is not theirs to change, but for one right", async ({ page, trial, playwright }) => {
  const owner = await playwright.request.newContext();
  // Granted before reception signs in, so the screen is loaded with the right already in force.
  await grantFinance(owner, trial, "reception@tovrek.test", "finance.receiving_accounts.manage");
  await openSettings(page, trial, "reception@tovrek.test");
  await expect(panel(page, "Online payments")).toContainText("Only the gym owner can configure online payments.");
  await expect(panel(page, "Business profile")).toContainText("Asia/Kolkata");
  expect(await titles(page)).toEqual(PANELS.slice(0, -1));
  await expect(panel(page, "Receiving accounts").getByRole("button", { name: "Edit Current account" })).toBeEnabled();
  for (const action of ["Rename gym", "Change settings", "Add tax rate", "Save Marine Drive", "Set all automatic check-in"])
    await expect(page.getByRole("button", { name: action })).toHaveCount(0);
  for (const name of ["Post captured payments automatically", "Offer free trials to new members", "Renewal reminders"])
    await expect(page.getByRole("checkbox", { name })).toBeDisabled();
  await expect(panel(page, "Branch check-in").getByText("You cannot change this branch's setting.")).toHaveCount(3);
  // The panel's refusal must come from the role alone: the page does not even ask the server for
  // the credentials' configuration.
  expect(await sentCalls(trial, "razorpayConfig.get")).toEqual([]);
});

test("an admin changes the reminders, and the check-in of the one branch that is theirs", async ({ page, trial }) => {
  await openSettings(page, trial, "admin@tovrek.test");
  const checkin = panel(page, "Branch check-in");
  // The admin may save one branch. Setting all branches at once would reach beyond it, so that
  // button is missing.
  await expect(checkin.getByRole("button", { name: /^Save / })).toHaveCount(1);
  await expect(checkin.getByRole("button", { name: /^Set all/ })).toHaveCount(0);

  const reminders = panel(page, "WhatsApp reminders");
  const save = reminders.getByRole("button", { name: "Save reminders" });
  await expect(save).toBeDisabled();
  await reminders.getByRole("checkbox", { name: "Payment reminders" }).click();
  // One above the upper limit of 30. The save button stays usable, and the message appears after
  // the click.
  await reminders.getByLabel("Days before expiry").fill("31");
  await save.click();
  await expect(reminders.getByRole("alert")).toHaveText("Enter 0 to 30 days.");
  await reminders.getByLabel("Days before expiry").fill("7");
  await trial.post("faults", { path: "whatsappReminders.updateSettings", kind: "lost-answer", times: 1 });
  await save.click();
  await expect(reminders.getByText("WhatsApp settings saved: Reminders on, renewal 7d before, payment off.")).toBeVisible();
  // The saved values have become the new starting point, so nothing is left to save even though
  // the answer got lost.
  await expect(save).toBeDisabled();
  await expect(reminders.getByText("Days before expiry · 7 now")).toBeVisible();
});
