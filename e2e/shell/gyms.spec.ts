/*
 * Drives the live staff screens through the gym picker and through links that carry a businessId,
 * and checks which gym is open after each step. The picker's button bears the name of the open
 * gym, so the same control both switches gyms and proves the result. The trial object stages what
 * the page cannot do itself: it reads stored records, makes calls fail and ends access. Faults and
 * access changes have to be posted before the step that is meant to run into them.
 */
import type { Page } from "@playwright/test";
import { expect, type Trial, test } from "../journey";
import { signIn } from "../sign-in";
import { acceptTerms } from "../start/sign-in-by-hand";

const HARBOUR = "Harbour Strength Club";
const HILLSIDE = "Hillside Yoga Room";

/**
 * Finding this button proves which gym is open, not merely that there is a picker.
 */
const picker = (page: Page, gym: string) => page.getByRole("button", { name: `Gym: ${gym}. Change gym` });

/**
 * The pattern takes both names of the button, so this works for a first choice as well as for a
 * switch. It returns right after the press without waiting for the gym, because a "Switch gyms?"
 * question may come first; callers check the outcome themselves.
 */
async function chooseGym(page: Page, gym: string): Promise<void> {
  await page.getByRole("button", { name: /^(Choose a gym|Gym: )/ }).click();
  await page.getByRole("dialog", { name: "Choose a gym" }).getByRole("button", { name: gym }).click();
}

test("staff of two gyms choose one before anything of a gym loads", async ({ page, trial }) => {
  await signIn(page, trial, "both@tovrek.test");
  await page.goto("/staff/live/attendance");
  await expect(page.getByText("Pick a gym to load this screen. Nothing loads until you choose.")).toBeVisible();
  // A missing element counts as hidden too, so the text above must be seen first, or this would
  // pass on a page that is still blank.
  await expect(page.getByRole("tab", { name: "Members" })).toBeHidden();
  await chooseGym(page, HARBOUR);
  await expect(picker(page, HARBOUR)).toBeVisible();
  await expect(page.getByRole("tab", { name: "Members" })).toBeVisible();
});

test("what needs attention in a gym can be seen right after it was chosen", async ({ page, trial }) => {
  await signIn(page, trial, "both@tovrek.test");
  await page.goto("/staff/live");
  await page.getByRole("button", { name: "Choose a gym in More" }).click();
  // The second round starts with a gym already open, so the loop covers a first choice and a
  // switch.
  for (const gym of [HARBOUR, HILLSIDE]) {
    await chooseGym(page, gym);
    await page.getByRole("link", { name: /^Needs attention/ }).click();
    await expect(page.getByText("All clear", { exact: true })).toBeVisible();
    // Back to the screen with the picker, which the next round needs.
    await page.goBack();
  }
});

test("a link opens its gym, and follows when another one is chosen elsewhere", async ({ page, trial }) => {
  const idOf = await gymIds(trial);
  await signIn(page, trial, "both@tovrek.test");
  await page.goto(`/staff/live/finance?businessId=${idOf(HILLSIDE)}`);
  await expect(picker(page, HILLSIDE)).toBeVisible();
  await page.getByRole("tab", { name: "Attendance" }).click();
  // The screen before has the same picker.
  await expect(page.getByRole("heading", { name: "Attendance" })).toBeVisible();
  await expect(picker(page, HILLSIDE)).toBeVisible();
  await chooseGym(page, HARBOUR);
  await expect(picker(page, HARBOUR)).toBeVisible();
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(picker(page, HARBOUR)).toBeVisible();
  // The closing $ makes the address end in the new gym's id, so a leftover id of the first gym
  // fails here. The question mark is escaped because it is an operator in a pattern.
  await expect(page).toHaveURL(new RegExp(`/staff/live/finance\\?businessId=${idOf(HARBOUR)}$`));
});

test("a link to a gym that is closed to its staff says so, and their tab leads to the gym that they have", async ({ page, trial }) => {
  const idOf = await gymIds(trial);
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto(`/staff/live/members?businessId=${idOf(HILLSIDE)}`);
  await expect(page.getByRole("region", { name: "Gym access changed" })).toBeVisible();
  // The address still names the closed gym at this point; the press has to lead away from it, and
  // the search box shows that a member list did open.
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(page.getByRole("textbox", { name: "Search members" })).toBeVisible();
});

