/*
 * Runs the sync engine against a scripted server and test databases, and checks what each run asks
 * for, which statuses it tells and what is left in the copy. A server made by `serverWith` notes
 * its requests in a list that the whole test shares, the listener set up before each test gathers
 * the statuses, and `inDb` reads or prepares the copy through the engine's own connection. Time is
 * faked: `finish` moves the clock from timer to timer until a run is over, so that waits of many
 * seconds can be checked to the millisecond. Each test begins signed in with a gym of its own, and
 * ends with a sign-out that wipes the copies.
 */
import { currentWipeGeneration, wipeEngineDb, withEngineDb } from "@/data/local/engine-db";
import { ioOrDefault, type ScopeIo } from "@/data/local/scopes/scope-io";
import { dbFileName, type Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount, consumeAccessRevokedLoss, consumeDataResetLoss, wipeScope, wipeScopesOnSignOut } from "@/data/local/scopes/scope-wipes";
import { openStaffDb, type StaffDb } from "@/data/local/staff-db";
import { listDriverDbFiles } from "@/platform/database/database";
import { countDatabasePages, damageDatabase, failStatements, resetDatabases, withholdCipherVersion } from "@/platform/database/database-testing";
import { pulledPage } from "./pull-page.fixture";
import { type PullOptions, pullNow, pullNowBackground, readScopeSyncMeta } from "./sync-engine";
import { addNewsListener, addSyncListener, isSyncRunning, markEngineSignedIn, type SyncStatusEvent, setActiveScope } from "./sync-state";

/**
 * To the compiler this is plain `unknown`; the function form is told apart only at run time, in
 * `serverWith`.
 */
type Answer = unknown | (() => unknown);

/**
 * The faked clock starts here, and the `atMs` of a request counts from here.
 */
const NOW = Date.parse("2026-03-01T10:00:00Z");
const NO_ANSWER = new Error("Network request failed");
const ASKS_FOR_PATIENCE = Object.assign(new Error(), { status: 429 });
const SESSION_EXPIRED = Object.assign(new Error(), { status: 401 });
const ACCESS_REMOVED = Object.assign(new Error(), { code: "FORBIDDEN" });

/**
 * A new gym for each test keeps apart what modules remember by scope, such as the listeners of a
 * pause.
 */
let gyms = 0;
let scope: Scope;
let events: SyncStatusEvent[];
let requests: { cursor?: string; limit: number; atMs: number }[];
let stopListening: () => void;

beforeEach(() => {
  // `finish` needs the real `setImmediate`: were it faked, its loop would stand still at the first
  // await.
  jest.useFakeTimers({ now: NOW, doNotFake: ["setImmediate", "nextTick", "queueMicrotask", "performance"] });
  resetDatabases();
  gyms += 1;
  scope = { accountId: "asha", businessId: `gym ${gyms}` };
  events = [];
  requests = [];
  stopListening = addSyncListener((event) => events.push(event));
  // The sign-out after the test before has left the engine signed out, and a pull would then end
  // without a request.
  markEngineSignedIn();
});

afterEach(async () => {
  // Undoes what the test of a build without encryption switches on; later tests could open no copy
  // otherwise.
  withholdCipherVersion(false);
  stopListening();
  await wipeScopesOnSignOut();
  jest.useRealTimers();
});

/** A server that gives these answers in turn, then the last one again; an error is thrown. */
function serverWith(...answers: Answer[]): PullOptions {
  const pull = async (input: { cursor?: string; limit: number }) => {
    // The index counts all requests of the test, not those of this server. A second server in the
    // same test therefore starts further on in its answers, unless `requests` was emptied before.
    const answer = answers[Math.min(requests.length, answers.length - 1)];
    // Noted before the answer is awaited, so `atMs` is the time at which an attempt begins,
    // however long its answer takes.
    requests.push({ ...input, atMs: Date.now() - NOW });
    // A function runs while the request is under way, which lets a test wipe, sign out or take its
    // time in the middle of an attempt.
    const given = typeof answer === "function" ? await answer() : answer;
    if (given instanceof Error) throw given;
    return given;
  };
  return { api: { pull } };
}

