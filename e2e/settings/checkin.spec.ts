/*
 * Checks two settings panels against competing changes and broken connections. In the first test
 * an admin and the owner work in separate browser contexts: the admin saves a branch, the owner's
 * older page is refused, reloads and then succeeds. The second test breaks the free-trials request
 * in two ways, compares the keys of both attempts with the stored record, and finally switches the
 * trials off from outside the page.
 */
import { panel } from "../controls";
import { actAs } from "../gym-calls";
import { expect, test } from "../journey";
import { readAgain } from "../members/open-member";
import { sentCalls } from "../sent-calls";
import { openSettings } from "./settings-page";

test("of two people who change the same branch, the second is told and sees the first one's choice", async ({ page, trial, browser, baseURL }) => {
  await openSettings(page, trial, "owner@tovrek.test");
  // A separate context has its own cookies, so two accounts can be signed in at the same time.
  const other = await (await browser.newContext({ baseURL })).newPage();
  await openSettings(other, trial, "admin@tovrek.test");
  const theirs = panel(other, "Branch check-in");
  // The admin has one save button, and its label yields the branch name: "Save Marine Drive"
  // becomes "Marine Drive".
  const name = (await theirs.getByRole("button", { name: /^Save / }).getAttribute("aria-label"))?.slice("Save ".length) ?? "";
  const modes = (place: typeof theirs) => place.getByRole("radiogroup", { name: `Check-in at ${name}` });

  await modes(theirs).getByRole("radio", { name: "Automatic check-in" }).click();
  await theirs.getByRole("button", { name: `Save ${name}` }).click();
  await expect(theirs.getByText(`${name}: Automatic check-in.`)).toBeVisible();

  const mine = panel(page, "Branch check-in");
  // This page was loaded before the admin saved, so its request rests on outdated values and must
  // be refused as a whole.
  await mine.getByRole("button", { name: "Set all staff confirms each check-in" }).click();
  await expect(mine.getByRole("alert")).toHaveText("Settings changed elsewhere. The latest values are being reloaded.");
  await expect(mine.getByText(/^Automatic check-in · changed .+ by Arjun Rao$/)).toBeVisible();
  await expect(modes(mine).getByRole("radio", { name: "Automatic check-in" })).toBeChecked();
  await mine.getByRole("button", { name: "Set all staff confirms each check-in" }).click();
  await expect(mine.getByText("3 branch setting(s) saved.")).toBeVisible();
  await expect(mine.getByText(/^Staff confirms each check-in · changed .+ by Meera Nair$/)).toHaveCount(3);
  await other.context().close();
});

test("free trials are switched on once, whether the request got lost or its answer, and said to be on until a colleague ends them", async ({
  page,
  trial,
  request,
}) => {
  await openSettings(page, trial, "owner@tovrek.test");
  const trials = panel(page, "Member free trials");
  const save = trials.getByRole("button", { name: "Save member free trials" });
  await expect(save).toHaveCount(0);
  // With this fault the request itself gets lost; with "lost-answer" below, the server carries it
  // out but the page hears nothing.
  await trial.post("faults", { path: "memberTrialSettings.set", kind: "no-answer", times: 1 });
  await trials.getByRole("checkbox", { name: "Offer free trials to new members" }).click();
  await save.click();
  await expect(trials.getByRole("alert")).toContainText("May have been saved");
  await trial.post("faults", { path: "memberTrialSettings.set", kind: "lost-answer", times: 1 });
  await save.click();
  await expect(trials.getByText("Member free trials are on.")).toBeVisible();
  await expect(trials.getByRole("alert")).toHaveCount(0);
  await expect(save).toHaveCount(0);
  const [first, second] = await sentCalls(trial, "memberTrialSettings.set");
  // An equal key marks the second attempt as the same request. Version 1 in the record then shows
  // that the setting changed once.
  expect(second?.requestKey).toBe(first?.requestKey);
  expect(await trial.get("records?kind=gyms")).toContainEqual(expect.objectContaining({ memberTrialsEnabled: true, memberTrialsVersion: 1 }));

  const call = await actAs(request, trial, "owner@tovrek.test");
  await call("memberTrialSettings.set", { enabled: false, requestKey: "journey-trials" });
  await readAgain(page);
  await expect(trials.getByRole("checkbox", { name: "Offer free trials to new members" })).not.toBeChecked();
  await expect(trials.getByText("Member free trials are on.")).toBeHidden();
});
