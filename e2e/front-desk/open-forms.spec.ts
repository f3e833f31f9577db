/*
 * Journeys of staff who are typing in a form, or have left one open, while reads behind it fail or
 * the gym's branches change. Each one brings a form up, sets faults on the trial's server or
 * changes a branch there, waits until the page has met the outcome, and then looks at the same
 * fields again. Faults of one path are met in the order in which they were posted, and a post of
 * "faults" without a body ends them. A wait for an answer must come before the look at the field,
 * or the field is checked before anything could have disturbed it.
 */
import type { Page } from "@playwright/test";
import { button, choose, press } from "../controls";
import { actAs } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { readAgain } from "../members/open-member";
import { moveToNextDay } from "../moment";
import { openTab } from "../open-tab";
import { signIn } from "../sign-in";
import { anActiveMember, openSyncedDesk } from "./desk";

/* Whoever has a form open keeps it, with all that is typed, when something is asked in the background and gets no answer. */

const FAULT = { kind: "status", status: 500, times: 10_000 };
/** Each read is sent twice before anybody hears of its failure. */
const FOR_ONE_READ = 2;

/**
 * Addresses write the path with slashes, "members/get", where the faults name the same call with a
 * dot, "members.get".
 */
const isOf = (call: { url: () => string }, path: string) => call.url().includes(`/${path}`);
/**
 * The listening starts with the call, so an answer that came earlier doesn't count, and two calls
 * awaited in a row need two answers.
 */
const answered = (page: Page, path: string, status: number) => page.waitForResponse((response) => isOf(response, path) && response.status() === status);

async function openPayment(page: Page, trial: Trial): Promise<void> {
  await openSyncedDesk(page, trial);
  // The code of the desk's screens follows the gym's copy.
  await page.waitForLoadState("networkidle");
  // Nobody confirms the session of the form, which then opens offline, and every later check meets a fault.
  await trial.post("faults", { path: "auth/get-session", kind: "no-answer", times: 2 });
  await trial.post("faults", { path: "auth/get-session", ...FAULT });
  await button(page, "Payment").click();
}

test("a payment that is typed while nobody can confirm the session stays, and is recorded once", async ({ page, trial }) => {
  await openPayment(page, trial);
  const amount = page.getByLabel("Reported amount in INR");
  await amount.fill("4321.50");
  // The second failure gives the page time to act on the first one before the amount is looked at.
  await answered(page, "auth/get-session", 500);
  await answered(page, "auth/get-session", 500);
  await expect(amount).toHaveValue("4321.50");
  await trial.post("faults");
  await answered(page, "auth/get-session", 200);
  await page.getByLabel("Search members on roll by name or number").fill("0004");
  await page.keyboard.press("Enter");
  await page.getByRole("radio", { name: / · 0004$/ }).click();
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await choose(page, "Method", "Cash");
  await button(page, "Record pending report").click();
  await expect(page.getByText(/^PAY-/)).toBeVisible();
});

test("a check-in that opens at the second try stays when a third one fails", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  const { id } = await anActiveMember(trial);
  // The order makes the story: 500 and 500 use up the first read, the delayed answer lets the
  // second one succeed, and the last fault fails the third.
  await trial.post("faults", { path: "members.get", ...FAULT, times: FOR_ONE_READ });
  await trial.post("faults", { path: "members.get", kind: "delay", ms: 5000 });
  await trial.post("faults", { path: "members.get", ...FAULT });
  const reads: number[] = [];
  // The phone says that its network is back while the second try is on its way: one more look follows.
  page.on("request", (request) => {
    // Answers are counted, not requests: with two of them in, the request now leaving is the
    // second try, and its delay of five seconds leaves room for the event.
    if (isOf(request, "members/get") && reads.length === FOR_ONE_READ) void page.evaluate(() => window.dispatchEvent(new Event("online")));
  });
  page.on("response", (response) => {
    if (isOf(response, "members/get")) reads.push(response.status());
  });
  await page.goto(`/staff/live/members/check-in/${id}?businessId=${gymId}`);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  // The branch was chosen before the last two failures, so the check-in below can be recorded only
  // if the form outlived them.
  await expect.poll(() => reads).toEqual([500, 500, 200, 500, 500]);
  await press(page, "Record live check-in");
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
});

test("whoever comes back to a form finds what was typed, and no branch that a colleague has closed meanwhile", async ({ page, trial, request }) => {
  const call = await actAs(request, trial, "owner@tovrek.test");
  const { branch } = await call("branches.create", { name: "Annex" });
  // Two forms can hold a radio of this name, one of them behind another tab. With the filter,
  // hidden also holds when no visible one is left.
  const annex = page.getByRole("radio", { name: "Annex" }).filter({ visible: true });
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  await press(page, "Add member");
  const name = page.getByLabel("Member name (required)");
  await name.fill("Rani Paul");
  await annex.click();
  await openTab(page, "Today");
  await press(page, "Payment");
  const amount = page.getByLabel("Reported amount in INR");
  await amount.fill("4321.50");
  await annex.click();

  // The branch closes on the server, past the page, which still offers it until it reads again.
  await call("branches.deactivate", { branchId: branch.id });
  await readAgain(page);
  // Once the branch is gone the new list has surely arrived, which gives the check of the amount
  // its meaning.
  await expect(annex).toBeHidden();
  await expect(amount).toHaveValue("4321.50");
  await press(page, "Back to live staff home");
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(name).toBeVisible();
  await expect(annex).toBeHidden();
  await expect(name).toHaveValue("Rani Paul");
});

test("what is typed in Finance soon after a return, or over midnight, stays while the network is not back yet", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/finance");
  await expect(page.getByRole("radiogroup", { name: "Finance sections" })).toBeVisible();
  await openTab(page, "Attendance");
  const letRightsFail = await holdRequests(page, "**/financeCapabilities/mine*");
  await page.getByRole("tab", { name: "Finance" }).click();
  await choose(page, "Finance sections", "Opening balances");
  await press(page, "Record opening balance");
  const name = page.getByLabel("Supplier name");
  await choose(page, "Kind of balance", "Gym owes a supplier");
  await name.fill("Old Linen House");
  // The rights are still being asked for at this point, so the fault is in place before their
  // requests are let go.
  await trial.post("faults", { path: "*", ...FAULT });
  // Functions, not promises: each cause must wait for its own round, after the listener below is
  // set.
  for (const fail of [async () => letRightsFail(), () => moveToNextDay(page).then(() => readAgain(page))]) {
    // Set before the cause and awaited after it, since a quick failure would otherwise pass
    // unseen.
    const failed = answered(page, "financeCapabilities/mine", 500);
    await fail();
    await failed;
    await answered(page, "financeCapabilities/mine", 500);
    await expect(name).toHaveValue("Old Linen House");
  }
  await trial.post("faults");
  // A successful answer redraws too, so the name is checked once more after it.
  await answered(page, "financeCapabilities/mine", 200);
  await expect(name).toHaveValue("Old Linen House");
});