/** Waits for the run, with the clock moved on whenever only a timer is left. */
async function finish(run: Promise<void>): Promise<void> {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  // Either outcome ends the loop; a failure still reaches the caller, through the `run` that is
  // returned.
  run.then(end, end);
  while (!isOver) {
    // Lets the work that needs no timer go on first, so that the clock does not run ahead of a
    // wait that is about to be set.
    await new Promise((resolve) => setImmediate(resolve));
    if (jest.getTimerCount() > 0) await jest.advanceTimersToNextTimerAsync();
  }
  return run;
}

const pull = (options: PullOptions) => finish(pullNow(scope, options));
const statuses = () => events.map(({ status }) => status);

/**
 * Uses the key that the engine would use, and makes key and file when there are none yet, so saves
 * can be queued before the first pull.
 */
async function inDb<Result>(work: (db: StaffDb) => Promise<Result>): Promise<Result> {
  const { key } = await ioOrDefault().getOrCreateKey(scope);
  return withEngineDb(scope, () => openStaffDb(scope.accountId, scope.businessId, { keyHex: key }), work);
}

/** As a restart does: the next use opens the file anew. */
const closeDatabase = () => wipeEngineDb(scope, async () => undefined);

async function queueSaves(...states: string[]): Promise<void> {
  for (const [index, state] of states.entries()) await queueSave(String(index), state);
}

/**
 * The payload can be made long to spread a save over several database pages.
 */
const queueSave = (id: string, state = "pending", payload = "{}") =>
  inDb((db) => db.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at, state) VALUES (?, 'checkIn', ?, '', 1, ?)", [id, payload, state]));

describe("pages", () => {
  test("a gym arrives page by page, and the next run goes on behind it", async () => {
    const first = pulledPage({ cursor: "one", hasMore: true, resetLocal: true, changes: { members: [{ id: "m" }] } });
    await pull(serverWith(first, pulledPage({ cursor: "two" })));
    expect(requests).toEqual([
      { limit: 500, atMs: 0 },
      { limit: 500, atMs: 0, cursor: "one" },
    ]);
    // Each applied page is told as up to date, hence twice for two pages, while the start is told
    // once.
    expect(events).toEqual([
      { scope, status: "syncing", lastSyncedAtMs: null },
      { scope, status: "up-to-date", lastSyncedAtMs: NOW },
      { scope, status: "up-to-date", lastSyncedAtMs: NOW },
    ]);
    expect(await inDb((db) => db.queryFirst("SELECT id FROM members"))).toEqual({ id: "m" });

    // One millisecond short of a day after the last sync the cursor is still sent. The pull after
    // that comes a full 86,400,000 ms after this one, and asks for everything anew.
    jest.setSystemTime(NOW + 86_399_999);
    await pull(serverWith(pulledPage({ cursor: "three" })));
    expect(requests.at(-1)).toMatchObject({ cursor: "two" });
    jest.setSystemTime(NOW + 86_399_999 + 86_400_000);
    await pull(serverWith(pulledPage()));
    expect(requests.at(-1)).not.toHaveProperty("cursor");
  });

  test("only a page that moves the copy on is news", async () => {
    const hear = jest.fn();
    const stop = addNewsListener(hear);
    // The first page moves the cursor from none to "one", the second repeats it and brings nothing
    // else, the third moves it to "two": news twice.
    for (const cursor of ["one", "one", "two"]) await pull(serverWith(pulledPage({ cursor })));
    stop();
    expect(hear).toHaveBeenCalledTimes(2);
  });

  test.each(["soon", "2026-13-01", 20260301])("a visit window that begins at no date, %p, keeps no page back", async (visitWindowStart) => {
    const page = pulledPage({ cursor: "one", changes: { members: [{ id: "m" }], visits: [{ id: "v", arrivedAt: "2020-01-01T10:00:00Z" }] } });
    // The raw value goes in past the fixture, whose type wants a string. `toPullPage` turns it
    // into an empty text, and then no visit is dropped, not even the one of 2020.
    await pull(serverWith({ ...page, changes: { ...page.changes, visitWindowStart } }));
    expect(await inDb((db) => db.queryAll("SELECT id FROM members UNION ALL SELECT id FROM visits"))).toEqual([{ id: "m" }, { id: "v" }]);
  });

  test("a run stops after fifty pages", async () => {
    // The last answer is repeated without end and always promises more, so only the engine's own
    // limit ends this run.
    await pull(serverWith(pulledPage({ cursor: "more", hasMore: true })));
    expect(requests).toHaveLength(50);
    expect(statuses().filter((status) => status === "up-to-date")).toHaveLength(50);
  });
});

