/*
 * Exercises the tax, check-in and support panels, with stress on changes that collide. Tests read
 * a form's starting values, let a second tab or a direct call change the same record, and then
 * save the older form. Such a save must be refused even when the page around the form has already
 * read the newer values. The support test covers the opposite risk, where a request has arrived
 * but its answer has not, and must not be sent twice.
 */
import { panel, sheet } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { openSettings } from "./settings-page";

test("another base currency is chosen above the open form, and the gym works in it from then on", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const tax = panel(page, "Tax and currency");
  await tax.getByRole("button", { name: "Change settings" }).click();
  const form = sheet(page, "Tax and currency settings");
  const save = form.getByRole("button", { name: "Save settings" });
  await form.getByLabel("Reason").fill("New country");
  // The reason explains a change but is not one, so the form cannot be saved with it alone.
  await expect(save).toBeDisabled();

  await form.getByRole("button", { name: "INR" }).click();
  const currencies = sheet(page, "Base currency");
  await expect(currencies.getByRole("radio", { name: "INR" })).toBeChecked();
  // Two sheets are open here. Escape must close the upper one and leave the form below it open.
  await page.keyboard.press("Escape");
  await expect(currencies).toBeHidden();
  await expect(form).toBeVisible();
  await form.getByRole("button", { name: "INR" }).click();
  await currencies.getByRole("radio", { name: "KWD" }).click();
  // The hyphen is what the form objects to. The next entry also has spaces around it and is
  // accepted.
  await form.getByLabel("Registration number").fill(" gst-1 ");
  await expect(form.getByText("Use up to 20 letters or digits, for example a GSTIN.")).toBeVisible();
  await form.getByLabel("Registration number").fill(" gst123 ");
  await save.click();
  await expect(tax.getByText("Tax settings saved.")).toBeVisible();
  // " gst123 " is trimmed and put into capitals before it is shown.
  await expect(tax).toContainText("GST123");

  // After a reload the currency can no longer come from the form, so it must have been stored.
  await page.reload();
  await expect(panel(page, "Business profile")).toContainText("KWD");
  await expect(page.getByRole("group", { name: /at a glance$/ })).toContainText("Kochi · Asia/Kolkata · KWD");
});

test("two people change the same tax rate: the second is told, and the first one's value stays", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const other = await page.context().newPage();
  await openSettings(other, trial, "owner@tovrek.test");
  const change = async (tab: typeof page, percent: string) => {
    await panel(tab, "Tax and currency").getByRole("button", { name: "Edit GST with cess" }).click();
    const form = sheet(tab, "Change tax rate");
    // Waits for the old rate in the form. In the second tab this also proves that it still works
    // from 18.5 after the other has saved 12.05.
    await expect(form.getByLabel("Rate percent")).toHaveValue("18.5");
    await form.getByLabel("Rate percent").fill(percent);
    await form.getByRole("button", { name: "Save tax rate" }).click();
  };
  await change(other, "12.05");
  await expect(panel(other, "Tax and currency").getByText("Tax rate saved.")).toBeVisible();
  // This tab has not read the new rate, so its 28 is refused and must not replace 12.05.
  await change(page, "28");
  await expect(sheet(page, "Change tax rate").getByRole("alert")).toContainText("These values conflict with what the API already has");
  await sheet(page, "Change tax rate").getByRole("button", { name: "Close" }).click();
  await expect(panel(page, "Tax and currency").getByText(/^12\.05% · from /)).toBeVisible();

  await panel(page, "Tax and currency").getByRole("button", { name: "Add tax rate" }).click();
  const form = sheet(page, "New tax rate");
  await expect(form.getByText("2 of 50 rate slots used.")).toBeVisible();
  await form.getByLabel("Rate name").fill("Luxury");
  await form.getByLabel("Rate percent").fill("28");
  await trial.post("faults", { path: "taxSettings.upsertRate", kind: "lost-answer", times: 1 });
  await form.getByRole("button", { name: "Add tax rate" }).click();
  await expect(panel(page, "Tax and currency").getByText("Tax rate added.")).toBeVisible();
  // The rate was added although the answer got lost, and it must be in the list once.
  await expect(panel(page, "Tax and currency").getByText("Luxury", { exact: true })).toHaveCount(1);
  const keys = (await sentCalls(trial, "taxSettings.upsertRate")).map(({ requestKey }) => requestKey);
  // Three different saves were made: the accepted edit, the refused edit and the new rate. Each
  // needs a key of its own, while a repeat of one save would not add to the count.
  expect(new Set(keys).size).toBe(3);
});

