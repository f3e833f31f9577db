import type { Page } from "@playwright/test";
import { expect, type Trial, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";
import { newVisitsOf, openSyncedDesk, SAMPLE_GYM, type StoredMember, waitForSync } from "./desk";

const SECOND_GYM = "Hillside Yoga Room";

const idOfGym = async (trial: Trial, name: string) =>
  (await trial.get<{ id: string; name: string }[]>("records?kind=gyms")).find((gym) => gym.name === name)!.id;
const openMembers = (page: Page) => page.getByRole("tab", { name: "Members" }).click();
/** The rows in view, from the top. */
const rows = (page: Page) => page.getByRole("button", { name: /^[^,]+, \d{4}, / });
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const scrollToEnd = (page: Page) => button(page, "Load more members").scrollIntoViewIfNeeded();

async function search(page: Page, text: string): Promise<void> {
  await page.getByLabel("Search members").first().fill(text);
  await page.keyboard.press("Enter");
  await expect(page.getByText(`Search results for “${text}”`)).toBeVisible();
}

for (const network of ["with", "without"]) {
  test(`three taps lead from the search to the recorded visit ${network} a network`, async ({ page, trial, context }) => {
    const gymId = await idOfGym(trial, SECOND_GYM);
    const members = await trial.get<(StoredMember & { gymId: string })[]>("records?kind=members");
    const member = members.find((candidate) => candidate.gymId === gymId && candidate.status === "active")!;
    const visits = await newVisitsOf(trial, member.id);
    await signIn(page, trial, "both@tovrek.test");
    await page.goto(`/staff/live/members?businessId=${gymId}`);
    await waitForSync(page);
    await page.waitForLoadState("networkidle");
    if (network === "without") await context.setOffline(true);

    await search(page, member.memberNumber);
    await rows(page).first().click();
    await button(page, "Check in").click();
    await button(page, "Record live check-in").click();
    await expect(page.getByText(network === "with" ? "Live check-in recorded" : "Saved on this phone", { exact: true })).toBeVisible();
    if (network === "with") expect(await visits()).toHaveLength(1);
  });
}

test("the place in the list is kept while a member far down is checked in", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await openMembers(page);
  for (const shown of [200, 300]) {
    await scrollToEnd(page);
    await expect(page.getByText(`Members · ${shown} shown`)).toBeAttached();
  }
  const row = page
    .getByRole("button", { name: /, (?!Archived)[^,]+, [^,]+$/ })
    .and(rows(page))
    .last();
  await row.scrollIntoViewIfNeeded();
  const [name, place] = [await row.getAttribute("aria-label"), await row.boundingBox()];
  await row.click();
  await button(page, "Check in").click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Record live check-in").click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  await button(page, "Back to member details").click();
  await button(page, "Back to members").click();
  await waitForSync(page);
  expect(await button(page, name!).boundingBox()).toEqual(place);
});

test("a part of the members is found to its last, whatever their numbers", async ({ page, trial, context }) => {
  const { gymId } = await openSyncedDesk(page, trial, "owner@tovrek.test");
  await page.goto(`/staff/live/members?businessId=${gymId}&segment=expiring`);
  const chip = page.getByRole("radio", { name: /^Expiring · \d+$/ });
  await expect(chip).toBeChecked();
  const count = Number((await chip.getAttribute("aria-label"))?.split(" · ")[1]);
  await scrollToEnd(page);
  await expect(page.getByText(`Members · ${count} shown · saved on this phone`)).toBeAttached();
  await context.setOffline(true);
  await page.getByRole("radio", { name: /^Archived/ }).click();
  await expect(rows(page).first()).toHaveAccessibleName(/, Archived, /);
});

test("before this phone holds the gym, the server's pages are listed and a failed one is asked for again", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await trial.post("faults", { path: "staffSync.pull", kind: "status", status: 503, times: 100 });
  await page.goto(`/staff/live/members?businessId=${await idOfGym(trial, SAMPLE_GYM)}`);
  await expect(page.getByText("Members · 25 shown", { exact: true })).toBeVisible();
  await trial.post("faults", { path: "members.list", kind: "status", status: 500, times: 1 });
  await scrollToEnd(page);
  await expect(page.getByText("The next page could not be loaded. Try again.")).toBeVisible();
  await button(page, "Try again").click();
  await expect(page.getByText("Members · 50 shown", { exact: true })).toBeAttached();
});

test("a refusal never opens the copy on this phone, a server out of order does", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  await trial.post("faults", { path: "me", kind: "status", status: 500, times: 100 });
  await page.goto(`/staff/live/members?businessId=${gymId}`);
  await expect(page.getByText("Members · 100 shown · saved on this phone · offline")).toBeVisible();
  await trial.post("faults", {});
  await trial.post("faults", { path: "me", kind: "status", status: 403, times: 100 });
  await page.reload();
  await expect(page.getByText("Access removed", { exact: true })).toBeVisible();
  await expect(rows(page)).toHaveCount(0);
});

test("the tab follows when another gym is chosen", async ({ page, trial }) => {
  await signIn(page, trial, "both@tovrek.test");
  await page.goto(`/staff/live/members?businessId=${await idOfGym(trial, SAMPLE_GYM)}`);
  await waitForSync(page);
  await page.getByRole("tab", { name: "Attendance" }).click();
  await page.getByRole("button", { name: /^(Choose a gym|Gym: )/ }).click();
  await page.getByRole("dialog", { name: "Choose a gym" }).getByRole("button", { name: SECOND_GYM }).click();
  await openMembers(page);
  await expect(page.getByText(/^Members · \d shown/)).toBeVisible();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`list and member record can be read and used by everybody, ${colorScheme}`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await openSyncedDesk(page, trial, "owner@tovrek.test");
    await openMembers(page);
    await search(page, "an");
    const check = async () => {
      expect(await seriousFindings(page)).toEqual([]);
      expect(await smallControls(page)).toEqual([]);
    };
    await check();
    await enlargeText(page);
    await expect.poll(() => cutOffTexts(page)).toEqual([]);
    await rows(page).first().click();
    await expect(button(page, "Check in").or(page.getByText("Archived", { exact: true }))).toBeVisible();
    await check();
    expect(await cutOffTexts(page)).toEqual([]);
  });
}