describe("failed attempts", () => {
  test.each([
    { cause: "without a network", answer: NO_ANSWER },
    { cause: "a server that fails", answer: Object.assign(new Error(), { status: 503 }) },
    { cause: "an answer of another shape", answer: { ...pulledPage(), changes: {} } },
  ])("$cause: three attempts, then offline", async ({ answer }) => {
    await pull(serverWith(answer));
    // The waits double: 2 seconds after the first failure, 4 after the second. The third ends the
    // run without a wait.
    expect(requests.map(({ atMs }) => atMs)).toEqual([0, 2_000, 6_000]);
    expect(statuses()).toEqual(["syncing", "offline"]);
  });

  test("the waits go on growing over the runs, until a page is applied", async () => {
    await pull(serverWith(NO_ANSWER));
    requests = [];
    jest.setSystemTime(NOW);
    await pull(serverWith(NO_ANSWER, NO_ANSWER, pulledPage()));
    // The run before left three failures. The first one here is the fourth and waits 16 seconds,
    // the fifth waits 32, which makes 48. The page that follows sets the count back, so the next
    // run waits 2 seconds again.
    expect(requests.map(({ atMs }) => atMs)).toEqual([0, 16_000, 48_000]);
    requests = [];
    jest.setSystemTime(NOW);
    await pull(serverWith(NO_ANSWER, pulledPage()));
    expect(requests.map(({ atMs }) => atMs)).toEqual([0, 2_000]);
    expect(events.at(-1)).toMatchObject({ status: "up-to-date" });
  });

  test.each([
    { after: "no answer", answer: NO_ANSWER, attempts: [0, 700] },
    { after: "a request for patience", answer: ASKS_FOR_PATIENCE, attempts: [0, 2_000] },
  ])("whoever asks for a pull while the run waits, after $after: attempts at $attempts", async ({ answer, attempts }) => {
    const source = serverWith(answer, pulledPage());
    const run = pullNow(scope, source);
    // This call joins the run and ends its wait of 2 seconds at 700 ms. After a 429 the wait
    // stands, and the next attempt comes at 2,000.
    setTimeout(() => void pullNow(scope, source), 700);
    await finish(run);
    expect(requests.map(({ atMs }) => atMs)).toEqual(attempts);
    expect(statuses()).toEqual(["syncing", "up-to-date"]);
  });

  test("whoever asks during an attempt that then fails is not left with a long wait", async () => {
    await pull(serverWith(NO_ANSWER));
    requests = [];
    jest.setSystemTime(NOW);
    // The ask at 700 ms comes before there is a wait to end. The attempt fails at 1,000 as the
    // fourth failure in a row, yet waits only 2 seconds instead of 16. The count itself goes on:
    // the fifth failure, at 3,000, waits 32 seconds.
    const failsLate = () => new Promise((resolve) => setTimeout(() => resolve(NO_ANSWER), 1_000));
    const source = serverWith(failsLate, NO_ANSWER, pulledPage());
    const run = pullNow(scope, source);
    setTimeout(() => void pullNow(scope, source), 700);
    await finish(run);
    expect(requests.map(({ atMs }) => atMs)).toEqual([0, 3_000, 35_000]);
  });

  test("in the background the first failure ends it, and counts", async () => {
    const { api } = serverWith(NO_ANSWER);
    await finish(pullNowBackground(scope, undefined, api));
    await pull({ api });
    // The first request is the background run's. Its failure counts as one, so the pull after it
    // waits 4 and then 8 seconds.
    expect(requests.map(({ atMs }) => atMs)).toEqual([0, 0, 4_000, 12_000]);
    expect(statuses()).toEqual(["syncing", "offline", "syncing", "offline"]);
  });
});