test("what was begun on old facts is refused, though the page has read the new ones meanwhile", async ({ page, trial, playwright }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const other = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  // Fires the event that a browser sends when a tab is shown again, which makes the page read its
  // settings anew without a reload.
  const comeBack = () => page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  const tax = panel(page, "Tax and currency");
  await tax.getByRole("button", { name: "Change settings" }).click();
  const form = sheet(page, "Tax and currency settings");
  // The form is opened and filled before the colleague's change, so it belongs to the older
  // version.
  await form.getByLabel("Registration number").fill("MINE1");
  const { baseCurrency, taxRegistrationStatus, taxEnabled, version: expectedVersion } = await other("taxSettings.get");
  // An update has to name the version it is based on. The current one was just read, so this
  // change goes through and the open form falls behind.
  const theirs = { baseCurrency, taxRegistrationStatus, taxEnabled, taxRegistrationNumber: "THEIRS1", expectedVersion, requestKey: crypto.randomUUID() };
  await other("taxSettings.update", theirs);
  await comeBack();
  // Waits until the page has the new number. Without this, the refusal below could be put down to
  // a page that had not refreshed yet.
  await expect(tax.getByText("THEIRS1")).toBeAttached();
  await form.getByRole("button", { name: "Save settings" }).click();
  await expect(form.getByRole("alert")).toContainText("These values conflict with what the API already has");
  await form.getByRole("button", { name: "Close" }).click();

  const checkin = panel(page, "Branch check-in");
  // Chosen but not yet saved, so this draft rests on the change that was current at this moment.
  await checkin.getByRole("radiogroup", { name: "Check-in at Fort Kochi" }).getByRole("radio", { name: "Automatic check-in" }).click();
  const { branches } = await other("branchCheckinSettings.list");
  const { branchId, mode, currentChangeId } = branches.find(({ branchName }: { branchName: string }) => branchName === "Fort Kochi");
  // Sends the mode the branch already has. The value stays the same and just the change id moves
  // on, so the refusal below must come from the id and not from a differing mode.
  await other("branchCheckinSettings.set", { branchId, mode, expectedChangeId: currentChangeId, requestKey: crypto.randomUUID() });
  await comeBack();
  await expect(checkin.getByText(/ by Meera Nair$/)).toBeVisible();
  await checkin.getByRole("button", { name: "Save Fort Kochi" }).click();
  await expect(checkin.getByRole("alert")).toHaveText("Settings changed elsewhere. The latest values are being reloaded.");
  // The draft survived the refusal and now rests on the latest change, so the same click succeeds.
  await checkin.getByRole("button", { name: "Save Fort Kochi" }).click();
  await expect(checkin.getByText("Fort Kochi: Automatic check-in.")).toBeVisible();
});

test("the owner asks Tovrek support for an unblocking, and reads what became of earlier requests", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const support = panel(page, "Tovrek support");
  for (const status of ["Waiting for review", "Done", "Expired", "Withdrawn"]) await expect(support.getByText(status, { exact: true }).first()).toBeVisible();
  await support.getByRole("button", { name: "New request" }).click();
  const form = sheet(page, "New request to Tovrek support");
  await form.getByRole("radio", { name: "Unblock this gym" }).click();
  await form.getByLabel("Note").fill("  We have paid.  ");
  const [gym] = await trial.get<{ id: string }[]>("records?kind=gyms");
  // Faults are matched by path, and this one contains the gym's id, so the id is read from the
  // server first.
  const path = `businesses/${gym?.id}/owner-requests/unblock`;
  await trial.post("faults", { path, kind: "status", status: 500, times: 1 });
  await form.getByRole("button", { name: "Send request" }).click();
  await expect(form.getByRole("alert")).toHaveText("The request could not be sent. Try again.");
  // Sent again, it would be another request: the list tells that it is there.
  await trial.post("faults", { path, kind: "lost-answer", times: 1 });
  // Nothing is typed again: the sheet kept the choice and the note after the failed attempt.
  await form.getByRole("button", { name: "Send request" }).click();
  await expect(support.getByText("Request sent. Tovrek support will review it.")).toBeVisible();
  // The list shows the note without its outer spaces. A count of one proves that the unanswered
  // request was recognised there and not sent a second time.
  await expect(support.getByText(/^Sent .+ · We have paid\.$/)).toHaveCount(1);
  await expect(form).toBeHidden();
});
