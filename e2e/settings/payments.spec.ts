/*
 * Covers the payment panels of the settings screen, mostly under faults that are planted on the
 * test server just before a click. The credentials test gathers what the browser shows, stores,
 * logs and requests, and searches all of it for the two secrets. The collection test lets two tabs
 * compete over one switch, and the account test follows a receiving account from creation to
 * deactivation. The last test checks the layout of the form when a refusal is shown in large text.
 */
import type { Page } from "@playwright/test";
import { panel, sheet } from "../controls";
import { expect, test } from "../journey";
import { enlargeText } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { openSettings } from "./settings-page";

/**
 * Typed into the form and later searched for as plain substrings, so they must not resemble text
 * that the page shows anyway.
 */
const SECRETS = ["key-secret-31415", "hook-secret-27182"];

/** Everything that the page shows or keeps, as text. */
const keptTexts = (page: Page) =>
  page.evaluate(async () => {
    // Turns an IndexedDB request into a promise. The handlers are attached in the same turn in
    // which the request is made, before its event can fire.
    const ask = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => Object.assign(request, { onsuccess: () => resolve(request.result), onerror: reject }));
    const texts = [location.href, document.documentElement.outerHTML, JSON.stringify(localStorage), JSON.stringify(sessionStorage)];
    // The markup holds an input's initial attribute, not what was typed since, so the live values
    // are added separately.
    for (const input of document.querySelectorAll("input")) texts.push(input.value);
    for (const { name } of await indexedDB.databases()) {
      const opened = await ask(indexedDB.open(name ?? ""));
      for (const store of opened.objectStoreNames) {
        const values = await ask(opened.transaction(store).objectStore(store).getAll());
        // Bytes would otherwise be written as numbers, with "k" appearing as 107, and a secret
        // stored that way would slip through the search.
        texts.push(JSON.stringify(values, (_key, value) => (ArrayBuffer.isView(value) ? new TextDecoder().decode(value) : value)));
      }
      // A connection left open could hold up a later upgrade or deletion of the same database by
      // the application.
      opened.close();
    }
    return texts.join("\n");
  });

test("credentials go to the server and nowhere else, also when their answer got lost", async ({ page, trial }) => {
  const told: string[] = [];
  // Both listeners start before the sign-in, so that console messages and request addresses are
  // collected for the whole visit.
  page.on("console", (message) => told.push(message.text()));
  page.on("request", (request) => told.push(request.url()));
  await openSettings(page, trial, "owner@tovrek.test");
  const payments = panel(page, "Online payments");
  // Removing what is stored first makes sure that the configured state seen later comes from this
  // test's own save.
  await payments.getByRole("button", { name: "Remove stored credentials" }).click();
  await payments.getByRole("button", { name: "Yes, remove the credentials" }).click();
  await expect(payments.getByText("Stored Razorpay credentials removed.")).toBeVisible();
  await expect(payments.getByText("Not configured")).toBeVisible();

  await payments.getByRole("button", { name: "Update credentials" }).click();
  const form = sheet(page, "Razorpay credentials");
  const save = form.getByRole("button", { name: "Save credentials" });
  // Kept as a function because closing the sheet empties the form, and it has to be filled a
  // second time. The spaces around the key id must be trimmed: the panel later reports the ending
  // f123, not one that includes a space.
  const fill = async () => {
    await form.getByLabel("Key id").fill(" rzp_test_abcdef123 ");
    await form.getByLabel("Key secret").fill(SECRETS[0]!);
    await form.getByLabel("Webhook secret").fill(SECRETS[1]!);
  };
  await expect(save).toBeDisabled();
  await fill();
  for (const label of ["Key secret", "Webhook secret"]) {
    await expect(form.getByLabel(label)).toHaveAttribute("type", "password");
    // This value tells the browser that a new secret is being entered, so it should not offer a
    // saved password.
    await expect(form.getByLabel(label)).toHaveAttribute("autocomplete", "new-password");
  }
  await trial.post("faults", { path: "razorpayConfig.save", kind: "no-answer", times: 1 });
  await save.click();
  await expect(form.getByRole("alert")).toContainText("May have been saved");

  // Whoever closes the sheet starts anew.
  await form.getByRole("button", { name: "Close" }).click();
  await expect(form).toBeHidden();
  // The save above went unanswered, which is when a page might keep its entry for a retry. After
  // closing, neither secret may remain in the page or its storage.
  for (const secret of SECRETS) expect(await keptTexts(page)).not.toContain(secret);
  await payments.getByRole("button", { name: "Update credentials" }).click();
  await expect(form.getByLabel("Key secret")).toHaveValue("");
  await fill();
  await save.click();
  await expect(payments.getByText(/^Credentials saved, encrypted\. Receipt recording is off\. Paste the webhook URL below/)).toBeVisible();
  await expect(payments.getByText("Configured (test mode, key ending f123)")).toBeVisible();
  // The locator is looked up anew at each use, so after the rotation it reads the new address
  // while the constant below keeps the old text.
  const url = payments.getByText(`${trial.origin}/api/v1/webhooks/razorpay/`);
  const first = await url.textContent();
  await payments.getByRole("button", { name: "Rotate webhook URL" }).click();
  await expect(payments.getByText("New webhook URL created. Update it in Razorpay.")).toBeVisible();
  await expect(url).not.toHaveText(first ?? "");
  // The server's list of calls is searched as well, so a secret must not show up in that record
  // either.
  for (const secret of SECRETS) expect([await keptTexts(page), ...told, JSON.stringify(await trial.get("calls"))].join("\n")).not.toContain(secret);

  await page.reload();
  await expect(payments.getByText("Configured (test mode, key ending f123)")).toBeVisible();
  // The webhook address appears after a save or a rotation and is gone after a reload, whereas the
  // summary of the credentials stays.
  await expect(url).toHaveCount(0);
});