describe("refusals", () => {
  test("an expired session leaves the copy", async () => {
    await pull(serverWith(pulledPage({ cursor: "kept" })));
    // One request was made already, so this server begins with its second answer, the refusal.
    await pull(serverWith(pulledPage(), SESSION_EXPIRED));
    expect(events.at(-1)).toEqual({ scope, status: "session-expired", lastSyncedAtMs: NOW });
    expect(await readScopeSyncMeta(scope)).toEqual({ cursor: "kept", lastSyncedAtMs: NOW });
  });

  test.each([
    { counted: "unsent saves are counted before they go", unreadable: false, discardedUnsent: 3 },
    { counted: "a count that fails is told as unknown", unreadable: true, discardedUnsent: "unknown" },
  ])("access that was removed wipes the copy: $counted", async ({ unreadable, discardedUnsent }) => {
    // Three of these four count as unsent; the one that is done does not.
    await queueSaves("pending", "done", "sending", "needsAttention");
    // The count fails but the wipe goes ahead, and the loss must not be told as zero.
    if (unreadable) failStatements(/FROM outbox/);
    await pull(serverWith(ACCESS_REMOVED));
    expect(events.at(-1)).toEqual({ scope, status: "access-revoked", lastSyncedAtMs: null, discardedUnsent });
    expect(await listDriverDbFiles()).toEqual([]);
    expect(await ioOrDefault().readKey(scope)).toBeNull();
    expect(consumeAccessRevokedLoss(scope, scope.accountId)).toBe(discardedUnsent);
  });

  test("a second refusal, which finds nothing to discard, leaves the loss on record", async () => {
    await queueSaves("pending");
    // The second run meets a new, empty copy. Its count of nothing must not replace the 1 on
    // record.
    for (let refusals = 0; refusals < 2; refusals += 1) await pull(serverWith(ACCESS_REMOVED));
    expect(consumeAccessRevokedLoss(scope, scope.accountId)).toBe(1);
  });

  test("a copy that cannot be wiped is told, and fails the run", async () => {
    await queueSaves("pending");
    // The loss is told to listeners although the wipe fails, but it is not put on record.
    const io: ScopeIo = { ...ioOrDefault(), deleteKey: () => Promise.reject(new Error("locked")) };
    await expect(pull({ ...serverWith(ACCESS_REMOVED), io })).rejects.toThrow("locked");
    expect(events.at(-1)).toMatchObject({ status: "access-revoked", discardedUnsent: 1 });
    expect(consumeAccessRevokedLoss(scope, scope.accountId)).toBeNull();
  });
});

describe("a copy that does not open", () => {
  test.each([
    { cause: "a damaged file", spoil: async () => damageDatabase(dbFileName(scope.accountId, scope.businessId)) },
    { cause: "a lost key", spoil: () => ioOrDefault().deleteKey(scope) },
  ])("$cause: it is filled anew under a new key, and the loss is told", async ({ spoil }) => {
    await pull(serverWith(pulledPage({ cursor: "old" })));
    const oldKey = await ioOrDefault().readKey(scope);
    // The next pull has to open the file again, or it would not meet the damage or the missing
    // key.
    await closeDatabase();
    await spoil();
    events = [];
    await pull(serverWith(pulledPage({ cursor: "new" })));
    expect(requests.at(-1)).not.toHaveProperty("cursor");
    expect(events).toEqual([
      { scope, status: "syncing", lastSyncedAtMs: null },
      { scope, status: "data-reset", lastSyncedAtMs: null, resetLoss: "unknown" },
      { scope, status: "up-to-date", lastSyncedAtMs: NOW },
    ]);
    expect(await readScopeSyncMeta(scope)).toMatchObject({ cursor: "new" });
    expect(await ioOrDefault().readKey(scope)).not.toBe(oldKey);
    expect(consumeDataResetLoss(scope, scope.accountId)).toBe("unknown");
  });

  test("a key store that gives only odd keys ends the run after one reset", async () => {
    const io: ScopeIo = { ...ioOrDefault(), getOrCreateKey: async () => ({ key: "odd" }) };
    await pull({ ...serverWith(pulledPage()), io });
    // A new key does not help here, so without a limit the engine would go on resetting.
    expect(statuses()).toEqual(["syncing", "data-reset", "failed"]);
  });

  test("one that a second look can read is left alone", async () => {
    await queueSaves("pending");
    // SQLite's own words for a damaged file or a wrong key. Taken at their word they would cost
    // the save that waits.
    failStatements(/FROM sync_state/, { message: "file is not a database" });
    await pull(serverWith(pulledPage()));
    expect(statuses()).toEqual(["syncing", "failed"]);
    expect(await inDb((db) => db.queryFirst("SELECT count(*) AS saves FROM outbox"))).toEqual({ saves: 1 });
  });

  test("a build without encryption fails without another attempt", async () => {
    withholdCipherVersion();
    await pull(serverWith(pulledPage()));
    expect(events.at(-1)).toEqual({ scope, status: "failed", lastSyncedAtMs: null });
    expect(requests).toEqual([]);
  });

  test.each<{ cause: string; broken: Partial<ScopeIo>; told: string[] }>([
    { cause: "no key to be had", broken: { getOrCreateKey: () => Promise.reject(new Error("locked")) }, told: ["syncing", "offline"] },
    { cause: "a gym that cannot be made ready", broken: { rememberScope: () => Promise.reject(new Error("locked")) }, told: ["offline"] },
  ])("$cause counts as offline", async ({ broken, told }) => {
    await pull({ ...serverWith(pulledPage()), io: { ...ioOrDefault(), ...broken } });
    expect(statuses()).toEqual(told);
    expect(requests).toEqual([]);
  });
});

