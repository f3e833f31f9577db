import { connect, keptWhileGood } from "@/platform/storage/browser-connection";
import { whenSafe } from "@/platform/storage/browser-full-disk";
import { takeLock } from "@/platform/storage/browser-lock";
import { settled, stored } from "@/platform/storage/browser-store";
import { withoutOthers } from "@/platform/storage/device-lock";
import { keepDatabaseFiles } from "./database-files";
import type { DriverDb } from "./database-types";
import "./engine-binary";

/** The file system below the engine keeps its files in one database of the browser's storage, under this name. */
const FOLDER = "tovrek-gym-files";

/** The engine weighs megabytes, so it is loaded when the first database is opened. */
const startedEngine = keptWhileGood(
  async () => (await import("./browser-database-engine")).startBrowserEngine(FOLDER),
  (engine) => engine.isOpen(),
);

async function open(fileName: string): Promise<DriverDb> {
  const release = await takeLock(lockOf(fileName), { mode: "shared" });
  try {
    const engine = await startedEngine();
    const db = await engine.openFile(fileName);
    const isLost = () => !engine.isOpen();
    return { ...db, isLost, close: () => (isLost() ? release() : db.close().then(release)) };
  } catch (failure) {
    await release();
    throw failure;
  }
}

/** Held by every tab that has the file open. */
const lockOf = (fileName: string) => `tovrek-gym-file ${fileName}`;

/** Whether another tab has the file open; in this one it is closed. */
export async function isOpenElsewhere(fileName: string): Promise<boolean> {
  const { held = [] } = await navigator.locks.query();
  return held.some(({ name }) => name === lockOf(fileName));
}

/** Works in the folder without the engine; nothing when no database was ever opened. */
async function inFolder<Result>(work: (folder: IDBDatabase) => Promise<Result>): Promise<Result | null> {
  await whenSafe();
  const request = indexedDB.open(FOLDER);
  let missing = false;
  // An empty folder made here would lack the engine's own layout.
  request.onupgradeneeded = () => {
    missing = true;
    request.transaction?.abort();
  };
  const folder = await connect(request).catch((failure) => {
    if (missing) return null;
    throw failure;
  });
  if (!folder) return null;
  try {
    return await work(folder);
  } finally {
    folder.close();
  }
}

/** As in `database.ts`, with the files kept in the browser's storage. */
export const { openDriverDb, deleteDriverDb, listDriverDbFiles } = keepDatabaseFiles(open, {
  list: async () => {
    const paths = await inFolder((folder) => settled(folder.transaction("metadata").objectStore("metadata").getAllKeys()));
    return (paths ?? []).map((path) => String(path).slice(1));
  },
  remove: async (fileNames) => {
    const remove = () =>
      inFolder(async (folder) => {
        const transaction = folder.transaction(["metadata", "blocks"], "readwrite", { durability: "strict" });
        for (const path of fileNames.map((fileName) => `/${fileName}`)) {
          transaction.objectStore("metadata").delete(path);
          transaction.objectStore("blocks").delete(IDBKeyRange.bound([path], [path, []]));
        }
        await stored(transaction);
      });
    // What another tab shows of the file would be void, and what it is just writing would stay behind.
    await navigator.locks.request(lockOf(fileNames[0]!), { ifAvailable: true }, (lock) => (lock ? remove() : withoutOthers(remove)));
  },
});
