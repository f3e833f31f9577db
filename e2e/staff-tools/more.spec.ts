/*
 * Checks the More screen of the staff app: which entries a role finds there, what a sign-out
 * leaves on the phone, and how a chosen theme takes hold. The entry tests are generated from a
 * table of accounts and walk through the links one after another. The sign-out tests look at the
 * files kept in the browser before and after, since the screen alone can't show that they are
 * gone. The theme test reads computed colours, also during a fresh start.
 */
import type { Page } from "@playwright/test";
import { keepCheckInToBeRefused, openSyncedDesk } from "../front-desk/desk";
import { gymFiles, rememberedNames } from "../gym-files";
import { expect, test } from "../journey";
import { signIn } from "../sign-in";

const MORE = "/staff/live/more";

/**
 * Reads the labels in document order, so the comparison covers the order of the entries as well as
 * their presence.
 */
const links = (page: Page) => page.getByRole("link").evaluateAll((all) => all.map((link) => link.getAttribute("aria-label")));

const GYM = ["Team & branches", "Settings", "Gym display"];

for (const { email, entries } of [
  { email: "owner@tovrek.test", entries: [...GYM, "Membership plans", "Announcements", "Notifications", "Needs attention"] },
  { email: "reception@tovrek.test", entries: [...GYM, "Membership plans", "Needs attention"] },
  { email: "trainer@tovrek.test", entries: [...GYM, "Needs attention"] },
]) {
  test(`${email} reaches ${entries.join(", ")} from More`, async ({ page, trial }) => {
    const failures: string[] = [];
    // An uncaught error in the page does not fail a test by itself, so the messages are gathered
    // here and compared once the whole walk is done.
    page.on("pageerror", ({ message }) => failures.push(message));
    await signIn(page, trial, email);
    await page.goto(MORE);
    // Polled because the list may still be filling; an entry too many fails it just as a missing
    // one does.
    await expect.poll(() => links(page)).toEqual(entries);
    for (const entry of entries) {
      await page.getByRole("link", { name: entry }).click();
      await expect(page.getByRole("link", { name: entry })).toBeHidden();
      await expect(page).toHaveURL(/businessId=/);
      // Screens left behind can stay in the document, so only a visible heading tells which one is
      // open.
      await expect(page.getByRole("heading", { level: 1 }).filter({ visible: true })).not.toHaveText("More");
      await page.goBack();
      // The next link can be clicked only when the list is back.
      await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
    }
    expect(failures).toEqual([]);
  });
}

test("a sign-out leaves neither key nor copy of the gym, though the server says nothing, and nothing comes back", async ({ page, trial }) => {
  await signIn(page, trial, "reception@tovrek.test");
  await page.goto("/staff/live");
  await expect(page.getByText("Last synced just now", { exact: true })).toBeVisible();
  // Without a file here, the empty result after the sign-out would prove nothing.
  expect(await gymFiles(page)).toHaveLength(1);
  await page.getByRole("tab", { name: "More" }).click();
  await expect(page.getByText("Divya Menon")).toBeVisible();
  await trial.post("faults", { path: "auth/sign-out", kind: "no-answer", times: 1 });
  await page.getByRole("button", { name: "Sign out", exact: true }).click();
  // The server goes on accepting the session.
  await expect(page).toHaveURL(/\/staff\/login$/);
  await expect(page.getByRole("heading", { level: 1 }).filter({ visible: true })).toBeVisible();
  // A write still under way could bring the files back, so the check waits a second and then looks
  // once instead of polling until it fits.
  await page.waitForTimeout(1000);
  expect([await gymFiles(page), await rememberedNames(page)]).toEqual([[], []]);
});

test("a sign-out names the save that waits on this phone, and discards it only when told to", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  // Leaves one save waiting on the phone, which is the 1 that the warning and its button count.
  await keepCheckInToBeRefused(page, trial, gymId);

  await page.getByRole("tab", { name: "More" }).click();
  await expect(page.getByText("Divya Menon")).toBeVisible();
  const signOut = page.getByRole("button", { name: "Sign out", exact: true });
  await signOut.click();
  const warning = page.getByRole("region", { name: "Unsent saves on this phone" });
  await expect(warning.getByText(/^1 unsent item will be lost\./)).toBeInViewport();
  await warning.getByRole("button", { name: "Keep me signed in" }).click();
  await expect(warning).toBeHidden();
  // Staying signed in must keep the local copy, and the unsent save with it.
  expect(await gymFiles(page)).toHaveLength(1);
  await signOut.click();
  await warning.getByRole("button", { name: "Sign out and discard 1 unsent save" }).click();
  await expect(page.getByRole("button", { name: "Send code" })).toBeVisible();
  expect(await gymFiles(page)).toEqual([]);
});

test("the chosen look holds for every screen at once, and from the first picture of the next start", async ({ page, trial }) => {
  // With a light device, the System theme can't produce the dark ground by itself.
  await page.emulateMedia({ colorScheme: "light" });
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto(MORE);
  const dark = page.getByRole("radio", { name: "Use the Dark theme. Always dim." });
  await expect(page.getByRole("radio", { name: "Use the System theme. Follows your phone." })).toBeChecked();
  await dark.click();
  await expect(dark).toBeChecked();
  // Its tile starts smaller, and settles.
  await expect(dark.locator("div").first()).toHaveCSS("transform", /^(none|matrix\(1, 0, 0, 1, 0, 0\))$/);
  // Several screens may be mounted at once, each with its own main area; the first visible one is
  // measured.
  const ground = () =>
    page
      .getByRole("main")
      .filter({ visible: true })
      .first()
      .evaluate((main) => getComputedStyle(main).backgroundColor);
  await expect.poll(ground).toBe("rgb(10, 15, 28)");
  await page.getByRole("tab", { name: "Attendance" }).click();
  await expect(page.getByRole("heading", { name: "Attendance" })).toBeVisible();
  // Read once, without polling: a screen opened after the choice must already have the colour when
  // its heading shows.
  expect(await ground()).toBe("rgb(10, 15, 28)");

  // An init script runs before the page's own scripts on the next load, so the observer is there
  // for the first thing drawn.
  await page.addInitScript(() => {
    const seen = new Set<string>();
    Object.assign(window, { seenGrounds: seen });
    const note = () => {
      // Counting opacity leaves out screens that are mounted but fully transparent, whose colour
      // nobody sees.
      const shown = [...document.querySelectorAll('[role="main"]')].filter((main) => main.checkVisibility({ opacityProperty: true }));
      for (const main of shown) seen.add(getComputedStyle(main).backgroundColor);
    };
    new MutationObserver(note).observe(document, { subtree: true, childList: true, attributes: true });
  });
  await page.goto(MORE);
  await expect(dark).toBeChecked();
  // The set gathers each ground seen since the start, so a brief flash of the light one would
  // appear as a second colour.
  expect(await page.evaluate(() => [...(window as unknown as { seenGrounds: Set<string> }).seenGrounds])).toEqual(["rgb(10, 15, 28)"]);
});
