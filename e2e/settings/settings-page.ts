/*
 * Signs in, opens the settings and waits for the reminders panel's list, so that tests start on a
 * loaded screen.
 */
import type { Page } from "@playwright/test";
import { panel } from "../controls";
import { expect, type Trial } from "../journey";
import { signIn } from "../sign-in";

export async function openSettings(page: Page, trial: Trial, email: string): Promise<void> {
  await signIn(page, trial, email);
  await page.goto("/staff/live/more/settings");
  await expect(panel(page, "WhatsApp reminders").getByText("Recent reminders")).toBeVisible();
}
