import type { Page } from "@playwright/test";
import { choose, fill, press } from "../controls";
import { expect, type Trial } from "../journey";

/* How journeys work a cash drawer. */

/** The branch whose drawer is open as a journey begins, and one with a closed drawer. */
export const MAIN = "Marine Drive";
export const SECOND = "Fort Kochi";

export async function openCash(page: Page): Promise<void> {
  await page.goto("/staff/live/finance");
  await choose(page, "Finance sections", "Cash");
}

/** The row of a branch's drawer with the cash that it should hold. */
export const drawer = (page: Page, branch: string, expected = "") => page.getByRole("button", { name: new RegExp(`^${branch}\\. .*${expected}`) });

/** What the list says that the drawer should hold, in whole rupees. */
export async function cashIn(page: Page, branch: string): Promise<number> {
  const [, amount = ""] = /₹([\d,]+)/.exec((await drawer(page, branch).first().getAttribute("aria-label")) ?? "") ?? [];
  return Number(amount.replaceAll(",", ""));
}

export const rupees = (amount: number) => `₹${amount.toLocaleString("en-IN")}.00`;

/** Opens the session of a branch at one of its tabs. */
export async function openDrawer(page: Page, branch: string, expected: string, tab: "Movements" | "Counts" | "Handover" | "Deposits"): Promise<void> {
  await drawer(page, branch, expected).click();
  await choose(page, "Parts of the session", tab);
}

export async function recordMovement(page: Page, kind: string, fields: Record<string, string>): Promise<void> {
  await choose(page, "Kind of movement", kind);
  await fill(page, fields);
  await press(page, "Record movement");
}

export async function recordExpense(page: Page): Promise<void> {
  await recordMovement(page, "Expense", { "Amount (₹)": "10", Description: "Tea", "Payee (counterparty, required for an expense)": "Stall" });
}

/** A confirmed write closes the session's sheet. */
export async function confirmed(page: Page): Promise<void> {
  await expect(page.getByRole("radiogroup", { name: "Parts of the session" })).toBeHidden();
}

/** Presses a button whose save ends without a clear answer, and then sends the same request again. */
export async function sendUnclear(page: Page, trial: Trial, { button, procedure, fault }: { button: string; procedure: string; fault: object }): Promise<void> {
  await trial.post("faults", { path: `cashSessions.${procedure}`, times: 1, ...fault });
  await press(page, button);
  await expect(page.getByRole("heading", { name: / — not confirmed as saved$/ })).toBeVisible();
  await press(page, "Retry the same request");
}
