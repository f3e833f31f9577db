import type { Page } from "@playwright/test";
import { expect } from "./journey";

/** Ends once the tab's own screen is in front: until then a button of the same name may belong to the one before. */
export async function openTab(page: Page, name: string): Promise<void> {
  await page.getByRole("tab", { name }).click();
  await expect(page.getByRole("heading", { name, level: 1, exact: true })).toBeVisible();
}
