/*
 * Follows the gym's name and time zone from the settings form to the screens that show them. The
 * first tests send renames through a lost request, a lost answer and a refusal, using the request
 * keys to tell a repeat from a new request, and then change the time zone. The later ones keep a
 * screen or an unsaved entry open while a value changes, either in the same application or through
 * calls made beside the page. They check that open screens follow, that entries survive and that a
 * colleague's change is not silently replaced.
 */
import { formatDateTime } from "@/ui/text/display-dates";
import { panel, sheet } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { openNewMember } from "../members/open-member";
import { openTab } from "../open-tab";
import { sentCalls } from "../sent-calls";
import { openSettings } from "./settings-page";

test("a rename that got no answer is sent again as it was, and the whole application follows", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const profile = panel(page, "Business profile");
  // Set before the form is opened; it affects one call, so the retry further down gets through.
  await trial.post("faults", { path: "businessProfile.updateName", kind: "no-answer", times: 1 });
  await profile.getByRole("button", { name: "Rename gym" }).click();
  const form = sheet(page, "Rename gym");
  const save = form.getByRole("button", { name: "Save name" });
  await expect(save).toBeDisabled();
  // The spaces are deliberate. The retry types the name without them and must still count as the
  // same request, so the name has to be trimmed before the two are compared.
  await form.getByLabel("Gym name").fill(" Lighthouse Gym ");
  await save.click();
  await expect(form.getByRole("alert")).toHaveText("May have been saved — check before retrying. Retry sends the same request.");

  // Closing the sheet drops the text, not the request.
  await page.keyboard.press("Escape");
  await expect(form).toBeHidden();
  await profile.getByRole("button", { name: "Rename gym" }).click();
  await form.getByLabel("Gym name").fill("Lighthouse Gym");
  await save.click();
  await expect(profile.getByText("Gym name saved: Lighthouse Gym.")).toBeVisible();
  // The card stays as it was when the screen was opened.
  await expect(page.getByRole("group", { name: "Harbour Strength Club at a glance" })).toBeVisible();
  // The rest must be empty: two calls were made, the lost one and its retry, and both carry one
  // key.
  const [first, second, ...more] = await sentCalls(trial, "businessProfile.updateName");
  expect([second?.requestKey, more]).toEqual([first?.requestKey, []]);

  // Only its answer got lost: the profile tells that it is done.
  await trial.post("faults", { path: "businessProfile.updateName", kind: "lost-answer", times: 1 });
  await profile.getByRole("button", { name: "Rename gym" }).click();
  await form.getByLabel("Gym name").fill("Lamp House");
  await save.click();
  await expect(profile.getByText("Gym name saved: Lamp House.")).toBeVisible();
  // The sheet closes by itself once the profile shows the new name, without an answer to the save.
  await expect(form).toBeHidden();

  // A refusal ends the request: the next save is another one.
  await trial.post("faults", { path: "businessProfile.updateName", kind: "status", status: 409, times: 1 });
  await profile.getByRole("button", { name: "Rename gym" }).click();
  await form.getByLabel("Gym name").fill("Harbour Light");
  // Submits with the Enter key, so this way of saving is covered beside the button.
  await form.getByLabel("Gym name").press("Enter");
  await expect(form.getByRole("alert")).toHaveText("This setting changed since the page loaded. Reload and try again.");
  await save.click();
  await expect(profile.getByText("Gym name saved: Harbour Light.")).toBeVisible();
  const keys = (await sentCalls(trial, "businessProfile.updateName")).map(({ requestKey }) => requestKey);
  // Both attempts at Lighthouse Gym share a key. Lamp House has its own, and Harbour Light has
  // two, one refused and one accepted, which makes four.
  expect(new Set(keys).size).toBe(4);

  // Loading the addresses afresh shows that the name comes from the server and not from what the
  // settings screen remembers.
  await page.goto("/staff/live/more");
  await expect(page.getByText("Harbour Light").first()).toBeVisible();
  await page.goto("/staff/live");
  await expect(page.getByText("Harbour Light").first()).toBeVisible();
});

test("a new time zone needs its confirmation, and days follow it from then on", async ({ page, trial }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const profile = panel(page, "Business profile");
  await profile.getByRole("button", { name: "Change timezone" }).click();
  const form = sheet(page, "Change timezone");
  const save = form.getByRole("button", { name: "Save timezone" });
  await form.getByLabel("Business timezone").fill("Mars/Olympus");
  // The button waits for the confirmation, not for a valid zone. An unknown zone is turned down
  // after the click, by the message below.
  await expect(save).toBeDisabled();
  await form.getByRole("checkbox", { name: "I understand that business-day boundaries will shift." }).click();
  await save.click();
  await expect(form.getByRole("alert")).toHaveText("Enter a valid IANA timezone and confirm that business-day boundaries will shift.");
  // The confirmation stays ticked after the refusal, so correcting the zone is enough to save.
  await form.getByLabel("Business timezone").fill("Pacific/Honolulu");
  await save.click();
  await expect(profile.getByText("Timezone saved: Pacific/Honolulu.")).toBeVisible();
  await profile.getByRole("button", { name: "About Business profile" }).click();
  // The history line must name the old zone before the new one.
  await expect(page.getByText(/^Last changed by Meera Nair on .+: Asia\/Kolkata → Pacific\/Honolulu\.$/)).toBeVisible();

  await page.goto("/staff/live/attendance");
  await page.getByRole("button", { name: "About Day summary" }).click();
  await expect(page.getByText("Times follow Pacific/Honolulu.")).toBeVisible();
});

