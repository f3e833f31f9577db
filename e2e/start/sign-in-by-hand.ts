/*
 * Goes through the staff sign-in screens as a person would, for tests in which the sign-in itself
 * matters. The code can be read from the trial only after the form has asked for it, so
 * `askForCode` comes before `codeFor`. `signInByHand` stops once the code is entered; whoever
 * expects the terms calls `acceptTerms` next.
 */
import type { Page } from "@playwright/test";
import { expect, type Trial } from "../journey";

/**
 * Encoding matters for an address with a plus sign: left bare in a query, `+` is commonly read as
 * a space.
 */
export const codeFor = async (trial: Trial, email: string) => (await trial.get<{ code: string }>(`code?email=${encodeURIComponent(email)}`)).code;

export async function askForCode(page: Page, email: string): Promise<void> {
  // The spaces around the address are deliberate: the form has to accept it as it is often pasted.
  await page.getByLabel("Work email").fill(` ${email} `);
  await page.getByRole("button", { name: "Send code" }).click();
  await expect(page.getByText("If this email has staff access, a six-digit code was sent. Enter it below.")).toBeVisible();
}

export async function enterCode(page: Page, code: string): Promise<void> {
  await page.getByLabel("Six-digit code").fill(code);
  await page.getByRole("button", { name: "Verify code" }).click();
}

export async function signInByHand(page: Page, trial: Trial, email: string): Promise<void> {
  await page.goto("/staff/login");
  await askForCode(page, email);
  await enterCode(page, await codeFor(trial, email));
}

export async function acceptTerms(page: Page): Promise<void> {
  await expect(page.getByRole("heading", { name: "Terms and privacy" })).toBeVisible();
  await page.getByRole("checkbox").click();
  await page.getByRole("button", { name: "Accept and continue" }).click();
}

export const today = (page: Page) => page.getByRole("heading", { name: "Today", exact: true });
