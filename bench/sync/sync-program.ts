/*
 * Holds the works that the sync measurements call by name. Two kinds of work write the same
 * members into a new database, once through pull pages and once with ready-made rows, and return a
 * checksum by which the two results can be compared. The pulls instead drive the whole engine with
 * an api that answers from prepared text, and they share the gym that was filled last. Pages and
 * rows are built once while the module loads, so making them is not part of a timed span.
 */
import type { Scope } from "@/data/local/scopes/scope-store";
import { wipeScope } from "@/data/local/scopes/scope-wipes";
import { asPullStore, deleteStaffDbFile, openStaffDb, type StaffDb } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { toPullPage } from "@/data/local/sync/pull-page";
import { pullNow } from "@/data/local/sync/sync-engine";
import { addSyncListener, markEngineSignedIn, type SyncStatusEvent } from "@/data/local/sync/sync-state";
import type { Sample, Written } from "../row";
import { gymPage, idOf, inPages, listOf, memberRecord, PAGE_SIZE, PROFILE, visitRecord } from "./gym-pages";

/** What the measurements of the sync run, under Node and in a browser. */

const MEMBERS = 10_000;
const VISITS_IN_WINDOW = 5_000;
/** In each page one member is held by an unsent save, and ten members that the phone still has are removed. */
const REMOVED_PER_PAGE = 10;

/**
 * True for 500, 1,000 and so on: the last member of each page, 20 of the 10,000.
 */
const isHeld = (number: number) => number % PAGE_SIZE === 0;
const pagesOfMembers = inPages(listOf(MEMBERS, (number) => number));
/**
 * These numbers lie far above the real members, and no two pages share one: page 0 has 900,001 to
 * 900,010 and page 1 goes on from 900,011.
 */
const goneId = (page: number, number: number) => idOf("member", 900_000 + page * REMOVED_PER_PAGE + number);

/**
 * Kept as text, so that parsing belongs to the measured work. Only the last page says that nothing
 * follows.
 */
const pageTexts = pagesOfMembers.map((numbers, page) =>
  JSON.stringify(
    gymPage(
      { members: numbers.map((number) => memberRecord(number)) },
      {
        cursor: `page ${page}`,
        hasMore: page + 1 < pagesOfMembers.length,
        tombstones: listOf(REMOVED_PER_PAGE, (number) => ({ entity: "member", id: goneId(page, number) })),
      },
    ),
  ),
);

/**
 * One statement for the given number of rows. The nine placeholders of a row stand in the order in
 * which rowOf returns its values, so the two must change together.
 */
const insertMembers = (count: number) => `INSERT INTO members (id, display_name, display_name_lower, member_number, phone, email, email_lower, status, payload)
  VALUES ${Array(count).fill("(?, ?, ?, ?, ?, ?, ?, ?, ?)").join(", ")} ON CONFLICT(id) DO UPDATE SET display_name = excluded.display_name, payload = excluded.payload`;

const INSERT_MEMBER = insertMembers(1);

/**
 * Leaves 499 rows a page. The held members are already in the table when the clock starts, so
 * leaving them out still lets both sides end with the same rows.
 */
const memberRows = pagesOfMembers.map((numbers) => numbers.filter((number) => !isHeld(number)).map(rowOf));

function rowOf(number: number): string[] {
  const member = memberRecord(number);
  const { id, displayName, memberNumber, phone, email, status } = member;
  return [id, displayName, displayName.toLowerCase(), memberNumber, phone, email, email.toLowerCase(), status, JSON.stringify(member)];
}

/** Page text in, committed rows out. */
async function applyPages(): Promise<Sample> {
  return inNewDb(async (db) => {
    const store = asPullStore(db);
    // The rows that the tombstones name are put in before the clock starts: their removal is
    // measured, their insertion is not.
    await db.transaction(async () => {
      for (const page of pagesOfMembers.keys()) {
        for (const id of listOf(REMOVED_PER_PAGE, (number) => goneId(page, number))) await db.exec(INSERT_MEMBER, [id, "", "", "", "", "", "", "", "{}"]);
      }
    });
    return timed(db, async () => {
      for (const text of pageTexts) await applyPullPage(store, toPullPage(JSON.parse(text)));
    });
  });
}

/** The same rows, ready made, in as many transactions: alone or as many together as the engine likes best. */
async function writeMembers(together: number): Promise<Sample> {
  // The larger size comes first and single rows take up the rest: with 64, a page of 499 rows
  // needs seven statements of 64 and then 51 of one. With 1 both keys are the same, so the map
  // holds one statement.
  const statements = new Map([together, 1].map((count) => [count, insertMembers(count)]));
  return inNewDb((db) =>
    timed(db, async () => {
      for (const rows of memberRows) {
        await db.transaction(async () => {
          let written = 0;
          for (const [count, statement] of statements) {
            for (; written + count <= rows.length; written += count) await db.exec(statement, rows.slice(written, written + count).flat());
          }
        });
      }
    }),
  );
}

/**
 * Each measurement starts from 5,000 visits and the held members, in a database of the same name.
 * The file is therefore deleted afterwards, also after a failure, and only once the database is
 * closed.
 */
async function inNewDb(measure: (db: StaffDb) => Promise<Sample>): Promise<Sample> {
  const db = await openStaffDb("bench", "apply", { keyHex: "5c".repeat(32) });
  try {
    await applyPullPage(asPullStore(db), gymPage({ businessProfile: PROFILE, visits: listOf(VISITS_IN_WINDOW, (number) => visitRecord(number)) }));
    for (const number of listOf(MEMBERS, (each) => each).filter(isHeld)) {
      await db.exec("INSERT INTO pending_local_ids VALUES ('members', ?)", [idOf("member", number)]);
      await db.exec(INSERT_MEMBER, rowOf(number));
    }
    return await measure(db);
  } finally {
    await db.close();
    await deleteStaffDbFile("bench", "apply");
  }
}

