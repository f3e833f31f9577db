/*
 * Checks the tab bar of the live screens: which tabs and bell a role gets, where a press leads,
 * what a tab keeps while another is open, and when its code is loaded. A press on the tab that is
 * already open leads back to its first screen unless unsaved input is in the way, and several
 * tests turn on that difference. The last group blocks service workers, so that the page itself
 * has to cope with a missing network or server.
 */
import { button } from "../controls";
import { openSyncedDesk } from "../front-desk/desk";
import { expect, test } from "../journey";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { openPermissions } from "../team/team-page";

/**
 * In the order of the bar, since the test compares the lists position by position.
 */
const ALL = ["Today", "Members", "Attendance", "Finance", "More"];

// The accounts differ in two ways: the trainer lacks Members, and only the owner has a bell.
for (const { email, tabs, bell } of [
  { email: "owner@tovrek.test", tabs: ALL, bell: "Notifications, 5 unread" },
  { email: "reception@tovrek.test", tabs: ALL, bell: null },
  { email: "trainer@tovrek.test", tabs: ALL.filter((tab) => tab !== "Members"), bell: null },
]) {
  test(`${email} sees the tabs ${tabs.join(", ")}`, async ({ page, trial }) => {
    await signIn(page, trial, email);
    await page.goto("/staff/live/attendance");
    await expect(page.getByRole("heading", { name: "Attendance" })).toBeVisible();
    // Reads the labels of all tabs in page order, so a missing, extra or misplaced tab fails.
    // evaluateAll does not wait for elements, hence the poll.
    await expect.poll(() => page.getByRole("tab").evaluateAll((buttons) => buttons.map((button) => button.getAttribute("aria-label")))).toEqual(tabs);
    // Looks for a bell under any number first, so that a role without one cannot pass by having a
    // different count.
    await expect(page.getByRole("button", { name: /^Notifications/ })).toHaveCount(bell ? 1 : 0);
    if (bell) await expect(page.getByRole("button", { name: bell })).toBeVisible();
  });
}

test("after a start without a network, what the role opens is there as soon as the network is", async ({ page, trial, context }) => {
  await openSyncedDesk(page, trial, "owner@tovrek.test");
  // The goto below happens offline and needs an active worker to answer it.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await page.goto("/staff/live");
  // Must come before the check for the hidden tab, which would also hold on an empty page.
  await expect(page.getByRole("button", { name: "Find a member" })).toBeVisible();
  await expect(page.getByRole("tab", { name: "Members" })).toBeHidden();
  await context.setOffline(false);
  // There is no reload after the network returns; the page has to add the tab, the bell and the
  // check-in by itself.
  await expect(page.getByRole("tab", { name: "Members" })).toBeVisible();
  await expect(page.getByRole("button", { name: /^Notifications/ })).toBeVisible();
  await expect(page.getByRole("button", { name: "Check in", exact: true })).toBeVisible();
});

test("the bell opens the inbox of the More tab, and the tab leads back to its first screen", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/attendance");
  await page.getByRole("button", { name: /^Notifications/ }).click();
  await expect(page.getByRole("heading", { name: "Notifications" })).toBeVisible();
  await expect(page.getByRole("tab", { name: "More" })).toHaveAttribute("aria-selected", "true");
  await page.getByRole("tab", { name: "More" }).click();
  await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
  // Goes from More straight to Attendance: the inbox that the tab press left is not visited again.
  await page.goBack();
  await expect(page.getByRole("heading", { name: "Attendance" })).toBeVisible();
});

test("the keyboard alone leads from Today to Settings", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live");
  // The order counts, as the Settings link is on the More screen. Locators search only when used,
  // so the second can be written down before its link exists.
  for (const [control, heading] of [
    [page.getByRole("tab", { name: "More" }), "More"],
    [page.getByRole("link", { name: "Settings" }), "Settings"],
  ] as const) {
    // Moves the focus one step at a time until it rests on the control. If the keyboard cannot
    // reach it, the loop runs until the test times out.
    while (!(await control.evaluate((element) => element === document.activeElement))) await page.keyboard.press("Tab");
    await page.keyboard.press("Enter");
    await expect(page.getByRole("heading", { name: heading, exact: true })).toBeVisible();
  }
});

