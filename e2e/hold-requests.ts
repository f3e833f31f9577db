import type { Page } from "@playwright/test";

/** From now on what the page asks for under this address waits. The function that comes back lets it go on. */
export async function holdRequests(page: Page, address: string | RegExp): Promise<() => void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  await page.route(address, async (route) => {
    await promise;
    await route.continue();
  });
  return resolve;
}
