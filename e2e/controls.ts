import type { Locator, Page } from "@playwright/test";

/* Parts of the page by the names that people read. Screens behind the front one may hold others of the same name. */

type Place = Pick<Page, "getByRole">;

export const button = (within: Place, name: string) => within.getByRole("button", { name, exact: true }).filter({ visible: true });

export const panel = (within: Place, title: string) => within.getByRole("region", { name: title, exact: true });

export const sheet = (within: Place, title: string) => within.getByRole("dialog", { name: title, exact: true });

export const press = (within: Place, name: string) => button(within, name).click();

/** As slow as fingers are: what the first tap opens or brings is there by the second one. */
export async function doubleTap(page: Page, control: Locator): Promise<void> {
  await control.click({ trial: true });
  const { x, y, width, height } = (await control.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await page.waitForTimeout(200);
  await tap();
}

export const choose = (within: Place, group: string, name: string | RegExp) =>
  within.getByRole("radiogroup", { name: group }).getByRole("radio", { name, exact: true }).click();

export async function fill(page: Page, fields: Record<string, string>): Promise<void> {
  for (const [label, value] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(value);
}