describe("a copy with a damaged page", () => {
  const fileName = () => dbFileName(scope.accountId, scope.businessId);
  const idsIn = (table: string) => inDb((db) => db.queryAll<{ id: string }>(`SELECT id FROM ${table}`)).then((rows) => rows.map(({ id }) => id));

  /** A copy of one member, with a check-in that waits. */
  async function fillCopy(): Promise<void> {
    await pull(serverWith(pulledPage({ cursor: "old", changes: { members: [{ id: "old" }] } })));
    await queueCheckIn("first");
  }

  // Leaves what a check-in made on the phone leaves: the save, its visit under a local id, and the
  // hold that keeps a refill from deleting that visit.
  async function queueCheckIn(id: string, payload?: string): Promise<void> {
    await queueSave(id, "pending", payload);
    await inDb((db) => db.exec("INSERT INTO visits (id, payload) VALUES (?, '{}')", [`local:${id}`]));
    await inDb((db) => db.exec("INSERT INTO pending_local_ids VALUES ('visits', ?)", [`local:${id}`]));
  }

  async function damagePageOf(table: string): Promise<void> {
    // The root page is where reading a table begins, so damage there spoils this table and leaves
    // the others readable.
    const root = await inDb((db) => db.queryFirst<{ rootpage: number }>("SELECT rootpage FROM sqlite_master WHERE name = ?", [table]));
    await closeDatabase();
    damageDatabase(fileName(), root?.rootpage);
    events = [];
  }

  test("is filled anew once the server answers, and what waits in it stays under its key", async () => {
    await fillCopy();
    await damagePageOf("members");
    // Without an answer there is nothing to fill the copy with, so it is left as it is.
    await pull(serverWith(NO_ANSWER));
    expect([statuses(), await idsIn("visits")]).toEqual([["syncing", "offline"], ["local:first"]]);

    events = [];
    await pull(serverWith(pulledPage({ cursor: "new", changes: { members: [{ id: "new" }] } })));
    // No "data-reset" here: the members come again from the server, and nothing that waited was
    // lost.
    expect(statuses()).toEqual(["syncing", "up-to-date"]);
    expect(await Promise.all(["members", "visits", "outbox"].map(idsIn))).toEqual([["new"], ["local:first"], ["first"]]);
    expect(await inDb((db) => db.queryAll("SELECT * FROM pending_local_ids"))).toEqual([{ table_name: "visits", row_id: "local:first" }]);
    expect(consumeDataResetLoss(scope, scope.accountId)).toBeNull();
  });

  test("is filled anew as well when only the sending of saves has met the damage; a save that is gone is told", async () => {
    await fillCopy();
    // Too long for one page, the payload spills over into further ones, and the page count taken
    // next points at the last of them.
    await queueCheckIn("long", "x".repeat(9_000));
    const page = countDatabasePages(fileName());
    // Queued behind the save that will be damaged, to show that the rescue does not stop at the
    // first unreadable row.
    await queueCheckIn("last");
    await closeDatabase();
    damageDatabase(fileName(), page);
    await expect(inDb((db) => db.queryAll("SELECT * FROM outbox"))).rejects.toThrow("malformed");
    events = [];
    await pull(serverWith(pulledPage({ cursor: "new" })));
    expect(statuses()).toEqual(["syncing", "data-reset", "up-to-date"]);
    // The visit of the lost save goes with it, since no save is left that would ever send it.
    expect([await idsIn("outbox"), await idsIn("visits")]).toEqual([
      ["first", "last"],
      ["local:first", "local:last"],
    ]);
    expect(consumeDataResetLoss(scope, scope.accountId)).toBe("unknown");
  });
});