/** Under Node, where nothing waits for storage, the time that the processor gave: other work of the machine hardly changes it. */
function clock(): number {
  // The wall clock serves in a browser, and also under a Node that has no threadCpuUsage. That
  // call counts microseconds, so 1,500 of user and 500 of system time make 2 ms.
  if (typeof process === "undefined" || !process.threadCpuUsage) return performance.now();
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}

/**
 * Collecting on demand works only where the process was started with --expose-gc; elsewhere the
 * call is skipped.
 */
async function timed(db: StaffDb, work: () => Promise<void>): Promise<Sample> {
  // What preparing and checking left behind is not collected at the expense of the side that happens to need room.
  (globalThis as { gc?: () => void }).gc?.();
  const startedAt = clock();
  await work();
  // Read before the rows are fetched and hashed, so that this checking is not counted.
  const value = clock() - startedAt;
  return { value, written: await readWritten(db) };
}

/**
 * Sorting by id makes the checksum independent of the order in which a side wrote its rows. Visits
 * enter only by their number.
 */
async function readWritten(db: StaffDb): Promise<Written> {
  const members = await db.queryAll("SELECT * FROM members ORDER BY id");
  const [visits] = await db.queryAll("SELECT count(*) AS count FROM visits");
  let hash = 0;
  // A running hash that wraps at 32 bits: for the text ab it goes from 97 to 97 * 31 + 98 = 3,105.
  for (const character of JSON.stringify(members)) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0;
  return { rows: members.length + Number(visits?.count), checksum: hash.toString(16) };
}

const VISITS = 20_000;
const CHANGED = 10;

/**
 * Twenty pages of members come first, then forty of visits. Only the first page carries the
 * business profile, since spreading false adds nothing.
 */
const rowsOfFirstPull = [
  ...inPages(listOf(MEMBERS, (number) => memberRecord(number))).map((members, page) => ({ members, ...(page === 0 && { businessProfile: PROFILE }) })),
  ...inPages(listOf(VISITS, (number) => visitRecord(number))).map((visits) => ({ visits })),
];
/**
 * The cursor of a page is the index of the next one: page 0 hands out 1, and a pull with cursor 1
 * is answered with firstPages[1]. A pull without a cursor gets page 0, the only one that resets
 * what is stored.
 */
const firstPages = rowsOfFirstPull.map((rows, page) =>
  JSON.stringify(gymPage(rows, { cursor: String(page + 1), resetLocal: page === 0, hasMore: page + 1 < rowsOfFirstPull.length })),
);

let gyms = 0;
let filled: Scope | undefined;
let changes = 0;

/** Fills a new gym: more pages than one run applies, so a second run ends it. */
async function firstPull(): Promise<Sample> {
  markEngineSignedIn();
  gyms += 1;
  // A new business id each time, so that a pull never starts in a gym filled by an earlier round.
  const scope: Scope = { accountId: "bench", businessId: `gym ${gyms}` };
  const api = { pull: async ({ cursor }: { cursor?: string }) => JSON.parse(firstPages[Number(cursor ?? 0)]!) };
  const startedAt = performance.now();
  for (let applied = 0; applied < firstPages.length; ) applied += await countPages(() => pullNow(scope, { api }));
  const value = performance.now() - startedAt;
  // The gym before is wiped only after the time was taken. One filled gym stays behind for
  // smallPull.
  if (filled) await wipeScope(filled);
  filled = scope;
  return { value };
}

/** Brings twenty changed rows into the gym that was filled last. */
async function smallPull(): Promise<Sample> {
  if (!filled) await firstPull();
  // A new number in the change text makes the rows differ from those that the call before left in
  // the gym.
  changes += 1;
  // Members 700 to 7,000 and visits 1,500 to 15,000 all came with the first pull, so these rows
  // change existing ones and lie far apart.
  const members = listOf(CHANGED, (number) => memberRecord(number * 700, ` changed ${changes}`));
  const visits = listOf(CHANGED, (number) => visitRecord(number * 1_500, ` changed ${changes}`));
  const text = JSON.stringify(gymPage({ members, visits }, { cursor: `change ${changes}` }));
  const startedAt = performance.now();
  const applied = await countPages(() => pullNow(filled!, { api: { pull: async () => JSON.parse(text) } }));
  const value = performance.now() - startedAt;
  if (applied !== 1) throw new Error("The changed rows did not arrive.");
  return { value };
}

/**
 * Counts the up-to-date events, one for each page applied. A status other than that or syncing
 * becomes an error, so that a pull that broke off cannot pass as a quick one. Listening ends even
 * if the pull throws.
 */
async function countPages(pull: () => Promise<void>): Promise<number> {
  const events: SyncStatusEvent[] = [];
  const stopListening = addSyncListener((event) => events.push(event));
  await pull().finally(stopListening);
  const bad = events.find(({ status }) => status !== "syncing" && status !== "up-to-date");
  if (bad) throw new Error(`The pull ended as ${bad.status}.`);
  return events.filter(({ status }) => status === "up-to-date").length;
}

export const syncProgram = { applyPages, writeAlone: () => writeMembers(1), writeTogether: () => writeMembers(64), firstPull, smallPull };
export type SyncProgram = typeof syncProgram;

// The browser side finds the program by this global and takes its presence as the sign that
// loading is done, so it must stay the last step.
Object.assign(globalThis, { syncProgram });
