import type { DriverDb } from "./database-types";

/** Where the bytes of the databases lie. */
type DatabaseFolder = {
  list: () => Promise<string[]>;
  /** Removes a database and its side files, the database first in the list. */
  remove: (fileNames: string[]) => Promise<void>;
};

/** A log left behind would bring pages under the old key into a new file of the same name. */
const SIDE_FILES = ["", "-journal", "-wal", "-shm"];

/** The operations on whole files, with the words of failure that the phones' SQLite uses. */
export function keepDatabaseFiles(open: (fileName: string) => Promise<DriverDb>, folder: DatabaseFolder) {
  const openHandles = new Map<string, number>();
  const count = (fileName: string, change: number) => openHandles.set(fileName, (openHandles.get(fileName) ?? 0) + change);

  return {
    async openDriverDb(fileName: string): Promise<DriverDb> {
      count(fileName, 1);
      const db = await open(fileName).catch((failure) => {
        count(fileName, -1);
        throw failure;
      });
      return {
        ...db,
        async close() {
          await db.close();
          count(fileName, -1);
        },
      };
    },

    async deleteDriverDb(fileName: string): Promise<void> {
      if (openHandles.get(fileName)) throw new Error(`Unable to delete database '${fileName}' that is currently open. Close it prior to deletion.`);
      if (!(await folder.list()).includes(fileName)) throw new Error(`Database '${fileName}' not found`);
      await folder.remove(SIDE_FILES.map((ending) => fileName + ending));
    },

    listDriverDbFiles: () => folder.list(),
    forgetOpenHandles: () => openHandles.clear(),
  };
}
