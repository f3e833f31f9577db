/*
 * Drives the list of members, its search, its segments and the way into a record and back. The
 * list has two sources: the copy saved on the phone, which first shows 100 members, and the
 * server's pages of 25. `openSyncedDesk` leads to the first, `openLiveList` to the second by
 * making the sync fail before the list opens. Faults and ended access are set through `trial`, a
 * colleague's changes are made outside the page, and the tests then look at what the list makes of
 * them. `readOn` goes one step at a time and is mostly polled until the wanted number is shown.
 */
import type { Locator, Page } from "@playwright/test";
import { button, doubleTap } from "../controls";
import { actAs } from "../gym-calls";
import { holdRequests } from "../hold-requests";
import { expect, type Trial, test } from "../journey";
import { openTab } from "../open-tab";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { sentCalls } from "../sent-calls";
import { signIn } from "../sign-in";
import { anActiveMember, openSyncedDesk, pressCheckIn, SAMPLE_GYM, searchMembers, waitForSync } from "./desk";

/** Each row says name, number, caption and date. */
const rows = (page: Page) => page.getByRole("button", { name: /, \d{4}, .*, / });

/**
 * Gives the marked part of the text: all of "0012" when the whole is selected, an empty text when
 * there is only a cursor.
 */
const selected = (box: Locator) => box.evaluate((input: HTMLInputElement) => input.value.slice(input.selectionStart!, input.selectionEnd!));

/**
 * Takes a pattern because a chip is called "Expiring" until its count has come and "Expiring · 12"
 * or the like afterwards.
 */
const segment = (page: Page, name: RegExp) => page.getByRole("radio", { name });

const idOfGym = async (trial: Trial, name: string) =>
  (await trial.get<{ id: string; name: string }[]>("records?kind=gyms")).find((gym) => gym.name === name)!.id;

/** Goes to the list's end, where further members come by themselves, and gives how many are shown by now. */
async function readOn(page: Page): Promise<number> {
  // Of the button and the last row, `last` takes whichever stands later in the page, so this
  // reaches the end whether or not a button is shown.
  await page
    .getByRole("button", { name: /^(Load more members|Try again)$/ })
    .or(rows(page).last())
    .last()
    .scrollIntoViewIfNeeded()
    // The list may be laying its rows out anew; whoever asks looks again.
    .catch(() => undefined);
  // "Members · 100 shown · saved on this phone" gives 100. A text without a number gives NaN,
  // which equals no expected count, so a poll goes on.
  return Number((await page.getByText(/ shown( · |$)/).textContent())?.match(/(\d+) shown/)?.[1]);
}

/** The server lists the members because nothing can be saved on this phone yet. */
async function openLiveList(page: Page, trial: Trial): Promise<void> {
  await signIn(page, trial, "reception@tovrek.test");
  // Set after the sign-in and before the list opens, so that no pull can fill the phone first. The
  // high number outlasts the repeated attempts of the sync.
  await trial.post("faults", { path: "staffSync.pull", kind: "status", status: 500, times: 1000 });
  await page.goto(`/staff/live/members?businessId=${await idOfGym(trial, SAMPLE_GYM)}`);
  await expect(page.getByText("Members · 25 shown", { exact: true })).toBeVisible();
}

test("the exact number comes first, rows stay in view while a search runs, and clearing it leads back to the list", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await page.getByRole("button", { name: "Members", exact: true }).click();
  await expect(rows(page).first()).toBeVisible();
  const box = page.getByRole("textbox", { name: "Search members" });
  // Counts the rows in every frame from here on and keeps the lowest count in the page, where the
  // handle reads it later. A list that is empty for a moment would escape a check made only at the
  // end. It must start after the rows are visible, or it would record their absence at the start.
  const fewestRows = await page.evaluateHandle(() => {
    const seen = { fewest: Number.POSITIVE_INFINITY };
    const look = () => {
      // Counts buttons whose label has a number beginning with 00, which the rows before and after
      // this search have to include.
      seen.fewest = Math.min(seen.fewest, document.querySelectorAll('[role="button"][aria-label*=", 00"]').length);
      requestAnimationFrame(look);
    };
    look();
    return seen;
  });
  await box.fill("0012");
  await page.keyboard.press("Enter");
  await expect(page.getByText(/^Search results for “0012” · \d+ shown · saved on this phone$/)).toBeVisible();
  await expect(rows(page).first()).toHaveAccessibleName(/, 0012, /);
  expect(await fewestRows.evaluate(({ fewest }) => fewest)).toBeGreaterThan(0);

  // The next search takes the place of the last one; a second tap sets the cursor.
  await rows(page).first().click();
  await expect(page.getByRole("heading", { name: "Member record" })).toBeVisible();
  await page.goBack();
  // The first tap has to mark the whole text, so that typing replaces it; with a mere cursor the
  // new digits would be added to the old ones.
  await box.tap();
  await expect.poll(() => selected(box)).toBe("0012");
  await page.keyboard.type("0013");
  await expect(box).toHaveValue("0013");
  await box.tap();
  await expect.poll(() => selected(box)).toBe("");

  await page.getByRole("button", { name: "Clear search" }).click();
  // The list must be back at its top, not merely in the page, hence the check against the
  // viewport.
  await expect(page.getByText("Members · 100 shown · saved on this phone")).toBeInViewport();
  await expect(box).toBeInViewport();
});

