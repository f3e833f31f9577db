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
