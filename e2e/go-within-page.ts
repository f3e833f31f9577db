import type { Page } from "@playwright/test";

/** As a link would: without loading the page anew, which would end what is under way. */
export async function goWithinPage(page: Page, path: string): Promise<void> {
  await page.evaluate((address) => {
    history.pushState(null, "", address);
    dispatchEvent(new PopStateEvent("popstate"));
  }, path);
}
