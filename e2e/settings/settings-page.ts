import type { Page } from "@playwright/test";
import { expect, type Trial } from "../journey";
import { signIn } from "../sign-in";

export async function openSettings(page: Page, trial: Trial, email: string): Promise<void> {
  await signIn(page, trial, email);
  await page.goto("/staff/live/more/settings");
  await expect(panel(page, "WhatsApp reminders").getByText("Recent reminders")).toBeVisible();
}

export const panel = (page: Page, title: string) => page.getByRole("region", { name: title, exact: true });

/** The open sheet of that name. */
export const sheet = (page: Page, title: string) => page.getByRole("dialog", { name: title, exact: true });

type Call = { path: string; requestKey: string | null; status: number | null };

/** The calls of one procedure since the journey began. */
export async function callsOf(trial: Trial, procedure: string): Promise<Call[]> {
  return (await trial.get<Call[]>("calls")).filter(({ path }) => path === procedure);
}
