/*
 * Tests the screen that shows a gym's check-in code, from opening it to the ways it ends: a hidden
 * page, a reload, leaving, closing by hand and a crash. Codes are read from a screenshot, as a
 * scanner would see them, and the server's display records tell how many were opened and which are
 * still open. Two clocks are moved apart from each other: the page's own through Playwright, and
 * the server's through the trial.
 */
import type { Locator, Page } from "@playwright/test";
import jsQr from "jsqr";
import { PNG } from "pngjs";
import { button } from "../controls";
import { openSyncedDesk } from "../front-desk/desk";
import { expect, type Trial, test } from "../journey";
import { seriousFindings, smallControls } from "../page-checks";
import { openSession } from "../sign-in";

/**
 * A display without a `closedAt` is still open.
 */
type StoredDisplay = { id: string; closedAt: string | null; challenges: unknown[] };

const code = { name: "Gym check-in code for Marine Drive" };

/** The display's own page of the sample gym, with the branch chosen. */
async function openDisplayPage(page: Page, trial: Trial, email: string): Promise<void> {
  // The page's request context shares its cookies with the page, so this signs the browser in
  // without going through a form.
  await openSession(page.request, trial.origin, email);
  const [gym] = await trial.get<{ id: string }[]>("records?kind=gyms");
  await page.goto(`/staff/live/display?businessId=${gym!.id}`);
  await chooseBranch(page);
}

/** The screen before it can offer the same branches: the choice waits for the display's own heading. */
async function chooseBranch(page: Page): Promise<void> {
  await expect(page.getByRole("heading", { name: "Gym QR display" })).toBeVisible();
  // Of two screens that offer the same branch, only the one in sight may be clicked.
  await page.getByRole("radio", { name: "Marine Drive" }).filter({ visible: true }).click();
}

/** What a member's phone reads off the screen. */
async function readCode(shown: Locator): Promise<string | undefined> {
  // The decoder wants raw pixels, four bytes to each, so the PNG is unpacked first. A picture
  // without a readable code gives undefined, and a polling caller then simply tries again.
  const { data, width, height } = PNG.sync.read(await shown.screenshot());
  return jsQr(new Uint8ClampedArray(data), width, height)?.data;
}

test("the display on a second browser: codes change, and it outlives a hidden page, a lost network and a crash", async ({ page, trial, browser }) => {
  const displays = () => trial.get<StoredDisplay[]>("records?kind=gymDisplays");
  const openOnes = async () => (await displays()).filter(({ closedAt }) => closedAt === null).length;
  await openSession(page.request, trial.origin, "owner@tovrek.test");
  // Installed before the page loads, so that its timers obey `runFor` and minutes pass at once.
  await page.clock.install();
  await page.goto("/staff/live/attendance");
  await button(page, "Open QR display").click();
  await chooseBranch(page);
  // A double click must open a single display; the count of one record further down depends on it.
  await button(page, "Open display").dblclick();
  const shown = page.getByRole("img", code);
  await expect(shown).toBeVisible();
  const first = await readCode(shown);
  expect(first).toMatch(/^tvkg1_[\w-]{43}$/);

  await page.clock.runFor(31_000);
  // The new code comes over the network after the timer has fired, so the picture is read
  // repeatedly until it differs.
  await expect.poll(() => readCode(shown)).not.toBe(first);
  const second = await readCode(shown);

  await page.context().setOffline(true);
  // Three minutes without a network outlast the code on the screen, which has to give way to the
  // notice instead of staying up.
  await page.clock.runFor(180_000);
  await expect(page.getByText("Code expired — reconnecting").first()).toBeVisible();
  await page.context().setOffline(false);
  // Gives the page's timers the time to try again now that the network is back.
  await page.clock.runFor(6_000);
  await expect(shown).toBeVisible();
  expect(await readCode(shown)).not.toBe(second);
  // Still one record: after the lost network the page went on with the same display and did not
  // open another.
  expect(await displays()).toHaveLength(1);

  await hide(true);
  // The page closes its display by a call of its own, so the records are polled until none is
  // open.
  await expect.poll(openOnes).toBe(0);
  await hide(false);
  await expect(shown).toBeVisible();
  // Coming back opened a second display and left the first one closed: two in all, one open.
  expect([(await displays()).length, await openOnes()]).toEqual([2, 1]);

  // Nobody hears of a crash: the branch is free again two minutes later.
  await page.route("**/gymDisplay/close", (route) => route.abort());
  // Its closing call is blocked, so the server goes on counting this display as open, as after a
  // crash.
  await page.close();
  // A new context has no cookies of the first, which makes it a second browser that must sign in
  // for itself.
  const other = await (await browser.newContext({ baseURL: trial.origin })).newPage();
  await openDisplayPage(other, trial, "owner@tovrek.test");
  await button(other, "Open display").click();
  await expect(other.getByText("Display already open")).toBeVisible();
  // Moves the server's clock 125 seconds on, just past the two minutes, instead of waiting for
  // them.
  await trial.post("clock", { now: new Date(Date.now() + 125_000).toISOString() });
  await button(other, "Open display").click();
  await expect(other.getByRole("img", code)).toBeVisible();
  await trial.post("clock", { now: null });
  await other.context().close();

  async function hide(hidden: boolean) {
    await page.evaluate(
      (state) => {
        // An own property on the document hides the browser's read-only one. It must be
        // configurable, or the second call could not set it again; and as setting it fires
        // nothing, the event is sent by hand.
        Object.defineProperty(document, "visibilityState", { value: state, configurable: true });
        document.dispatchEvent(new Event("visibilitychange"));
      },
      hidden ? "hidden" : "visible",
    );
  }
});

