/*
 * Checks the arrivals log with far more rows than fit on a screen. The real answer to the day's
 * list is fetched and its visits are replaced by 200 made-up guests, numbered down from a counter
 * that the test raises to let new ones arrive. The log is then scrolled and the cards measured,
 * first for gaps and then for standing still.
 */
import { expect, test } from "../journey";
import { openDay } from "./attendance-desk";

const BASE = {
  memberNumber: "0001",
  source: "live",
  confirmedAt: null,
  confirmingStaffDisplayName: null,
  admissionBasis: "covered",
  checkedOutAt: null,
  durationSeconds: null,
};

test("a day of 200 visits scrolls without blank rows, and keeps its place while new ones arrive", async ({ page, trial }) => {
  // The number of the newest guest. At 200 the rows run from Guest 200 to Guest 1; at 203 they run
  // from 203 to 4, still 200 rows.
  let arrived = 200;
  await page.route("**/attendanceVisits/dayList*", async (route) => {
    // Asks the server all the same, so that everything in the answer except the visits stays real.
    const answer = await route.fetch();
    const { json } = await answer.json();
    const branchId = "0b0e8c1a-3c0d-4f5a-9d1b-1e2f3a4b5c6d";
    const visits = Array.from({ length: 200 }, (_, index) => {
      const place = arrived - index;
      // The id hangs on the guest's number and not on the position, so a guest stays the same row
      // when newer ones push it down.
      const id = `0b0e8c1a-3c0d-4f5a-9d1b-${String(place).padStart(12, "0")}`;
      return {
        ...BASE,
        id,
        memberId: id,
        memberName: `Guest ${place}`,
        branchId,
        branchName: "Marine Drive",
        arrivedAt: new Date(Date.now() - index * 1000).toISOString(),
      };
    });
    await route.fulfill({ response: answer, json: { json: { ...json, visits } } });
  });
  await page.clock.install();
  await openDay(page, trial);
  await expect(page.getByText("200 rows · All arrivals")).toBeVisible();

  // Takes the cards that touch a band in the middle of the screen and sorts them by height, since
  // their order in the document need not be the order seen.
  const inView = () =>
    page.getByRole("group", { name: /^Guest / }).evaluateAll((cards) =>
      cards
        .map((card) => ({
          name: card.getAttribute("aria-label"),
          top: Math.round(card.getBoundingClientRect().top),
          bottom: card.getBoundingClientRect().bottom,
        }))
        .filter(({ top, bottom }) => bottom > 100 && top < 500)
        .toSorted((a, b) => a.top - b.top),
    );
  for (let step = 0; step < 25; step += 1) {
    await page.mouse.move(180, 300);
    await page.mouse.wheel(0, 500);
    await page.waitForFunction(() => document.querySelectorAll('[role="group"][aria-label^="Guest"]').length > 0);
    // A gap higher than the one between two cards would be a blank row.
    await expect
      .poll(async () => {
        const cards = await inView();
        // At least two cards are needed, or there would be no gap to measure and an almost empty
        // list would pass.
        return cards.length > 1 && cards.every(({ top }, index) => index === 0 || top - cards[index - 1]!.bottom < 5);
      })
      .toBe(true);
  }

  // Somebody reads there: the list has come to rest.
  await page.clock.runFor(1000);
  const [before] = await inView();
  arrived += 3;
  // Long enough for the page to ask for the list again and receive the three new guests.
  await page.clock.runFor(16_000);
  // The latest arrivals stand above the list, out of view.
  await expect(page.getByText("Guest 203", { exact: true })).toBeAttached();
  // Name and position must both be as before: the same guest at the same height, although three
  // rows were added above.
  await expect.poll(async () => (await inView())[0]).toEqual(before);
});
