import type { Locator, Page } from "@playwright/test";

/* Parts of the page by the names that people read. Screens behind the front one may hold others of the same name. */

type Place = Pick<Page, "getByRole">;

export const button = (within: Place, name: string | RegExp) => within.getByRole("button", { name, exact: true }).filter({ visible: true });

export const panel = (within: Place, title: string) => within.getByRole("region", { name: title, exact: true });

export const sheet = (within: Place, title: string) => within.getByRole("dialog", { name: title, exact: true });

export const press = (within: Place, name: string) => button(within, name).click();

/**
 * As slow as fingers are: what the first tap opens or brings is there by the second one. The page makes that one by itself: over
 * a busy machine it would come so late that it counts as a tap of its own.
 */
export async function doubleTap(page: Page, control: Locator): Promise<void> {
  await control.click({ trial: true });
  const { x, y, width, height } = (await control.boundingBox())!;
  const second = await page.evaluateHandle(followFirstTap);
  await page.touchscreen.tap(x + width / 2, y + height / 2);
  await second.evaluate(({ tapped }) => tapped);
}

function followFirstTap(): { tapped: Promise<void> } {
  const LATER_MS = 200;
  const tapped = new Promise<void>((resolve) => {
    const follow = ({ clientX, clientY, pointerType, timeStamp }: PointerEvent) =>
      setTimeout(() => {
        const tap = new PointerEvent("click", { bubbles: true, cancelable: true, composed: true, detail: 1, clientX, clientY, pointerType });
        Object.defineProperty(tap, "timeStamp", { value: timeStamp + LATER_MS });
        document.elementFromPoint(clientX, clientY)!.dispatchEvent(tap);
        resolve();
      }, LATER_MS);
    addEventListener("click", follow, { capture: true, once: true });
  });
  return { tapped };
}

export const choose = (within: Place, group: string, name: string | RegExp) =>
  within.getByRole("radiogroup", { name: group }).getByRole("radio", { name, exact: true }).click();

export async function fill(page: Page, fields: Record<string, string>): Promise<void> {
  for (const [label, value] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(value);
}
