import { databaseTrial, forgetOpenHandles, memoryFiles } from "./database.node";

/** Controls of the databases that tests open under Node. */

/** Forgets every file, also open ones, and all that the functions below have set. */
export function resetDatabases(): void {
  memoryFiles.clear();
  forgetOpenHandles();
  databaseTrial.reportsCipher = true;
  databaseTrial.beforeStatement = () => undefined;
}

/** A copy of the stored bytes. */
export function readDatabaseBytes(fileName: string): Uint8Array {
  const file = stored(fileName);
  return new Uint8Array(file.data.slice(0, file.size));
}

const PAGE_SIZE = 4096;

/** Spoils one page. Without the first one the next opening finds a file that is no database. */
export function damageDatabase(fileName: string, page = 1): void {
  const file = stored(fileName);
  new Uint8Array(file.data, (page - 1) * PAGE_SIZE, Math.min(PAGE_SIZE, file.size)).fill(0x5a);
}

/** Also the number of the page that was written last to a growing file. */
export function countDatabasePages(fileName: string): number {
  return stored(fileName).size / PAGE_SIZE;
}

/** Makes the engine look like a build without encryption, which does not answer `PRAGMA cipher_version`. */
export function withholdCipherVersion(withheld = true): void {
  databaseTrial.reportsCipher = !withheld;
}

/** The next statements whose text matches fail with this message, before they run. */
export function failStatements(pattern: RegExp, { times = 1, message = "disk I/O error" } = {}): void {
  let left = times;
  databaseTrial.beforeStatement = (sql) => {
    if (left === 0 || !pattern.test(sql)) return;
    left -= 1;
    throw new Error(message);
  };
}

function stored(fileName: string) {
  const file = memoryFiles.get(`/${fileName}`);
  if (!file) throw new Error(`There is no file ${fileName}`);
  return file;
}