test("the place in the list is kept while a member far down is checked in", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  // Each call scrolls to the end once and may still read the old number, so it is repeated until
  // 300 members are shown.
  await expect.poll(() => readOn(page)).toBe(300);
  const row = page.getByRole("button", { name: /, \d{4}, (Ends|Expires soon|Expired), / }).last();
  await row.scrollIntoViewIfNeeded();
  // From here on the row is found by its label, since "the last one" may be another row after
  // scrolling or coming back.
  const name = await row.getAttribute("aria-label");
  // Made into text because toBe compares objects by identity, and two measurements are never the
  // same object.
  const placeOf = async () => JSON.stringify(await button(page, name!).boundingBox());
  // The rows that come into view are drawn first, which may move the others.
  let place = "";
  await expect(async () => {
    // Passes once two measurements in a row agree. With tops of 400, 380 and 380 the first round
    // fails against the empty text, the second against 400, and the third passes.
    const before = place;
    place = await placeOf();
    expect(place).toBe(before);
  }).toPass();
  await button(page, name!).click();
  await pressCheckIn(page);
  await page.getByRole("radio", { name: "Marine Drive" }).click();
  await button(page, "Record live check-in").click();
  await expect(page.getByText("Live check-in recorded", { exact: true })).toBeVisible();
  await button(page, "Back to member details").click();
  await button(page, "Back to members").click();
  await waitForSync(page);
  // The visit has been synced by now, so the row must keep its place through the redrawing that
  // this may cause, as well as through the way back.
  await expect.poll(placeOf).toBe(place);
});

test("a screen opens once, however often it is tapped", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  await rows(page).first().dblclick();
  await button(page, "Check in").dblclick();
  await expect(button(page, "Record live check-in")).toBeVisible();
  // One step back has to reach the record and the next one the list. A screen opened twice would
  // still be in front after the first step.
  await page.goBack();
  await expect(button(page, "Check in")).toBeVisible();
  await page.goBack();
  await expect(rows(page).first()).toBeVisible();

  // The list is there at once, with a row where the button was.
  await openTab(page, "Attendance");
  // Screens behind the front one stay in the page and may have a branch choice of the same name,
  // so only the visible one is meant.
  await page.getByRole("radio", { name: "Marine Drive" }).filter({ visible: true }).click();
  await doubleTap(page, button(page, "Find a member to check in"));
  await expect(rows(page).first()).toBeVisible();
  await page.goBack();
  await expect(button(page, "Find a member to check in")).toBeVisible();
});

test("a segment finds its members wherever they stand in the saved copy, as many as its chip says", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  await page.goto(`/staff/live/members?businessId=${gymId}&segment=expiring`);
  const expiring = segment(page, /^Expiring · \d+$/);
  await expect(expiring).toBeChecked();
  // Takes the number out of the chip's label, so "Expiring · 37" gives 37.
  const count = Number((await expiring.getAttribute("aria-label"))?.match(/\d+/)?.[0]);
  // An empty segment would prove nothing about finding members further down.
  expect(count).toBeGreaterThan(0);
  await expect.poll(() => readOn(page)).toBe(count);
});

test("whoever comes back to the list finds a member by the name that a colleague has just put right", async ({ page, trial, request }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  // The sync has to end before the colleague's change. Otherwise the new name could already be in
  // the copy, and coming back to the list would not be tested.
  await waitForSync(page);
  await openTab(page, "More");
  const call = await actAs(request, trial, "owner@tovrek.test");
  const { id: memberId } = await anActiveMember(trial);
  await call("members.update", { memberId, displayName: "Zenobia Quill" });
  await openTab(page, "Members");
  await searchMembers(page, "Zenobia");
  // One text asks for exactly one row, so a second hit would fail as well.
  await expect(rows(page)).toContainText("Zenobia Quill");
});

