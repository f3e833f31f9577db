import type { Page } from "@playwright/test";

/** The database files of gyms that the page's storage holds. */
export function gymFiles(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const ask = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const folder = await ask(indexedDB.open("tovrek-gym-files"));
    const paths = await ask(folder.transaction("metadata").objectStore("metadata").getAllKeys());
    folder.close();
    return paths.map(String);
  });
}
