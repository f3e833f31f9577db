import AxeBuilder from "@axe-core/playwright";
import { expect, test } from "@playwright/test";
import type { PlatformPage } from "./page-script";
import { openPlatformPage } from "./platform-page";

declare global {
  interface Window {
    platformPage: PlatformPage;
  }
}

test("the browser's database keeps the rules of every database adapter", async ({ context }) => {
  const page = await openPlatformPage(context);
  for (const rule of await page.evaluate(() => window.platformPage.databaseRules)) {
    await test.step(rule, () => page.evaluate((name) => window.platformPage.checkDatabaseRule(name), rule));
  }
});

test("what the browser stores of a gym and of the secrets holds no readable name", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(async () => {
    await window.platformPage.fillGym();
    await window.platformPage.secureStorage.setItem("session", "Asha Verma");
  });

  const stored = await page.evaluate(readBrowserStorage);
  expect(stored.databases).toEqual(["tovrek-gym-files", "tovrek-gym-secrets"]);
  expect(stored.bytes).toBeGreaterThan(8192);
  expect(stored.text).not.toContain("Asha");
  expect(stored.text).not.toContain("SQLite format");
  expect(stored.localStorage).toBe(0);
});

test("a secret comes back in another tab and can be deleted", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(() => window.platformPage.secureStorage.setItem("a:b", "Ω value"));
  const again = await openPlatformPage(context);
  const read = await again.evaluate(async () => {
    const { secureStorage } = window.platformPage;
    const first = await secureStorage.getItem("a:b");
    await secureStorage.deleteItem("a:b");
    return [first, await secureStorage.getItem("a:b")];
  });
  expect(read).toEqual(["Ω value", null]);
});

test("deleting a gym's file in one tab starts another tab that has it open anew", async ({ context }) => {
  const [first, second] = [await openPlatformPage(context), await openPlatformPage(context)];
  await first.evaluate(() => window.platformPage.fillGym());
  await second.evaluate(async () => {
    Object.assign(window, { before: true });
    await window.platformPage.database.openDriverDb("suite-gym.db");
  });
  await first.evaluate(() => window.platformPage.database.deleteDriverDb("suite-gym.db"));
  await second.waitForFunction(() => "platformPage" in window && !("before" in window));
  expect(await second.evaluate(() => window.platformPage.database.listDriverDbFiles())).toEqual([]);
});

test("a question is asked in a dialog that a keyboard and a screen reader can use", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.setViewportSize({ width: 320, height: 480 });
  const ask = (cancelLabel?: string) =>
    page.evaluateHandle((label) => {
      const options = { title: "Switch gym?", message: "2 saves wait on this device.", confirmLabel: "Switch anyway", cancelLabel: label, destructive: true };
      return { answer: window.platformPage.confirmDialog(options) };
    }, cancelLabel);
  const dialog = page.getByRole("alertdialog", { name: "Switch gym?" });

  const refused = await ask("Stay");
  await expect(dialog).toHaveAccessibleDescription("2 saves wait on this device.");
  await expect(page.getByRole("button", { name: "Stay" })).toBeFocused();
  for (const scheme of ["light", "dark"] as const) {
    await page.evaluate((shown) => window.platformPage.showColorScheme(shown), scheme);
    expect((await new AxeBuilder({ page }).include("dialog").analyze()).violations).toEqual([]);
  }
  // The page's own sheets listen for this key too.
  await page.evaluate(() => document.addEventListener("keyup", () => Object.assign(window, { pageHeardEscape: true })));
  await page.keyboard.press("Escape");
  await expect(dialog).toBeHidden();
  expect(await refused.evaluate(({ answer }) => answer)).toBe(false);
  expect(await page.evaluate(() => "pageHeardEscape" in window)).toBe(false);

  const agreed = await ask();
  await expect(dialog.getByRole("button")).toHaveCount(1);
  await page.getByRole("button", { name: "Switch anyway" }).click();
  expect(await agreed.evaluate(({ answer }) => answer)).toBe(true);
});

test("an announcement is put into a live region and taken away again", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(() => window.platformPage.announce("Check-in recorded"));
  await expect(page.locator("[aria-live=polite]")).toHaveText("Check-in recorded");
  await expect(page.locator("[aria-live=polite]")).toHaveText("");
});

test("the connection and its changes are told", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(() => {
    const heard: (boolean | null)[] = [];
    const end = window.platformPage.subscribeNetworkState(({ connected }) => {
      heard.push(connected);
      if (heard.length === 2) end();
    });
    Object.assign(window, { heard });
  });
  await context.setOffline(true);
  expect(await page.evaluate(() => window.platformPage.readNetworkState())).toEqual({ connected: false, internetReachable: null });
  await context.setOffline(false);
  await context.setOffline(true);
  expect(await page.evaluate(() => (window as unknown as { heard: unknown }).heard)).toEqual([false, true]);
});

/** All that the page's storage holds, as one text. */
async function readBrowserStorage() {
  const ask = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  const pieces: Uint8Array[] = [];
  const collect = (value: unknown): void => {
    if (value instanceof ArrayBuffer) pieces.push(new Uint8Array(value));
    else if (ArrayBuffer.isView(value)) pieces.push(new Uint8Array(value.buffer, value.byteOffset, value.byteLength));
    else if (typeof value === "string") pieces.push(new TextEncoder().encode(value));
    else if (typeof value === "object" && value !== null) for (const inner of Object.values(value)) collect(inner);
  };
  const databases = (await indexedDB.databases()).map(({ name }) => name ?? "").sort();
  for (const name of databases) {
    const database = await ask(indexedDB.open(name));
    for (const store of database.objectStoreNames) collect(await ask(database.transaction(store).objectStore(store).getAll()));
    database.close();
  }
  return {
    databases,
    bytes: pieces.reduce((sum, piece) => sum + piece.length, 0),
    text: pieces.map((piece) => new TextDecoder("latin1").decode(piece)).join("\n"),
    localStorage: localStorage.length,
  };
}