test("the segments' chips keep their places when the counts arrive, or a tap would meet another one than it was meant for", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  // Holds back the answer with the counts until `tellCounts` is called, so the chip can be
  // measured before and after.
  const tellCounts = await holdRequests(page, "**/gymSummary/today*");
  await page.goto(`/staff/live/members?businessId=${gymId}`);
  // The pattern ends right after the word, which shows that no count is there yet.
  await expect(segment(page, /^Expiring$/)).toBeVisible();
  // In a browser the application's own letters may come after its first screen.
  await page.evaluate(() => document.fonts.ready.then(() => undefined));
  const place = await segment(page, /^Expiring/).boundingBox();
  tellCounts();
  await expect(segment(page, /^Expiring · \d+$/)).toBeVisible();
  // Position and size must both be equal, so the chip needs room for its number from the start.
  expect(await segment(page, /^Expiring/).boundingBox()).toEqual(place);
});

test("without a saved copy the server's pages follow one another, also after one has failed", async ({ page, trial }) => {
  await openLiveList(page, trial);
  // The first page is there already, so the fault meets the calls for the next one.
  await trial.post("faults", { path: "members.list", kind: "status", status: 500, times: 2 });
  await readOn(page);
  await expect(page.getByText("More members unavailable")).toBeVisible();
  await page.getByRole("button", { name: "Try again" }).click();
  await expect.poll(() => readOn(page)).toBe(250);
  await expect(page.getByText("Showing the first 250 records. Search to narrow the list further.")).toBeVisible();
  const pages = await sentCalls(trial, "members.list");
  // 250 members in pages of 25 make ten successful calls. The failed ones are filtered out, and an
  // eleventh would mean that a page was fetched twice.
  expect(pages.filter(({ status }) => status === 200)).toHaveLength(10);

  // Another segment begins again with its own first page instead of going on from the 250.
  await segment(page, /^Expiring/).click();
  await expect(page.getByText("Members · 25 shown", { exact: true })).toBeVisible();
  await expect(rows(page).first()).toHaveAccessibleName(/, Expires soon, /);
});

test("while the first sync still runs the server finds who has not arrived yet; without it nobody is called missing", async ({ page, trial, context }) => {
  // So many members do not fit into the first pull, which leaves the copy incomplete for the rest
  // of the test.
  await trial.post("reset", { members: 900 });
  await signIn(page, trial, "reception@tovrek.test");
  let pages = 0;
  // Lets the first pull through and leaves the later ones without any answer. They neither succeed
  // nor fail, so the first sync goes on running.
  await page.route("**/staffSync/pull*", (route) => {
    pages += 1;
    return pages === 1 ? route.continue() : undefined;
  });
  await page.goto(`/staff/live/members?businessId=${await idOfGym(trial, SAMPLE_GYM)}`);
  await expect(page.getByText("Members · 100 shown · saved on this phone")).toBeVisible();
  // The highest number belongs to a member who has not reached the phone yet. Sorting as text
  // gives the order of the numbers as long as they have equally many digits.
  const last = (await trial.get<{ memberNumber: string }[]>("records?kind=members"))
    .map(({ memberNumber }) => memberNumber)
    .sort()
    .at(-1)!;
  const look = async () => {
    await page.getByRole("textbox", { name: "Search members" }).fill(last);
    await page.keyboard.press("Enter");
  };
  await look();
  // The exact text has no "saved on this phone" after it: this hit came from the server.
  await expect(page.getByText(`Search results for “${last}” · 1 shown`, { exact: true })).toBeVisible();

  await page.getByRole("button", { name: "Clear search" }).click();
  await expect(page.getByText("Members · 100 shown · saved on this phone")).toBeVisible();
  // Without the server only the incomplete copy can be searched, so the list must say that
  // somebody may be missing instead of claiming that nobody was found.
  await context.setOffline(true);
  await look();
  await expect(page.getByText("This phone's copy of the gym is not complete yet, so a member may be missing here. Sync once online.")).toBeVisible();
});

test("access that ends while somebody pages on closes the list, and leads to the sign-out", async ({ page, trial }) => {
  await openLiveList(page, trial);
  // The first page is already shown when the access ends, so the refusal comes with the request
  // for the next one.
  await trial.post("access", { email: "reception@tovrek.test", ended: true });
  await readOn(page);
  await expect(page.getByText("No gym access")).toBeVisible();
  await page.getByRole("button", { name: "Check again" }).click();
  await expect(page.getByRole("heading", { name: "Waiting for approval" })).toBeVisible();
  await expect(page.getByRole("button", { name: "Sign out" })).toBeVisible();
});

test("a refusal never opens the saved copy, a server out of order does", async ({ page, trial }) => {
  const { gymId } = await openSyncedDesk(page, trial);
  // The refusal holds for 1000 calls, so that a repeated attempt cannot slip past it and open the
  // list.
  await trial.post("faults", { path: "me", kind: "status", status: 403, times: 1000 });
  await page.goto(`/staff/live/members?businessId=${gymId}`);
  await expect(page.getByText("Access removed")).toBeVisible();
  // The refusal has to go before the 500 is set, since the same button must now lead to the saved
  // copy.
  await trial.post("faults", {});
  await trial.post("faults", { path: "me", kind: "status", status: 500, times: 1000 });
  await page.getByRole("button", { name: "Try again" }).click();
  await expect(page.getByText("Members · 100 shown · saved on this phone · offline")).toBeVisible();
});

