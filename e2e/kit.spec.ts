/*
 * Drives the interface kit page at /kit in a real browser and checks what a user meets there:
 * accessibility in both colour schemes, readable pass codes, keyboard use, stacked sheets, chart
 * taps, and room for fingers and large text. Each test opens the page afresh through openKit and
 * works from what is on screen, finding controls by role and name, so renaming a control in the
 * kit breaks its test here. The two code checks share readCode, which decodes a screenshot rather
 * than asking the page what it drew.
 */
import type { Locator, Page } from "@playwright/test";
import jsQR from "jsqr";
import { PNG } from "pngjs";
import { buildPassHtml } from "@/ui/documents/pass-document";
import { expect, test } from "./journey";
import { cutOffTexts, enlargeText, seriousFindings, smallControls } from "./page-checks";

const SCHEMES = ["light", "dark"] as const;

/**
 * The heading is awaited because goto may resolve before the application has drawn anything. A
 * check that expects an empty list of findings would pass on a blank page.
 */
async function openKit(page: Page): Promise<void> {
  await page.goto("/kit");
  await expect(page.getByRole("heading", { name: "Interface kit" })).toBeVisible();
}

for (const colorScheme of SCHEMES) {
  test.describe(`in the ${colorScheme} scheme`, () => {
    test.use({ colorScheme });

    test("the page and its open sheets pass the accessibility checker", async ({ page }) => {
      await openKit(page);
      expect(await seriousFindings(page)).toEqual([]);
      for (const name of ["About Check in", "Edit plan", "Choose a currency"]) {
        await page.getByRole("button", { name, exact: true }).click();
        const sheet = page.getByRole("dialog");
        // Waits for the sheet to be fully opaque, so that the checker does not meet it half faded
        // in.
        await expect(sheet).toHaveCSS("opacity", "1");
        expect(await seriousFindings(page, "dialog")).toEqual([]);
        await page.keyboard.press("Escape");
        // The sheet has to be gone before the next round: its successor is found by the same bare
        // dialog role, and two dialogs at once would make that locator ambiguous.
        await expect(sheet).toBeHidden();
      }
    });

    test("a decoder reads the code of a pass off the screen and off the printed page", async ({ page }) => {
      await openKit(page);
      expect(await readCode(page.getByTestId("pass-code"))).toBe("tovrek-pass-3f2a9c61d4e84b0f9a7c");

      await page.emulateMedia({ media: "print", colorScheme });
      // setContent replaces the kit with the printable document, so the code is now found as the
      // page's one svg; a second svg there would make the screenshot fail. What is decoded must be
      // the bare token, with nothing added around it.
      await page.setContent(buildPassHtml({ token: "a-printed-pass", displayName: "Asha", memberNumber: "M-1", generatedAt: "2031-03-05T04:30:00Z" })!);
      expect(await readCode(page.locator("svg"))).toBe("a-printed-pass");
    });
  });
}

test("the chosen appearance shows at once and after a reload", async ({ page }) => {
  await openKit(page);
  const title = page.getByRole("heading", { name: "Interface kit" });
  // Settles that the page does not begin dark; otherwise the check after the click would prove
  // nothing.
  await expect(title).toHaveCSS("color", "rgb(10, 15, 28)");
  await page.getByRole("radio", { name: "Dark" }).click();
  await expect(title).toHaveCSS("color", "rgb(226, 232, 240)");
  // Free as soon as the choice is written.
  await page.evaluate(() => navigator.locks.request("tovrek-gym-secrets", () => undefined));
  await page.reload();
  await expect(title).toHaveCSS("color", "rgb(226, 232, 240)");
  await expect(page.getByRole("radio", { name: "Dark" })).toBeChecked();
});

test("the keyboard reaches and works every kind of control, and a disabled one takes no press", async ({ page }) => {
  await openKit(page);
  const record = page.getByRole("button", { name: "Record visit" });
  const other = page.getByRole("button", { name: "Choose another member" });
  await record.focus();
  await expect(record).toHaveCSS("outline-width", "2px");
  // Held down it goes on telling, and presses once.
  for (let told = 0; told < 3; told += 1) await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  await page.keyboard.press("Tab");
  await expect(other).toBeFocused();
  await expect(record).not.toHaveCSS("outline-width", "2px");
  await page.keyboard.press("Space");
  // A plain click waits for the button to become enabled, and the retry in lookAnew would go on
  // until the test runs out of time. With force the press is made at once, and must not count.
  await page.getByRole("button", { name: "Recording is off" }).click({ force: true });
  await page.getByRole("link", { name: "Use a different email" }).press("Enter");
  // Enter held on the first button counts 1, Space on the second makes 2, the disabled button adds
  // nothing, and Enter on the link makes 3.
  await expect(page.getByText("Pressed 3 times")).toBeVisible();

  const reminders = page.getByRole("checkbox", { name: "Send reminders" });
  await reminders.focus();
  await page.keyboard.press("Space");
  await expect(reminders).not.toBeChecked();
  await expect(page.getByText("Reminders are off.")).toBeVisible();
});