test("a press on the open tab leaves a filled form as it is, and an empty one for the tab's first screen", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/members");
  await button(page, "Add member").click();
  const name = page.getByLabel("Member name (required)");
  await name.fill("Rani Paul");
  await page.getByRole("tab", { name: "Members" }).click();
  // By the time another tab was looked at, the press has done all that it does.
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(page.getByRole("heading", { name: "Finance", exact: true })).toBeVisible();
  // This press comes from another tab, so it only shows Members as it was left, with the form
  // still open.
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(name).toHaveValue("Rani Paul");
  // Emptied, the form holds nothing to lose, so the same press now closes it.
  await name.fill("");
  await page.getByRole("tab", { name: "Members" }).click();
  await expect(page.getByRole("heading", { name: "Members", exact: true })).toBeVisible();

  await openPermissions(page, "Divya Menon");
  await button(page, "Edit permissions").click();
  const tick = page.getByRole("checkbox", { name: "Can send announcements" });
  // The test flips whatever is set and later expects the opposite, so it does not depend on how
  // the permission starts out.
  const before = await tick.isChecked();
  await tick.click();
  // The edit is in the More tab, so this is a press on the open tab, and the changed tick must
  // hold it back. The detour over Finance then gives a late effect time to show.
  await page.getByRole("tab", { name: "More" }).click();
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(page.getByRole("heading", { name: "Finance", exact: true })).toBeVisible();
  await page.getByRole("tab", { name: "More" }).click();
  await expect(tick).toBeChecked({ checked: !before });
  // Drops the change, after which nothing stands in the way of the next press.
  await button(page, "Cancel edit").click();
  await page.getByRole("tab", { name: "More" }).click();
  // Also where a link has opened the tab elsewhere.
  await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
});

test("what keeps a press on the open tab from leading back comes into view, and once it is saved the way is free", async ({ page, trial }) => {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/more");
  await page.getByRole("link", { name: "Settings" }).click();
  const days = page.getByLabel("Days before expiry");
  await days.fill("9");
  // Scrolls the changed field out of view. Without this, and the check that it worked, the field
  // could be in view after the press without the page having done anything.
  await page.getByRole("heading", { name: "Settings", exact: true }).scrollIntoViewIfNeeded();
  await expect(days).not.toBeInViewport();
  await page.getByRole("tab", { name: "More" }).click();
  await expect(days).toBeInViewport();
  await button(page, "Save reminders").click();
  // Until the save is confirmed the field still counts as changed, and a press made too early
  // would be held back again.
  await expect(page.getByText(/^WhatsApp settings saved: /)).toBeVisible();
  await page.getByRole("tab", { name: "More" }).click();
  await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
});