test("the tab follows when another gym is chosen, with the form for a new member, and a record gives way to the list", async ({ page, trial }) => {
  // Changes the gym on the Attendance tab, so whatever the Members tab had open stays behind and
  // has to follow by itself.
  const chooseGym = async (name: string) => {
    await openTab(page, "Attendance");
    await page.getByRole("button", { name: /^(Choose a gym|Gym: )/ }).click();
    await page.getByRole("dialog", { name: "Choose a gym" }).getByRole("button", { name }).click();
  };
  await signIn(page, trial, "both@tovrek.test");
  await page.goto(`/staff/live/members?businessId=${await idOfGym(trial, SAMPLE_GYM)}`);
  await waitForSync(page);
  await chooseGym("Hillside Yoga Room");
  await openTab(page, "Members");
  // A single digit before "shown" fits only the small gym: "100 shown" of the other one does not
  // match.
  await expect(page.getByText(/^Members · \d shown/)).toBeVisible();

  await button(page, "Add member").click();
  await expect(page.getByText("(the only branch)")).toBeVisible();
  await chooseGym(SAMPLE_GYM);
  await page.getByRole("tab", { name: "Members" }).click();
  // The form stays open through the change, but its branches must be those of the gym now chosen.
  await expect(page.getByRole("textbox", { name: "Member name (required)" })).toBeVisible();
  await expect(page.getByRole("radio", { name: "Marine Drive" }).filter({ visible: true })).toBeVisible();

  await button(page, "Back to members").click();
  await rows(page).first().click();
  await expect(page.getByRole("heading", { name: "Member record" })).toBeVisible();
  // A record belongs to a member of one gym, so unlike the form it cannot stay open and the list
  // takes its place.
  await chooseGym("Hillside Yoga Room");
  await openTab(page, "Members");
  await expect(page.getByText(/^Members · \d shown/)).toBeVisible();
});

for (const colorScheme of ["light", "dark"] as const) {
  test(`list and member record meet the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    await openSyncedDesk(page, trial, "owner@tovrek.test");
    await page.getByRole("button", { name: "Members", exact: true }).click();
    await expect(rows(page).first()).toBeVisible();
    // No Enter follows, so the box is measured with a text in it while the list is still behind
    // it.
    await page.getByRole("textbox", { name: "Search members" }).fill("an");
    expect([await seriousFindings(page), await smallControls(page)]).toEqual([[], []]);
    await enlargeText(page);
    // Polled because the layout may need a moment to settle after the text has grown.
    await expect.poll(() => cutOffTexts(page)).toEqual([]);

    await searchMembers(page, "0012");
    // Even with large text on a screen 640 high, at least half of the found row must be in view
    // without scrolling.
    await expect(page.getByRole("button", { name: /, 0012, / })).toBeInViewport({ ratio: 0.5 });
    await rows(page).first().click();
    await expect(button(page, "Check in")).toBeVisible();
    expect([await cutOffTexts(page), await seriousFindings(page), await smallControls(page)]).toEqual([[], [], []]);
  });
}

test("counts that change leave the row of segments where a finger has moved it", async ({ page, trial }) => {
  await openSyncedDesk(page, trial);
  await openTab(page, "Members");
  const segments = page.getByRole("radiogroup", { name: "Members to show" }).getByRole("radio");
  const { y } = (await segments.first().boundingBox())!;
  // Sends raw touch events through the browser's debugging protocol, so that the row is moved by a
  // finger and not by a scroll command.
  const touch = await page.context().newCDPSession(page);
  // Each swipe goes from 300 to 40, in eleven moves of at most 25 pixels, so four of them drag the
  // row up to 1040 pixels to the left.
  for (let swipe = 0; swipe < 4; swipe += 1) {
    await touch.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x: 300, y: y + 20 }] });
    for (let at = 290; at >= 40; at -= 25) await touch.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: [{ x: at, y: y + 20 }] });
    await touch.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  }
  await expect(segments.last()).toBeInViewport({ ratio: 1 });
  await segments.first().evaluate(async (chip) => {
    // Lengthens the count by hand in the first chip, which is out of sight by now. This relies on
    // the count being the last element inside the chip's last element.
    chip.lastElementChild!.lastElementChild!.textContent += " · 1,000";
    // Five frames give the page time to react to the new width before the place is checked.
    for (let frame = 0; frame < 5; frame += 1) await new Promise(requestAnimationFrame);
  });
  // The longer chip may push the others a little, so half of the last one is enough. A row that
  // sprang back to its start would hide it.
  await expect(segments.last()).toBeInViewport({ ratio: 0.5 });
});
