/*
 * Holds the rules a form of the database driver has to keep, as plain data: a name and an
 * asynchronous check. A check is handed the driver's functions, opens the one suite file through
 * the helpers here, and closes its connections when it succeeds. Nothing here calls a test runner,
 * so a caller can go through the lists wherever that form of the driver runs. The rules that need
 * a real cipher stand in a list of their own.
 */
import type { DriverDb } from "./database-types";
import { equal, fails, type Rule } from "./suite-checks";

/**
 * Only the type is taken from the module; the caller chooses which form of the driver is loaded.
 */
type Database = Pick<typeof import("./database"), "openDriverDb" | "deleteDriverDb" | "listDriverDbFiles">;

/**
 * `database-phone.test.tsx` spells this name out when it cleans up, so the two have to change
 * together.
 */
export const GYM_FILE = "suite-gym.db";
const GYM_KEY = "0f".repeat(32);

export async function openGym({ openDriverDb }: Database, key = GYM_KEY): Promise<DriverDb> {
  const db = await openDriverDb(GYM_FILE);
  // This must be the first statement on a connection. A wrong key passes here and fails at the
  // first read.
  await db.exec(`PRAGMA key = "x'${key}'"`);
  return db;
}

export async function openFilledGym(database: Database): Promise<DriverDb> {
  const db = await openGym(database);
  await db.exec("CREATE TABLE members (id TEXT PRIMARY KEY, name TEXT, visits INTEGER, photo BLOB)");
  // The number does not fit into 32 bits, the name goes beyond Latin-1, and the bytes are the two
  // extremes, so a lossy conversion shows.
  await db.exec("INSERT INTO members VALUES (?, ?, ?, ?)", ["m1", "Asha Verma ✓", 1_767_225_600_123, new Uint8Array([0, 255])]);
  return db;
}

const countMembers = async (db: DriverDb) => (await db.queryFirst<{ count: number }>("SELECT count(*) AS count FROM members"))?.count;
const add = (db: DriverDb, id: string) => db.exec("INSERT INTO members (id) VALUES (?)", [id]);