describe("what happens during a run", () => {
  test("two callers at once share it", async () => {
    const source = serverWith(pulledPage());
    const runs = [pullNow(scope, source), pullNow(scope, source)];
    // Already true before anything is awaited, which is how the second caller finds the run to
    // share.
    expect(isSyncRunning(scope)).toBe(true);
    await Promise.all(runs);
    expect(requests).toHaveLength(1);
    expect(isSyncRunning(scope)).toBe(false);
  });

  test("a wipe ends it in silence, and one of those who wait starts another", async () => {
    const wipe = async () => {
      // The answer belongs to the copy from before the wipe, and must not be written into the new
      // one.
      await wipeScope(scope);
      return pulledPage({ cursor: "from before the wipe" });
    };
    const source = serverWith(wipe, pulledPage({ cursor: "after" }));
    await Promise.all([pullNow(scope, source), pullNow(scope, source), pullNow(scope, source)]);
    expect(requests).toHaveLength(2);
    expect(statuses()).toEqual(["syncing", "syncing", "up-to-date"]);
    expect(await readScopeSyncMeta(scope)).toMatchObject({ cursor: "after" });
  });

  test.each([
    { answer: pulledPage(), told: ["syncing"] },
    { answer: NO_ANSWER, told: ["syncing"] },
    { answer: SESSION_EXPIRED, told: ["syncing", "session-expired"] },
  ])("a sign-out ends it; $told is all that is told", async ({ answer, told }) => {
    const signOut = async () => {
      await wipeScopesOnSignOut();
      return answer;
    };
    await finish(pullNowBackground(scope, undefined, serverWith(signOut).api));
    // After the sign-out this pull neither asks the server nor tells anything, nor does it make a
    // file.
    await pull(serverWith(pulledPage()));
    expect(statuses()).toEqual(told);
    expect(requests).toHaveLength(1);
    expect(await listDriverDbFiles()).toEqual([]);
  });

  test.each([
    { waitsFor: "the patience that the server asked for", answer: ASKS_FOR_PATIENCE },
    { waitsFor: "an answer that does not come", answer: () => new Promise(() => undefined) },
  ])("after a sign-out nobody is held up by the run before, which waits for $waitsFor", async ({ answer }) => {
    const run = pullNow(scope, serverWith(answer));
    // Still within the 2 seconds that follow a 429, so the old run is under way in both cases.
    await jest.advanceTimersByTimeAsync(1_000);
    await wipeScopesOnSignOut();
    markEngineSignedIn();
    // The clock is not moved here. Both promises must complete by themselves, even where the old
    // answer never comes, and the new request goes out at 1,000.
    await Promise.all([pullNow(scope, serverWith(pulledPage())), run]);
    expect([statuses(), requests.at(-1)?.atMs]).toEqual([["syncing", "syncing", "up-to-date"], 1_000]);
  });

  test("another account that signs in during a wait is not asked for this one's gym", async () => {
    await confirmOnlineSessionAccount("asha");
    await queueSaves("pending");
    const generation = currentWipeGeneration(scope);
    const signInOther = async () => {
      // Falls within the wait of 2 seconds after the failed first attempt. A second attempt would
      // meet the refusal and wipe the first account's copy, with the save in it.
      setTimeout(() => void confirmOnlineSessionAccount("ben"), 1_000);
      return NO_ANSWER;
    };
    await pull(serverWith(signInOther, ACCESS_REMOVED));
    expect(requests).toHaveLength(1);
    expect(statuses()).toEqual(["syncing"]);
    expect(currentWipeGeneration(scope)).toBe(generation);
    expect(await inDb((db) => db.queryFirst("SELECT count(*) AS saves FROM outbox"))).toEqual({ saves: 1 });
  });

  test("a gym that is not the open one is not pulled", async () => {
    await setActiveScope({ ...scope, businessId: "another" });
    await pull(serverWith(pulledPage()));
    expect([events, requests]).toEqual([[], []]);
  });
});
