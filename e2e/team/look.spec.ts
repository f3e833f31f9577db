/*
 * Runs the same inspection over the team list, a person's page and the permission editor, in light
 * and dark, on a 320 by 640 screen. `check` looks at accessibility findings and control sizes
 * first and enlarges the text only afterwards, so that small controls are judged at their normal
 * size.
 */
import { button, panel } from "../controls";
import { expect, test } from "../journey";
import { cutOffTexts, enlargeText, overlappingControls, seriousFindings, smallControls } from "../page-checks";
import { openPermissions, openPerson, openTeam } from "./team-page";

for (const colorScheme of ["light", "dark"] as const) {
  test(`the team's pages meet the accessibility rules in ${colorScheme}, also at twice the text size`, async ({ page, trial }) => {
    await page.emulateMedia({ colorScheme });
    await page.setViewportSize({ width: 320, height: 640 });
    const check = async (where: string) => {
      expect([await seriousFindings(page), await smallControls(page)], where).toEqual([[], []]);
      await enlargeText(page);
      await expect.poll(() => cutOffTexts(page), where).toEqual([]);
      expect(await overlappingControls(page), where).toEqual([]);
    };
    await openTeam(page, trial);
    // A screen reader hears of a person what the row shows.
    await expect(button(page, "Open Sunil Das")).toHaveAccessibleDescription(/Reception.*Ended.*Marine Drive.*Moved to another city/);
    await check("team");
    await openPerson(page, "Arjun Rao");
    await check("person");
    await openPermissions(page, "Arjun Rao");
    await button(page, "Edit permissions").click();
    await page.getByRole("checkbox", { name: "Void invoices — All branches" }).click();
    // Counting the boxes waits until the whole group is drawn, so that the check does not judge a
    // half-filled page.
    await expect(panel(page, "Finance").getByRole("checkbox")).toHaveCount(24);
    await expect(button(page, "Review changes")).toBeInViewport();
    await check("permissions");
  });
}