test("a sheet that saves stays open for Escape until the request is answered", async ({ page }) => {
  await openKit(page);
  const opener = page.getByRole("button", { name: "Save a plan that takes long" });
  await opener.click();
  const sheet = page.getByRole("dialog", { name: "Slow save" });
  await sheet.getByRole("button", { name: "Save", exact: true }).click();
  await expect(sheet.getByText("Saving — close is disabled until the request is answered.")).toBeVisible();
  await page.keyboard.press("Escape");
  // Finding the disabled button inside the sheet also shows that the Escape just pressed has not
  // closed it.
  await expect(sheet.getByRole("button", { name: "Close" })).toBeDisabled();
  await sheet.getByRole("button", { name: "Let the server answer" }).click();
  await page.keyboard.press("Escape");
  await expect(sheet).toBeHidden();
  await expect(opener).toBeFocused();
});

test("an option is chosen in a sheet that opens from a sheet", async ({ page }) => {
  await openKit(page);
  await page.getByRole("button", { name: "Edit plan" }).click();
  const currency = page.getByRole("button", { name: "Currency: INR" });
  await currency.click();
  // While it still moves in, it is already the one that the key is for.
  await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog", { name: "Plan currency" })).toBeHidden();
  // This second click needs the plan sheet still open beneath: an Escape that closed both sheets
  // would have taken the currency button with it.
  await currency.click();
  expect(await seriousFindings(page)).toEqual([]);
  await page.getByRole("radio", { name: "USD" }).click();
  await expect(page.getByRole("dialog", { name: "Edit plan" }).getByRole("button", { name: "Currency: USD" })).toBeVisible();
});

test("a gym is chosen from the list of the account's gyms", async ({ page }) => {
  await openKit(page);
  await expect(page.getByText("Pick a gym to load this screen. Nothing loads until you choose.")).toBeVisible();
  await page.getByRole("button", { name: "Choose a gym" }).press("Enter");
  const gyms = page.getByRole("dialog", { name: "Choose a gym" }).getByRole("button");
  await expect(gyms.first()).toBeFocused();
  await gyms.getByText("Tovrek Indiranagar").click();
  await expect(page.getByRole("button", { name: "Gym: Tovrek Indiranagar. Change gym" })).toBeVisible();
});

test("a tap on a chart names the value under the finger", async ({ page }) => {
  await openKit(page);
  const chart = page.getByRole("img", { name: /^Arrivals per hour/ });
  await expect(chart).toHaveAccessibleName("Arrivals per hour: 5 · 9 pm · last week 4");
  const drawing = chart.locator("svg");
  // Positions are counted in pixels from the drawing's top left corner, so another chart width or
  // number of hours calls for new ones. Here x 12 falls on 6 am and x 70 on 9 am. With force
  // Playwright does not insist that the svg itself receives the tap.
  await drawing.click({ position: { x: 12, y: 150 }, force: true });
  await expect(chart).toHaveAccessibleName("Arrivals per hour: 2 · 6 am · last week 3");
  await drawing.click({ position: { x: 70, y: 20 }, force: true });
  await expect(chart).toHaveAccessibleName("Arrivals per hour: 11 · 9 am · last week 13");
});

test("every control is at least 44 points high and wide", async ({ page }) => {
  await openKit(page);
  expect(await smallControls(page)).toEqual([]);
});

for (const width of [320, 360]) {
  test(`at twice the text size nothing is cut off on a screen ${width} wide`, async ({ page }) => {
    await page.setViewportSize({ width, height: 640 });
    await openKit(page);
    const line = page.getByRole("heading", { name: "Chips" });
    const height = (await line.boundingBox())!.height;
    await enlargeText(page);
    // Polls until the larger text is laid out. One digit of closeness allows a difference below
    // 0.05, so a heading 24 pixels high must come to between 46.8 and 49.2.
    await expect.poll(async () => (await line.boundingBox())!.height / height).toBeCloseTo(2, 1);
    expect(await cutOffTexts(page)).toEqual([]);
  });
}

/**
 * pngjs unpacks the screenshot into four bytes a pixel, the layout that jsQR reads. When no code
 * is found the result is undefined, so the comparison in the test fails instead of the decoder
 * throwing.
 */
async function readCode(drawing: Locator): Promise<string | undefined> {
  const { data, width, height } = PNG.sync.read(await drawing.screenshot());
  return jsQR(new Uint8ClampedArray(data), width, height)?.data;
}
