/*
 * Steps that take a browser to the staff team screens, each ending by waiting for a button of the
 * screen it wants, so that a caller can press on at once. Only openTeam signs in; openPerson and
 * openPermissions need a page that already has a session.
 */
import type { Page } from "@playwright/test";
import { button } from "../controls";
import { expect, type Trial } from "../journey";
import { signIn } from "../sign-in";

/** The owner's page with the whole team on it. */
export async function openTeam(page: Page, trial: Trial): Promise<void> {
  await signIn(page, trial, "owner@tovrek.test");
  await page.goto("/staff/live/more/team");
  await expect(button(page, "Invite staff by email")).toBeVisible();
}

/** One person's page, from the roster. */
export async function openPerson(page: Page, name: string): Promise<void> {
  await page.goto("/staff/live/more/team");
  await button(page, `Open ${name}`).click();
  await expect(button(page, "Manage permissions")).toBeVisible();
}

export async function openPermissions(page: Page, name: string): Promise<void> {
  await openPerson(page, name);
  await button(page, "Manage permissions").click();
  await expect(button(page, "Edit permissions")).toBeVisible();
}
