/*
 * Runs the page's QR reader in a browser started for one token and expects the first code read to
 * be exactly that token.
 */
import { expect, test } from "@playwright/test";
import { withCameraShowing } from "../camera-film";
import { openPlatformPage } from "./platform-page";

const TOKEN = "tvkp1_a-pass-token";

test("the camera reads a pass that is held before it", async () => {
  await withCameraShowing(TOKEN, async (browser) => {
    const page = await openPlatformPage(await browser.newContext());
    expect(await page.evaluate(() => window.platformPage.readFirstQrCode())).toBe(TOKEN);
  });
});
