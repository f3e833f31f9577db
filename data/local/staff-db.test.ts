/*
 * Tests opening a scope's database against a driver whose faults can be arranged: encryption,
 * migration, the failures of opening, and rollback through the pull store. Each test starts from
 * emptied databases and opens the one file named by `FILE`, mostly through `open`. The failure
 * tests then look at two things, how the error is classified and whether the file is still there.
 */
import { dbFileName } from "@/data/local/scopes/scope-store";
import { listDriverDbFiles, openDriverDb } from "@/platform/database/database";
import { damageDatabase, failStatements, readDatabaseBytes, resetDatabases, withholdCipherVersion } from "@/platform/database/database-testing";
import { MIGRATIONS } from "./schema";
import { asPullStore, isNonRetryableError, isNotADatabaseError, openStaffDb } from "./staff-db";

const KEY = "0f".repeat(32);
const OTHER_KEY = "1e".repeat(32);
const FILE = dbFileName("staff", "gym");

const open = (keyHex = KEY) => openStaffDb("staff", "gym", { keyHex });
/**
 * Turns the outcome round: gives the error of a failed opening and null for a successful one, so
 * one failure can be examined in several ways.
 */
const failureOf = (opened: Promise<unknown>) =>
  opened.then(
    () => null,
    (error: Error) => error,
  );

beforeEach(resetDatabases);

test("a new file is encrypted and holds the whole schema", async () => {
  const db = await open();
  // Names that begin with `sqlite_` belong to SQLite itself, such as the indexes it makes for
  // primary keys, and would upset the counts.
  const names = (type: string) => db.queryAll("SELECT name FROM sqlite_master WHERE type = ? AND name NOT LIKE 'sqlite_%'", [type]);
  expect(await names("table")).toHaveLength(13);
  expect(await names("index")).toHaveLength(8);
  expect(await db.queryAll("SELECT version FROM schema_version ORDER BY version")).toEqual([{ version: 1 }, { version: 2 }]);
  await db.exec("INSERT INTO members (id, payload) VALUES ('m', 'Priya')");
  await db.close();
  const bytes = Buffer.from(readDatabaseBytes(FILE));
  expect(bytes.includes("Priya")).toBe(false);
  // A plain SQLite file begins with these words, so their absence shows that the header is
  // encrypted as well as the rows.
  expect(bytes.includes("SQLite format")).toBe(false);
});

// Migration compares step numbers with the highest stored version. In the second case that is 5,
// so step 2 is skipped although its table is missing, and no outbox appears.
test.each([
  { state: "of version 1 gains the outbox and keeps its rows", upTo: 1, extra: [], versions: [1, 2], hasOutbox: true },
  { state: "of a later version runs no step", upTo: 1, extra: [5], versions: [1, 5], hasOutbox: false },
])("a file $state", async ({ upTo, extra, versions, hasOutbox }) => {
  const old = await openDriverDb(FILE);
  // The key has to come before any other statement, or the file would be made without it and
  // `open` could not read it later.
  await old.exec(`PRAGMA key = "x'${KEY}'"`);
  for (const statement of MIGRATIONS.slice(0, upTo).flat()) await old.exec(statement);
  for (const version of [1, ...extra]) await old.exec("INSERT INTO schema_version VALUES (?)", [version]);
  await old.exec("INSERT INTO members (id, payload) VALUES ('m', '{}')");
  await old.close();

  const db = await open();
  expect(await db.queryAll("SELECT version FROM schema_version ORDER BY version")).toEqual(versions.map((version) => ({ version })));
  expect(await db.queryAll("SELECT name FROM sqlite_master WHERE name = 'outbox'")).toHaveLength(hasOutbox ? 1 : 0);
  expect(await db.queryAll("SELECT id FROM members")).toEqual([{ id: "m" }]);
});

test("a migration step that fails leaves the version before it", async () => {
  // The failing index belongs to the second step. Its transaction rolls back with its version row,
  // so the next opening finds version 1 and runs that step again, which gives two rows.
  failStatements(/CREATE INDEX IF NOT EXISTS idx_outbox/);
  expect(await failureOf(open())).toMatchObject({ message: expect.stringContaining("disk I/O error") });
  const db = await open();
  expect(await db.queryFirst("SELECT count(*) AS steps FROM schema_version")).toEqual({ steps: 2 });
});

describe("a file that does not open", () => {
  test("a key of another shape is refused before a file is made", async () => {
    // Only the case of the letters differs: "0F" in place of "0f". The shape is tested before the
    // driver is asked for a file.
    const failure = await failureOf(open(KEY.toUpperCase()));
    expect(failure?.message).toBe("Offline database key has an unexpected shape.");
    expect(isNonRetryableError(failure)).toBe(true);
    expect(await listDriverDbFiles()).toEqual([]);
  });

  test.each([
    { cause: "another key", spoil: () => undefined, keyHex: OTHER_KEY },
    { cause: "damage", spoil: () => damageDatabase(FILE), keyHex: KEY },
  ])("after $cause it is told as no database, and the file stays", async ({ spoil, keyHex }) => {
    // The file must first exist under the right key; opening a new file with the other key would
    // simply succeed.
    await (await open()).close();
    spoil();
    const failure = await failureOf(open(keyHex));
    expect(isNotADatabaseError(failure)).toBe(true);
    expect(isNonRetryableError(failure)).toBe(false);
    expect(await listDriverDbFiles()).toEqual([FILE]);
  });

  test("a build without the cipher deletes it, whenever it tries", async () => {
    withholdCipherVersion();
    // The second round shows that the first deletion leaves nothing behind that would change the
    // answer.
    for (const _ of [1, 2]) {
      const failure = await failureOf(open());
      expect(failure?.message).toBe("Offline database needs the encrypted SQLCipher build.");
      expect(isNonRetryableError(failure)).toBe(true);
      expect(await listDriverDbFiles()).toEqual([]);
    }
  });
});

test.each([
  {
    rule: "at once",
    work: () => {
      throw new Error("no");
    },
  },
  { rule: "later", work: () => Promise.reject(new Error("no")) },
])("a transaction whose work fails $rule rolls back and passes the failure on", async ({ work }) => {
  const store = asPullStore(await open());
  await expect(
    store.transaction(async () => {
      await store.exec("INSERT INTO plans VALUES ('plans', '[]')");
      return work();
    }),
  ).rejects.toThrow("no");
  // Here `work` is passed as it is, without an async function around it. In the "at once" case it
  // is `asPullStore` that turns the throw into a rejection.
  await expect(store.transaction(work)).rejects.toThrow("no");
  expect(await store.queryRow("SELECT id FROM plans")).toBeNull();
});
