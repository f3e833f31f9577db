/*
 * Checks how the frame around the live screens looks: accessibility and control size in both
 * colour schemes, and whole texts and tabs at double text size. The page checks return lists of
 * what they found, so an empty list is a pass and a failure shows the culprits.
 */
import { expect, test } from "../journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";
import { signIn } from "../sign-in";

const SCREENS = ["/staff/live/attendance", "/staff/live/more/notifications"];

for (const colorScheme of ["light", "dark"] as const) {
  test.describe(`in the ${colorScheme} scheme`, () => {
    test.use({ colorScheme });

    test("the frame of the live screens passes the accessibility checker", async ({ page, trial }) => {
      await signIn(page, trial, "both@tovrek.test");
      for (const screen of SCREENS) {
        await page.goto(screen);
        await expect(page.getByRole("tab", { name: "More" })).toBeVisible();
        // Otherwise the checks could judge a screen that is about to be replaced.
        await expect(page.getByText(/^Loading/)).toHaveCount(0);
        expect(await seriousFindings(page)).toEqual([]);
        expect(await smallControls(page)).toEqual([]);
      }
    });
  });
}

test("at twice the text size the frame stays whole, tabs included", async ({ page, trial }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  await signIn(page, trial, "owner@tovrek.test");
  for (const screen of SCREENS) {
    await page.goto(screen);
    await expect(page.getByRole("tab", { name: "Members" })).toBeVisible();
    // Repeated for each screen, after its goto has loaded a new page.
    await enlargeText(page);
    expect(await cutOffTexts(page)).toEqual([]);
    // A ratio of 1 wants the whole tab in view; by default a sliver would do.
    for (const tab of await page.getByRole("tab").all()) await expect(tab).toBeInViewport({ ratio: 1 });
  }
});