test("whoever switches the way of collecting too late is told, and then switches what is in force", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const ways = panel(page, "How payments are collected");
  const automatic = ways.getByRole("checkbox", { name: "Post captured payments automatically" });
  await expect(automatic).toBeChecked();
  // The second tab shares the context and thus the session. Both tabs show the switch as on before
  // the other one turns it off.
  const other = await page.context().newPage();
  await openSettings(other, trial, "owner@tovrek.test");
  await panel(other, "How payments are collected").getByRole("checkbox").click();
  await expect(panel(other, "How payments are collected").getByText("Razorpay is off. Captured payments stay here for your review.")).toBeVisible();
  await expect(panel(other, "Online payments").getByText("Turn Razorpay on under How payments are collected to manage credentials.")).toBeVisible();

  // This tab still takes the switch to be on. Its request is refused, and the checkbox then moves
  // to off, which is the state in force.
  await automatic.click();
  await expect(ways.getByRole("alert")).toHaveText("The collection mode changed since this page loaded. Reload and choose again.");
  await expect(automatic).not.toBeChecked();
  const events = panel(page, "Online payments").getByText("payment.captured");
  await expect(events.first()).toBeVisible();
  // Counted before the capture, so that the check below is about one additional event and not
  // about how many the test data holds.
  const before = await events.count();
  await trial.post("capture", { amountMinor: 150_000 });
  await automatic.click();
  await expect(ways.getByText("Razorpay is on. Captured payments will be posted to members automatically.")).toBeVisible();
  await expect(events).toHaveCount(before + 1);

  // What is in force tells that the request has landed though its answer got lost.
  await trial.post("faults", { path: "paymentCollection.update", kind: "lost-answer", times: 1 });
  await automatic.click();
  await expect(ways.getByText("Razorpay is off. Captured payments stay here for your review.")).toBeVisible();
  await expect(automatic).not.toBeChecked();
  // The four calls are the other tab's switch, the refused one, the switch back on and the one
  // whose answer got lost. None carries a request key, so a repeat could not be recognised by one.
  expect((await sentCalls(trial, "paymentCollection.update")).map(({ requestKey }) => requestKey)).toEqual(Array(4).fill(null));
});

test("a receiving account is added once, edited and taken out of use", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const accounts = panel(page, "Receiving accounts");
  await accounts.getByRole("button", { name: "Add receiving account" }).click();
  const form = sheet(page, "New receiving account");
  const add = form.getByRole("button", { name: "Add receiving account" });
  await expect(form.getByText("Enter a label of 1 to 120 characters.")).toBeVisible();
  await form.getByRole("radio", { name: "UPI VPA" }).click();
  await form.getByRole("radio", { name: "Fort Kochi" }).click();
  // Differs from the existing "Current account" in case alone and is still refused, so labels are
  // compared without regard to case.
  await form.getByLabel("Label").fill("current account");
  await add.click();
  await expect(form.getByRole("alert")).toContainText("the label is taken");
  await form.getByLabel("Label").fill("Sea side code");
  await trial.post("faults", { path: "receivingAccounts.create", kind: "lost-answer", times: 1 });
  await add.click();
  await expect(accounts.getByText("Receiving account added.")).toBeVisible();
  // The account was created although its answer got lost. One matching row shows that the page did
  // not add it again.
  await expect(accounts.getByText("UPI VPA · Fort Kochi")).toHaveCount(1);

  await accounts.getByRole("button", { name: "Edit Sea side code" }).click();
  const edit = sheet(page, "Receiving account");
  // A reason alone does not count as a change; a field of the account itself has to differ before
  // saving.
  await edit.getByLabel("Reason").fill("Moved to the front");
  await expect(edit.getByText("Change at least one field before saving.")).toBeVisible();
  await edit.getByRole("radio", { name: "All branches" }).click();
  await edit.getByRole("button", { name: "Save receiving account" }).click();
  await expect(accounts.getByText("Receiving account saved.")).toBeVisible();
  await accounts.getByRole("button", { name: "Deactivate Sea side code" }).click();
  await expect(accounts.getByText("Sea side code deactivated.")).toBeVisible();
  await expect(accounts.getByRole("button", { name: "Deactivate Sea side code" })).toHaveCount(0);
  const saved = await trial.get<{ label: string }[]>("records?kind=receivingAccounts");
  // Creation gives version 1, the edit 2 and the deactivation 3. The choice of all branches is
  // stored as a null branch.
  expect(saved.filter(({ label }) => label === "Sea side code")).toMatchObject([{ active: false, branchId: null, version: 3 }]);
});

test("with large text a long refusal leaves the form's buttons in view", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  await enlargeText(page);
  await panel(page, "Receiving accounts").getByRole("button", { name: "Add receiving account" }).click();
  const form = sheet(page, "New receiving account");
  await form.getByLabel("Label").fill("Sea side code");
  // The server is made to answer 403, which brings up the long message that competes with the
  // buttons for room.
  await trial.post("faults", { path: "receivingAccounts.create", kind: "status", status: 403, times: 1 });
  await form.getByRole("button", { name: "Add receiving account" }).click();
  await expect(form.getByRole("alert")).toContainText("ask the gym owner");
  // A ratio of 1 demands that the whole button is in view, not just a part of it.
  for (const name of ["Add receiving account", "Close"]) await expect(form.getByRole("button", { name })).toBeInViewport({ ratio: 1 });
  await form.getByLabel("Label").focus();
  // Focus has to bring the field back into view beside the message; a tenth of it may be cut off.
  await expect(form.getByLabel("Label")).toBeInViewport({ ratio: 0.9 });
});