test("a tab's code comes when the tab is first opened, and going back to it draws nothing anew", async ({ page, trial }) => {
  const scripts: string[] = [];
  // Listens from before the sign-in, so that scripts loaded early are in the first count and are
  // not taken for those of the Finance tab.
  page.on("request", (request) => {
    if (request.resourceType() === "script") scripts.push(request.url());
  });
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/more");
  await expect(page.getByText("Harbour Strength Club")).toBeVisible();
  const atFirst = scripts.length;
  await page.getByRole("tab", { name: "Finance" }).click();
  await expect(page.getByRole("heading", { name: "Finance" })).toBeVisible();
  // Lets the tab's own requests end, so that nothing that is still arriving is later mistaken for
  // a redraw of More.
  await page.waitForLoadState("networkidle");
  await expect(page.getByRole("region", { name: "Money collected" })).toBeVisible();
  await expect(page.getByRole("img", { name: /^Collected by plan/ })).toBeVisible();
  // At least one script was requested after the press, so the tab's code did not come with the
  // first screen.
  expect(scripts.length).toBeGreaterThan(atFirst);

  // The calls made so far; the slice below leaves them out, so that only an unread call made on
  // the way back counts.
  const calls = await sentCalls(trial);
  // The array stays in the page and the observer goes on filling it after this call returns. The
  // handle lets the test read it at the end.
  const changes = await page.evaluateHandle(() => {
    const seen: string[] = [];
    new MutationObserver((records) => {
      // Keeps the text of each added node, so a failure shows what was drawn and not just that
      // something was.
      for (const { addedNodes } of records) for (const node of addedNodes) seen.push(node.textContent ?? "");
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
    return seen;
  });
  await page.getByRole("tab", { name: "More" }).click();
  await expect(page.getByRole("heading", { name: "More", exact: true })).toBeVisible();
  // Waits until the tab has asked for its news. Before that, an empty list could merely mean that
  // nothing had happened yet.
  await expect.poll(async () => (await sentCalls(trial)).slice(calls.length).map(({ path }) => path)).toContain("staffNotifications.unread");
  expect(await changes.jsonValue()).toEqual([]);
});

test.describe("in a browser that keeps no files", () => {
  // A worker's own requests would still reach the server of a page that is offline.
  test.use({ serviceWorkers: "block" });

  test("without a network the front desk opens, and any other screen as soon as the network is back", async ({ page, trial, context }) => {
    // Each script's address with its state. One that fails never turns to "here", so the wait
    // below would not end with half the code loaded.
    const scripts = new Map<string, "coming" | "here">();
    page.on("request", (request) => request.resourceType() === "script" && scripts.set(request.url(), "coming"));
    // Fires for requests of every kind; those not noted as scripts above are passed over.
    page.on("requestfinished", (request) => scripts.has(request.url()) && scripts.set(request.url(), "here"));
    await signIn(page, trial, "owner@tovrek.test");
    await page.goto("/staff/live");
    await expect(page.getByText("Last synced just now")).toBeVisible();
    // The sync must be over before the network goes, and after it the code of the desk's other
    // screens, which is awaited next.
    await expect(page.getByRole("button", { name: "Sync now" })).toBeEnabled();
    // The code of the front desk's screens follows the gym's copy.
    await expect.poll(() => [...scripts.keys()].some((url) => url.includes("/record-")) && [...scripts.values()].every((state) => state === "here")).toBe(true);
    await context.setOffline(true);
    // Opens offline because both the gym's copy and the screen's code have arrived by now.
    await page.getByRole("tab", { name: "Members" }).click();
    await expect(page.getByRole("heading", { name: "Members" })).toBeVisible();
    await page.getByRole("tab", { name: "Finance" }).click();
    await expect(page.getByText("Needs internet. This screen opens when the connection is back.")).toBeVisible();
    // The notice belongs to the Finance screen alone and must not stay behind over one that works.
    await page.getByRole("tab", { name: "Members" }).click();
    await expect(page.getByText("Needs internet. This screen opens when the connection is back.")).toBeHidden();
    // Finance has to be the open tab when the network returns, because it is then expected to open
    // without another press.
    await page.getByRole("tab", { name: "Finance" }).click();
    await context.setOffline(false);
    await expect(page.getByRole("heading", { name: "Finance" })).toBeVisible();
  });

  test("while the server is out of reach, the page asks for a screen's code again every few seconds only", async ({ page, trial }) => {
    await signIn(page, trial, "owner@tovrek.test");
    await page.goto("/staff/live");
    await expect(page.getByText("Last synced just now")).toBeVisible();
    // From then on it keeps what it loads.
    await page.waitForFunction(() => caches.match("/"));
    // Every request fails from here on, but the browser still takes itself to be online, unlike
    // with setOffline. The page therefore gets no signal to wait for and has to space its attempts
    // itself.
    await page.route("**/*", (route) => route.abort());
    const asked: string[] = [];
    // Notes the kind of each request for the app's built files. Scripts are counted alone to see
    // the repetitions, and all kinds together for the upper limit.
    page.on("request", (request) => new URL(request.url()).pathname.startsWith("/_expo/") && asked.push(request.resourceType()));
    await page.getByRole("tab", { name: "Finance" }).click();
    // More than two script requests show that the page does try again; the limit below then shows
    // that it does not do so without a pause.
    await expect.poll(() => asked.filter((kind) => kind === "script").length).toBeGreaterThan(2);
    // Some twenty with what was just being kept; without end it would be hundreds by now.
    expect(asked.length).toBeLessThan(100);
  });
});