test("a save that waits in one gym survives the switch to another and back", async ({ page, trial }) => {
  const idOf = await gymIds(trial);
  await signIn(page, trial, "both@tovrek.test");
  await page.goto("/staff/live/attendance");
  await chooseGym(page, HILLSIDE);
  await openToday(page);

  // The high count makes the fault outlast every repetition of the save, so it keeps waiting
  // through both switches. It must be in place before the form is sent.
  await trial.post("faults", { path: "membershipPayments.report", kind: "no-answer", times: 1000 });
  const members = await trial.get<{ id: string; gymId: string; status: string }[]>("records?kind=members");
  // The member has to belong to the gym in the link. If there were none, the link would carry
  // "undefined" and the test would stop at the form.
  const member = members.find(({ gymId, status }) => gymId === idOf(HILLSIDE) && status === "active");
  await page.goto(`/staff/live/payments/record?businessId=${idOf(HILLSIDE)}&memberId=${member?.id}`);
  await page.getByRole("textbox", { name: "Reported amount in INR" }).fill("500");
  await page.getByRole("button", { name: "Record pending report" }).click();
  await expect(page.getByRole("region", { name: "Saved on this phone" })).toBeVisible();

  // A link must not open another gym over it; the picker may, once staff have read what waits.
  await page.goto(`/staff/live/finance?businessId=${idOf(HARBOUR)}`);
  // The goto before this loads the page afresh, so the waiting save has to come from the phone's
  // storage, not from memory.
  await expect(page.getByRole("region", { name: "Switch gyms in the gym picker" })).toContainText("They wait on this phone");
  // After the link to the other gym even the choice of the gym that holds the save is asked about,
  // hence the confirmation here as well.
  await chooseGym(page, HILLSIDE);
  await page.getByRole("button", { name: "Switch anyway" }).click();
  await chooseGym(page, HARBOUR);
  await expect(page.getByRole("alertdialog", { name: "Switch gyms?" })).toContainText("This phone holds 1 unsent save.");
  await page.getByRole("button", { name: "Switch anyway" }).click();
  await expect(page.getByRole("radiogroup", { name: "Finance sections" })).toBeVisible();
  // Syncs the second gym while the first one's save still waits, which must neither send nor drop
  // it.
  await openToday(page);

  await page.getByRole("tab", { name: "Finance" }).click();
  // Posted without a fault, and before the switch back, so that the save can get through once its
  // gym is open again.
  await trial.post("faults");
  await chooseGym(page, HILLSIDE);
  await page.getByRole("button", { name: "Switch anyway" }).click();
  await openToday(page);
  // The amount is stored in hundredths: the 500 typed into the form becomes 500 × 100 = 50_000.
  const isOurs = (report: { memberId: string; amountMinor: number }) => report.memberId === member?.id && report.amountMinor === 50_000;
  // Exactly one: 0 would mean that the save was lost in a switch, 2 that it was sent twice. It is
  // polled because the save goes out in its own time.
  await expect.poll(async () => (await trial.get<Parameters<typeof isOurs>[0][]>("records?kind=paymentReports")).filter(isOurs).length).toBe(1);
});

test("when the access to one of two gyms ends, the other one opens by itself", async ({ page, trial }) => {
  await signIn(page, trial, "both@tovrek.test");
  await page.goto("/staff/live/attendance");
  await chooseGym(page, HARBOUR);
  await openToday(page);
  // Nothing in the page changes yet; it learns of the ended access from the sync that follows.
  await trial.post("access", { email: "both@tovrek.test", ended: true });
  await page.getByRole("button", { name: "Sync now" }).click();
  await page.getByRole("button", { name: "Open live staff app" }).click();
  await acceptTerms(page);
  // The name may stand in several places, and without first() more than one match would be an
  // error.
  await expect(page.getByText(HILLSIDE).first()).toBeVisible();
  await expect(page.getByRole("tab", { name: "Members" })).toBeVisible();
});

/** Shows the gym's first screen, which syncs it. */
async function openToday(page: Page): Promise<void> {
  await page.getByRole("tab", { name: "Today" }).click();
  await expect(page.getByText(/^Last synced just now/)).toBeVisible();
  // During a sync the button is called "Syncing" and is disabled, so this waits until the sync is
  // over.
  await expect(page.getByRole("button", { name: "Sync now" })).toBeEnabled();
}

/**
 * Reads the gyms once and gives back a lookup by name, so later calls need no await. An unknown
 * name gives undefined.
 */
async function gymIds(trial: Trial): Promise<(name: string) => string | undefined> {
  const gyms = await trial.get<{ id: string; name: string }[]>("records?kind=gyms");
  return (name) => gyms.find((gym) => gym.name === name)?.id;
}