test("a page that is loaded anew, or left, closes its display, so that another opens at once", async ({ page, trial }) => {
  // The second round loads the page while the first display is open, so it succeeds only if
  // loading anew has freed the branch.
  for (let round = 0; round < 2; round += 1) {
    await openDisplayPage(page, trial, "reception@tovrek.test");
    await button(page, "Open display").click();
    await expect(page.getByRole("img", code)).toBeVisible();
  }
  await button(page, "Back to staff home").click();
  await expect(page.getByRole("tab", { name: "Today" })).toBeVisible();
  await button(page, "QR display").click();
  await chooseBranch(page);
  await button(page, "Open display").click();
  await expect(page.getByRole("img", code)).toBeVisible();
  await button(page, "Close display").click();
  await expect(page.getByText("Display is closed. Open it again to show a new code.")).toBeVisible();
  // Three were opened, two in the rounds and one after coming back from staff home, and by now
  // none is open.
  expect((await trial.get<StoredDisplay[]>("records?kind=gymDisplays")).map(({ closedAt }) => closedAt === null)).toEqual([false, false, false]);
});

test("without a network the display leads back to the tabs, and opens once there is one", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial);
  await button(page, "QR display").click();
  // The way back stands there from the start, but on a page that another one soon replaces.
  await expect(button(page, "Open display")).toBeVisible();
  await button(page, "Back to staff home").click();
  await context.setOffline(true);
  await button(page, "QR display").click();
  await expect(button(page, "Try again")).toBeVisible();
  await button(page, "Back to staff home").click();
  await button(page, "QR display").click();
  await expect(button(page, "Try again")).toBeVisible();
  await context.setOffline(false);
  // Nobody presses "Try again" here: the page has to notice the network by itself.
  await expect(button(page, "Open display")).toBeVisible();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`a code can be read in ${colorScheme}, and the display meets the accessibility rules`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await openDisplayPage(page, trial, "admin@tovrek.test");
    // Checked before the display opens and again with the code on the screen, since the two states
    // show different controls.
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await button(page, "Open display").click();
    const shown = page.getByRole("img", code);
    await expect(shown).toBeVisible();
    expect(await readCode(shown)).toMatch(/^tvkg1_/);
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
  });
}
