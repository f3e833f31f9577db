/*
 * Checks the database driver through its public functions: what is stored, who can read it, the
 * order of statements, transactions, several connections and deletion. Each test starts from reset
 * databases and opens the same file through `openGym`, mostly by way of `openFilledGym`, which
 * leaves one member in it. The helpers of `database-testing` reach below the driver, to read or
 * damage the stored bytes or to make a statement fail.
 */
import { deleteDriverDb, listDriverDbFiles, openDriverDb } from "./database";
import { damageDatabase, failStatements, readDatabaseBytes, resetDatabases, withholdCipherVersion } from "./database-testing";
import type { DriverDb } from "./database-types";

const KEY = "0f".repeat(32);

async function openGym(key = KEY): Promise<DriverDb> {
  const db = await openDriverDb("gym.db");
  // The key has to come before any statement that touches the file's content. A wrong one is not
  // noticed here, only at the first read.
  await db.exec(`PRAGMA key = "x'${key}'"`);
  return db;
}

async function openFilledGym(): Promise<DriverDb> {
  const db = await openGym();
  await db.exec("CREATE TABLE members (id TEXT PRIMARY KEY, name TEXT, visits INTEGER, photo BLOB)");
  // Values that a careless conversion would spoil: a letter outside Latin-1, a number too large
  // for 32 bits, and the lowest and highest byte.
  await db.exec("INSERT INTO members VALUES (?, ?, ?, ?)", ["m1", "Asha Verma ✓", 1_767_225_600_123, new Uint8Array([0, 255])]);
  return db;
}

const countMembers = (db: DriverDb) => db.queryFirst<{ count: number }>("SELECT count(*) AS count FROM members");

beforeEach(resetDatabases);

test("what was written is there after the next opening, and the stored bytes hold no readable name", async () => {
  await (await openFilledGym()).close();

  // Latin-1 turns each byte into exactly one character, so the search misses nothing, as it could
  // if bytes were decoded as UTF-8.
  const stored = Buffer.from(readDatabaseBytes("gym.db")).toString("latin1");
  expect(stored).not.toContain("Asha");
  // An unencrypted database file begins with these words.
  expect(stored).not.toContain("SQLite format");
  const db = await openGym();
  expect(await db.queryAll("SELECT * FROM members")).toEqual([{ id: "m1", name: "Asha Verma ✓", visits: 1_767_225_600_123, photo: new Uint8Array([0, 255]) }]);
  expect(await db.queryFirst("SELECT * FROM members WHERE id = ?", ["m2"])).toBeNull();
});

test.each([
  { rule: "another key does not open the file", key: "f0".repeat(32), damaged: false },
  { rule: "neither does the right key once the file is damaged", key: KEY, damaged: true },
])("$rule", async ({ key, damaged }) => {
  await (await openFilledGym()).close();
  if (damaged) damageDatabase("gym.db");
  const db = await openGym(key);
  await expect(db.queryFirst("SELECT count(*) FROM sqlite_master")).rejects.toThrow("file is not a database");
});

test("statements issued together run in their order", async () => {
  const db = await openFilledGym();
  // All five are issued before the first has ended. One member is there, the insert makes it two,
  // and the delete leaves none.
  const answers = await Promise.all([
    countMembers(db),
    db.exec("INSERT INTO members (id) VALUES (?)", ["m2"]),
    countMembers(db),
    db.exec("DELETE FROM members"),
    countMembers(db),
  ]);
  expect([answers[0], answers[2], answers[4]]).toEqual([{ count: 1 }, { count: 2 }, { count: 0 }]);
});

test("a transaction gives its result, and a failure anywhere in it leaves nothing behind", async () => {
  const db = await openFilledGym();
  const add = (id: string) => db.exec("INSERT INTO members (id) VALUES (?)", [id]);
  expect(await db.transaction(() => add("m2").then(() => "done"))).toBe("done");

  // `m3` goes in, then the second `m2` breaks the primary key, so `m3` has to go too.
  await expect(db.transaction(() => add("m3").then(() => add("m2")))).rejects.toThrow("UNIQUE constraint failed");
  // Here the work itself succeeds and only its end fails; `m4` must still be undone. That leaves
  // `m1` and `m2`, hence the count of 2.
  failStatements(/^COMMIT/);
  await expect(db.transaction(() => add("m4"))).rejects.toThrow("disk I/O error");
  expect(await countMembers(db)).toEqual({ count: 2 });
});

test("two connections to one file see each other's committed rows", async () => {
  const first = await openFilledGym();
  const second = await openGym();
  // The second connection reads once before the change, so that a page it kept from then would
  // show up as a stale count of 1.
  await countMembers(second);
  await first.exec("INSERT INTO members (id) VALUES ('m2')");
  expect(await countMembers(second)).toEqual({ count: 2 });
});

test("more distinct statements than are kept still work", async () => {
  const db = await openFilledGym();
  // The second round comes back to the texts of the first, whose statements may have been dropped
  // in the meantime.
  for (let round = 0; round < 2; round++) {
    for (let index = 0; index < 150; index++) expect(await db.queryFirst(`SELECT ${index} AS value`)).toEqual({ value: index });
  }
  await db.close();
});

test("a file is deleted with its side files, and only when it is closed and there", async () => {
  const db = await openFilledGym();
  // With this mode SQLite keeps the journal file after a commit. The delete that follows writes
  // one, so there is a side file to remove.
  await db.exec("PRAGMA journal_mode = PERSIST");
  await db.exec("DELETE FROM members");
  expect(await listDriverDbFiles()).toEqual(["gym.db", "gym.db-journal"]);

  await expect(deleteDriverDb("gym.db")).rejects.toThrow("currently open");
  await db.close();
  await expect(db.exec("SELECT 1")).rejects.toThrow("closed");
  await deleteDriverDb("gym.db");
  expect(await listDriverDbFiles()).toEqual([]);
  await expect(deleteDriverDb("gym.db")).rejects.toThrow("Database 'gym.db' not found");
});

test("the cipher's version is answered unless a test withholds it", async () => {
  const db = await openGym();
  expect(await db.queryFirst("PRAGMA cipher_version")).toEqual({ cipher_version: expect.stringMatching(/./) });
  withholdCipherVersion();
  expect(await db.queryFirst("PRAGMA cipher_version")).toBeNull();
});