test("a gym's new name and time zone reach the screens that are open, and take no entry away", async ({ page, trial }) => {
  const { memberId } = await openNewMember(page, trial);
  // The time of creation is taken from the server's record, so that the expected text can be
  // formatted here for either zone.
  const { createdAt } = (await trial.get<{ id: string; createdAt: string }[]>("records?kind=members")).find(({ id }) => id === memberId)!;
  const contact = panel(page, "Contact");
  // Kolkata is 15.5 hours ahead of Honolulu, so one instant gives two different texts: 20:00 UTC
  // is 01:30 the next day in the first and 10:00 in the second.
  await expect(contact.getByText(formatDateTime(createdAt, "Asia/Kolkata")).first()).toBeVisible();

  // From here on the test moves by tabs and links. Loading an address would start the application
  // anew, and neither the open member nor the unsaved entry could be observed.
  await openTab(page, "More");
  await page.getByRole("link", { name: "Settings" }).click();
  const days = page.getByLabel("Days before expiry");
  // Left unsaved on purpose: the rename and the new time zone refresh the settings around it and
  // must not overwrite it.
  await days.fill("9");
  await page.getByRole("button", { name: "Rename gym" }).click();
  await sheet(page, "Rename gym").getByLabel("Gym name").fill("Lighthouse Gym");
  await sheet(page, "Rename gym").getByRole("button", { name: "Save name" }).click();
  await expect(page.getByText("Gym name saved: Lighthouse Gym.")).toBeVisible();
  await page.getByRole("button", { name: "Change timezone" }).click();
  const form = sheet(page, "Change timezone");
  await form.getByLabel("Business timezone").fill("Pacific/Honolulu");
  await form.getByRole("checkbox").click();
  await form.getByRole("button", { name: "Save timezone" }).click();
  await expect(page.getByText("Timezone saved: Pacific/Honolulu.")).toBeVisible();
  // The member's screen was left open; its times have to change to the new zone without a reload.
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(contact.getByText(formatDateTime(createdAt, "Pacific/Honolulu")).first()).toBeVisible();
  await page.getByRole("tab", { name: "More" }).click();
  await expect(days).toHaveValue("9");
  await days.fill("3");
  await openTab(page, "More");
  await expect(page.getByText("Lighthouse Gym", { exact: true })).toBeVisible();
});

test("what somebody else has changed meanwhile is told before it is replaced, or kept", async ({ page, trial, playwright }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  // Acts through a request context of its own, so the open page does not learn of these changes by
  // itself.
  const other = await actAs(await playwright.request.newContext(), trial, "owner@tovrek.test");
  const profile = panel(page, "Business profile");
  await profile.getByRole("button", { name: "Rename gym" }).click();
  // Comes after the form was opened, so the form still rests on the old name.
  await other("businessProfile.updateName", { name: "Harbour Light", requestKey: crypto.randomUUID() });
  const form = sheet(page, "Rename gym");
  const save = form.getByRole("button", { name: "Save name" });
  await form.getByLabel("Gym name").fill("Lighthouse Gym");
  await save.click();
  // The first save stops at the warning and names the colleague's value; a second click on the
  // same button is the consent to replace it.
  await expect(form.getByRole("alert")).toHaveText("The name was changed to Harbour Light meanwhile. Save again to replace it.");
  // The profile is on its way.
  await expect(profile.getByText("Harbour Light")).toBeAttached();
  await save.click();
  await expect(profile.getByText("Gym name saved: Lighthouse Gym.")).toBeVisible();
  await expect(form).toBeHidden();

  const reminders = panel(page, "WhatsApp reminders");
  // The page still shows the earlier number of days. The user touches just the payment checkbox,
  // so the save must keep the colleague's 4 and not write the old number back.
  await other("whatsappReminders.updateSettings", { enabled: true, renewalDaysBefore: 4, paymentReminders: false });
  await reminders.getByRole("checkbox", { name: "Payment reminders" }).click();
  await reminders.getByRole("button", { name: "Save reminders" }).click();
  await expect(reminders.getByText(/^WhatsApp settings saved: .+ renewal 4d before/)).toBeVisible();
  const days = reminders.getByLabel("Days before expiry");
  await expect(days).toHaveValue("4");
  await days.fill("6");
  // This time both sides change the same field: 6 is typed here while the server moves from 4 to
  // 5. The save is refused and 5 is shown as the current value.
  await other("whatsappReminders.updateSettings", { enabled: true, renewalDaysBefore: 5, paymentReminders: false });
  await reminders.getByRole("button", { name: "Save reminders" }).click();
  await expect(reminders.getByText("Changed since you opened it — reload and retry.")).toBeVisible();
  await expect(reminders.getByText("Days before expiry · 5 now")).toBeVisible();
  // The typed 6 survived the refusal, so saving again without another entry writes it.
  await reminders.getByRole("button", { name: "Save reminders" }).click();
  await expect(reminders.getByText(/^WhatsApp settings saved: .+ renewal 6d before/)).toBeVisible();
});
