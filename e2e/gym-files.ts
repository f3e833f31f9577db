import type { Page } from "@playwright/test";

/** The database files of gyms that the page's storage holds. */
export function gymFiles(page: Page): Promise<string[]> {
  return storedNames(page, "tovrek-gym-files", "metadata");
}

/** The names under which the page's storage remembers what belongs to a session or a gym. */
export async function rememberedNames(page: Page): Promise<string[]> {
  return (await storedNames(page, "tovrek-gym-secrets", "values")).filter((name) => /db-key|active-scope|last-scope|session/.test(name));
}

function storedNames(page: Page, database: string, store: string): Promise<string[]> {
  return page.evaluate(
    async ([database, store]) => {
      const ask = <Result>(request: IDBRequest<Result>) =>
        new Promise<Result>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      // One that is made here would lack the application's own layout.
      if (!(await indexedDB.databases()).some(({ name }) => name === database)) return [];
      const opened = await ask(indexedDB.open(database));
      const names = await ask(opened.transaction(store).objectStore(store).getAllKeys());
      opened.close();
      return names.map(String);
    },
    [database, store] as const,
  );
}
