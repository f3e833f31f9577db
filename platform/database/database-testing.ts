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

/** Spoils the first page, so that the next opening finds a file that is no database. */
export function damageDatabase(fileName: string): void {
  const file = stored(fileName);
  new Uint8Array(file.data, 0, Math.min(4096, file.size)).fill(0x5a);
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