/** Each rule begins without the file; the caller deletes what a rule leaves. */
export const databaseSuite: Rule<Database>[] = [
  {
    rule: "what was written is there after the next opening",
    check: async (database) => {
      await (await openFilledGym(database)).close();
      const db = await openGym(database);
      equal(await db.queryAll("SELECT * FROM members"), [{ id: "m1", name: "Asha Verma ✓", visits: 1_767_225_600_123, photo: new Uint8Array([0, 255]) }]);
      equal(await db.queryFirst("SELECT * FROM members WHERE id = ?", ["m2"]), null);
      await db.close();
    },
  },
  {
    rule: "statements issued together run in their order",
    check: async (database) => {
      const db = await openFilledGym(database);
      // Nothing is awaited between the calls, so the driver itself has to keep the order: 1
      // member, 2 after the insert, 0 after the delete.
      const answers = await Promise.all([countMembers(db), add(db, "m2"), countMembers(db), db.exec("DELETE FROM members"), countMembers(db)]);
      equal([answers[0], answers[2], answers[4]], [1, 2, 0]);
      await db.close();
    },
  },
  {
    rule: "a transaction gives its result, and a failure in it leaves nothing behind",
    check: async (database) => {
      const db = await openFilledGym(database);
      equal(await db.transaction(() => add(db, "m2").then(() => "done")), "done");
      await fails(
        db.transaction(() => add(db, "m3").then(() => add(db, "m2"))),
        "UNIQUE constraint failed",
      );
      // This work throws before it returns any promise; the transaction has to end all the same,
      // or the count below could not be trusted to run outside it.
      await fails(
        db.transaction(() => {
          throw new Error("at once");
        }),
        "at once",
      );
      // `m1` and the committed `m2` remain; `m3` went with its transaction.
      equal(await countMembers(db), 2);
      await db.close();
    },
  },
  {
    rule: "a second connection sees the rows of a transaction once it is committed",
    check: async (database) => {
      const first = await openFilledGym(database);
      const second = await openGym(database);
      equal(await countMembers(second), 1);
      let counted: Promise<number | undefined> | undefined;
      await first.transaction(async () => {
        await add(first, "m2");
        // Not awaited inside the transaction: the second connection may have to wait for the
        // commit, and the two would then wait for each other. Whether it counts before or after
        // the commit is left open, so its number is not compared.
        counted = countMembers(second);
        // Keeps the transaction open, half written, while the other connection asks. It is longer
        // than the 50 ms for which the browser's engine waits for a lock.
        await new Promise((resolve) => setTimeout(resolve, 100));
        await add(first, "m3");
      });
      // Still awaited, so that a failed count fails the rule and no query is running when the
      // connections close.
      await counted;
      equal(await countMembers(second), 3);
      await first.close();
      await second.close();
    },
  },
  {
    rule: "a row read from the middle of many leaves the file free",
    check: async (database) => {
      const db = await openFilledGym(database);
      await add(db, "m2");
      // Two rows match and only one is taken. A statement left standing on it would keep its read
      // lock, and the insert through the other connection could not commit.
      equal(await db.queryFirst("SELECT id FROM members ORDER BY id"), { id: "m1" });
      const other = await openGym(database);
      await add(other, "m3");
      await other.close();
      await db.close();
    },
  },
  {
    rule: "a table of many pages is read as it stands, in the middle of changing it too",
    check: async (database) => {
      const filling = await openFilledGym(database);
      // Adds the rows 2 to 3000, which with `m1` makes 3000. Each name is 400 characters long, so
      // the table takes up over a megabyte.
      await filling.exec(
        "WITH RECURSIVE n (i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < 3000) INSERT INTO members SELECT i, hex(randomblob(200)), 1, NULL FROM n",
      );
      // Replaces the large number of `m1`, so that the sum of visits equals the number of rows.
      await filling.exec("UPDATE members SET visits = 1");
      await filling.close();
      const [db, other] = [await openGym(database), await openGym(database)];
      const countVisits = async (from: DriverDb) => (await from.queryFirst<{ visits: number }>("SELECT sum(visits) AS visits FROM members"))?.visits;
      // The pages do not fit, so changed ones go to the file and are read again from there.
      await db.exec("PRAGMA cache_size = 10");
      equal(await countVisits(db), 3000);
      await db.transaction(async () => {
        await db.exec("UPDATE members SET visits = 2");
        // The connection must see its own uncommitted changes, 3000 times 2, including the pages
        // it already had to write out.
        equal(await countVisits(db), 6000);
      });
      await other.exec("UPDATE members SET visits = 3");
      // After the other connection's commit, pages that `db` read earlier are out of date; a
      // single one reused would bring its sum below 9000.
      equal([await countVisits(other), await countVisits(db)], [9000, 9000]);
      await db.close();
      await other.close();
    },
  },
  {
    rule: "more distinct statements than are kept still work",
    check: async (database) => {
      const db = await openFilledGym(database);
      // The same 120 texts come twice with another bound value. For index 7 the answers are 7 and
      // 14; a kept statement that held on to its old value would give 7 again.
      for (const round of [1, 2])
        for (let index = 0; index < 120; index++) equal(await db.queryFirst(`SELECT ${index} * ? AS value`, [round]), { value: index * round });
      await db.close();
    },
  },
  {
    rule: "a file is deleted with its side files, and only when it is closed and there",
    check: async (database) => {
      const db = await openFilledGym(database);
      await fails(database.deleteDriverDb(GYM_FILE), "currently open");
      await db.close();
      await fails(db.exec("SELECT 1"), "closed");
      await database.deleteDriverDb(GYM_FILE);
      // An empty list shows that no side file stayed behind either.
      equal(await database.listDriverDbFiles(), []);
      await fails(database.deleteDriverDb(GYM_FILE), "not found");
    },
  },
];

/** Rules of the forms that really encrypt. */
export const encryptionSuite: Rule<Database>[] = [
  {
    rule: "another key does not open the file, and the right one still does",
    check: async (database) => {
      await (await openFilledGym(database)).close();
      const stranger = await openGym(database, "f0".repeat(32));
      await fails(stranger.queryFirst("SELECT count(*) FROM sqlite_master"), "file is not a database");
      await stranger.close();
      const db = await openGym(database);
      // The failed attempt with the other key must have left the file as it was.
      equal(await countMembers(db), 1);
      await db.close();
    },
  },
  {
    rule: "the cipher's version is told",
    check: async (database) => {
      const db = await openGym(database);
      // Only asks for some text, since the version differs between engines.
      equal(Boolean((await db.queryFirst<{ cipher_version: string }>("PRAGMA cipher_version"))?.cipher_version), true);
      await db.close();
    },
  },
];
