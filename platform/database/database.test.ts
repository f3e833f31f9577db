/*
 * Runs the shared rules on the database module, then tests what needs the stored bytes or a hold
 * on statements before they run. Files and switches belong to the whole process, and the controls
 * of `database-testing` change them there.
 */
import * as database from "./database";
import { databaseSuite, encryptionSuite, GYM_FILE, openFilledGym, openGym } from "./database-suite";
import { damageDatabase, failStatements, readDatabaseBytes, resetDatabases, withholdCipherVersion } from "./database-testing";

// Some tests leave a database open or a switch set.
beforeEach(resetDatabases);

test.each([...databaseSuite, ...encryptionSuite])("$rule", ({ check }) => check(database));

test("the stored bytes hold no readable name", async () => {
  await (await openFilledGym(database)).close();
  const stored = Buffer.from(readDatabaseBytes(GYM_FILE)).toString("latin1");
  // More than one page of 4096 bytes, so the next check cannot pass on an empty file.
  expect(stored.length).toBeGreaterThan(4096);
  expect(stored).not.toMatch(/Asha|SQLite format/);
});

test("a damaged file is no database", async () => {
  await (await openFilledGym(database)).close();
  damageDatabase(GYM_FILE);
  const db = await openGym(database);
  await expect(db.queryFirst("SELECT count(*) FROM sqlite_master")).rejects.toThrow("file is not a database");
});

test("a side file goes with its database", async () => {
  const db = await openFilledGym(database);
  // PERSIST leaves the journal file in place after a commit, where SQLite's default mode deletes
  // it.
  await db.exec("PRAGMA journal_mode = PERSIST");
  await db.exec("DELETE FROM members");
  expect(await database.listDriverDbFiles()).toEqual([GYM_FILE, `${GYM_FILE}-journal`]);
  await db.close();
  await database.deleteDriverDb(GYM_FILE);
  expect(await database.listDriverDbFiles()).toEqual([]);
});

test("a commit that fails leaves nothing behind", async () => {
  const db = await openFilledGym(database);
  // Thrown before SQLite sees the COMMIT, so the transaction is still open; ROLLBACK does not
  // match the pattern and brings m1 back.
  failStatements(/^COMMIT/);
  await expect(db.transaction(() => db.exec("DELETE FROM members"))).rejects.toThrow("disk I/O error");
  expect(await db.queryAll("SELECT id FROM members")).toEqual([{ id: "m1" }]);
});

test("a build without the cipher does not tell its version", async () => {
  const db = await openGym(database);
  withholdCipherVersion();
  expect(await db.queryFirst("PRAGMA cipher_version")).toBeNull();
});
