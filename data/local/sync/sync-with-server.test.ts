/*
 * Pulls a gym from a test server into the phone's database, then checks what the copy, the status
 * events, the outbox and the key store hold. One server serves the whole run, while each test
 * starts with reset databases, a new sign-in, and a wrapper that counts the client's pull
 * requests. Changes made on the server outlast a test, so the copy is compared with the server's
 * present records and not with fixed lists. Faults, ended access and resets are ordered through
 * the server's trial calls before the pull that is to meet them.
 */
import { randomUUID } from "node:crypto";
import { createStaffApi } from "@/api/staff-api";
import { wipeEngineDb, withEngineDb } from "@/data/local/engine-db";
import { ioOrDefault } from "@/data/local/scopes/scope-io";
import { dbFileName, dbKeyStoreKey, type Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount, wipeScope, wipeScopesOnSignOut } from "@/data/local/scopes/scope-wipes";
import { openStaffDb, type StaffDb } from "@/data/local/staff-db";
import { listDriverDbFiles } from "@/platform/database/database";
import { damageDatabase, resetDatabases } from "@/platform/database/database-testing";
import { secureStorage } from "@/platform/storage/secure-storage";
import { visits } from "@/server/records/attendance/visits";
import { members } from "@/server/records/members/member";
import { type SignedIn, startTestServer, type TestServer } from "@/server/testing/test-server";
import { type PullSource, pullNow, pullNowBackground } from "./sync-engine";
import { addSyncListener, markEngineSignedIn, type SyncStatusEvent } from "./sync-state";

/**
 * Names no state, so the row takes the column's default; the test of ended access counts it as one
 * discarded unsent save.
 */
const AN_UNSENT_SAVE = "INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES ('1', 'checkIn', '{}', '', 1)";
/**
 * Twelve o'clock in Kolkata, which is five and a half hours ahead of UTC.
 */
const NOON = "2031-03-10T06:30:00.000Z";

let server: TestServer;
let desk: SignedIn;
let scope: Scope;
let api: PullSource;
let requests: number;
let events: SyncStatusEvent[];
let stopListening: () => void;

beforeAll(async () => {
  server = await startTestServer();
  server.service.clock.set(NOON);
});
afterAll(() => server.close());

beforeEach(() => {
  resetDatabases();
  desk = server.signIn("reception@tovrek.test");
  scope = { accountId: desk.accountId, businessId: desk.gymId };
  // The cookie is read from `desk` at the time of a request, so a test that assigns another
  // sign-in to `desk` changes whose session the same client sends. The gym stays the one chosen
  // here.
  const client = createStaffApi(server.origin, async () => desk.cookie).forBusiness(desk.gymId);
  requests = 0;
  // Counts at the level of single requests, so a second attempt within one pull counts as well.
  // That is how the tests tell a shared or dropped run from a repeated one.
  api = {
    pull: (input) => {
      requests += 1;
      return client.staffSync.pull(input);
    },
  };
  events = [];
  stopListening = addSyncListener((event) => events.push(event));
  markEngineSignedIn();
});

afterEach(async () => {
  stopListening();
  await wipeScopesOnSignOut();
});

/**
 * Opens the copy with the key kept for the scope, the same one that the pulled data is stored
 * under, so the tests look into the real file and not into a second database.
 */
async function inDb<Result>(work: (db: StaffDb) => Promise<Result>): Promise<Result> {
  const { key } = await ioOrDefault().getOrCreateKey(scope);
  return withEngineDb(scope, () => openStaffDb(scope.accountId, scope.businessId, { keyHex: key }), work);
}

/**
 * A table name cannot be a bound parameter, so it is put into the text; pass only names written in
 * the tests. The order by id matches the sorted ids of the server.
 */
const idsIn = (table: string) => inDb((db) => db.queryAll<{ id: string }>(`SELECT id FROM ${table} ORDER BY id`)).then((rows) => rows.map(({ id }) => id));
const memberIdsOnServer = () =>
  server
    .records(desk.gymId)
    .all(members)
    .map(({ id }) => id)
    .sort();
const pull = () => pullNow(scope, { api });
const statuses = () => events.map(({ status }) => status);

test("the phone holds the gym as it is: filled, changed, removed, and moved on by a day", async () => {
  await pull();
  const records = server.records(desk.gymId);
  expect(await idsIn("members")).toEqual(memberIdsOnServer());

  const [member] = records.where(members, { status: "active" });
  if (!member) throw new Error("The sample gym has no members.");
  await server.signIn("owner@tovrek.test").api.members.update({ memberId: member.id, displayName: "Renamed Meanwhile" });
  const [visit] = records.all(visits);
  // Removes the visit straight from the server's records, so the copy can learn of it only through
  // the next pull.
  server.service.store.write(() => records.remove(visits, visit?.id ?? ""));
  await pull();
  expect(await inDb((db) => db.queryFirst("SELECT display_name FROM members WHERE id = ?", [member.id]))).toEqual({ display_name: "Renamed Meanwhile" });
  expect(await idsIn("visits")).not.toContain(visit?.id);

  server.service.clock.set("2031-04-08T19:00:00.000Z"); // past midnight in Kolkata, thirty days later
  await pull();
  // 19:00 UTC on 8 April is 00:30 on 9 April in Kolkata. Thirty days before that date is 10 March,
  // the expected start of the window.
  const window = await inDb((db) => db.queryFirst("SELECT value FROM sync_state WHERE key = 'visit_window_start'"));
  expect(window).toEqual({ value: "2031-03-10" });
  const arrivals = await inDb((db) => db.queryAll<{ arrived_at: string }>("SELECT arrived_at FROM visits"));
  // 10 March begins in Kolkata at 18:30 UTC on 9 March. ISO texts of one format sort by time, so
  // comparing them as strings is enough.
  expect(arrivals.filter(({ arrived_at }) => arrived_at < "2031-03-09T18:30:00.000Z")).toEqual([]);
  // The server is shared, so the tests that follow need the clock back at noon.
  server.service.clock.set(NOON);
});

test("a gym that the server made anew replaces the copy", async () => {
  await pull();
  const before = await idsIn("members");
  await server.trial("reset", { members: 12 });
  // The scope stays as it was: the gym made anew has the same id but other members, so the pull
  // has to notice the change by itself.
  desk = server.signIn("reception@tovrek.test");
  await pull();
  const after = await idsIn("members");
  expect(after).toEqual(memberIdsOnServer());
  expect(after).not.toEqual(before);
});

// The refusal by the network carries a 403 and still ends as offline: only an answer that comes
// from the server itself may end the session or the access.
test.each([
  { cause: "no answer", fault: { kind: "no-answer" }, ends: "offline" },
  { cause: "a lost answer", fault: { kind: "lost-answer" }, ends: "offline" },
  { cause: "half an answer", fault: { kind: "cut-answer" }, ends: "offline" },
  { cause: "a sign-in page of the network", fault: { kind: "page" }, ends: "offline" },
  { cause: "a refusal by the network itself", fault: { kind: "page", status: 403 }, ends: "offline" },
  { cause: "a fault of the server", fault: { kind: "status", status: 500 }, ends: "offline" },
  { cause: "an ended session", fault: { kind: "status", status: 401, code: "UNAUTHORIZED" }, ends: "session-expired" },
])("after $cause the copy stays, and the next pull brings what was missed", async ({ fault, ends }) => {
  await pull();
  const added = await server.signIn("owner@tovrek.test").api.members.create({ displayName: "Missed Once", requestKey: randomUUID() });
  await server.trial("faults", { path: "staffSync.pull", ...fault });
  events = [];
  // A background pull gives up at the first failure. The pull in the foreground would ask again
  // and hide the fault, as the test of a server that fails once shows.
  await pullNowBackground(scope, undefined, api);
  expect(statuses()).toEqual(["syncing", ends]);
  // The failed run still reports the time of the earlier success, so the age of the copy stays
  // known.
  expect(events.at(-1)?.lastSyncedAtMs).toBeGreaterThan(0);
  await pull();
  // A failed pull must not move the copy's position forward, or this member would be skipped for
  // good. The lost answer is the hardest case, as the server has already answered.
  expect(await idsIn("members")).toContain(added.id);
});

test("a server that fails once is asked again", async () => {
  await server.trial("faults", { path: "staffSync.pull", kind: "status", status: 503 });
  await pull();
  expect(statuses()).toEqual(["syncing", "up-to-date"]);
});

const gymFile = () => dbFileName(scope.accountId, scope.businessId);
const keyName = () => dbKeyStoreKey(scope.accountId, scope.businessId);

// The two keys differ only in the case of their letters: the first has the form of a key but does
// not fit the file, the second is not accepted as a key. Both must end in the same refill.
test.each([
  { cause: "a damaged file", spoil: async () => damageDatabase(gymFile()) },
  { cause: "a key that is another", spoil: () => secureStorage.setItem(keyName(), "0f".repeat(32)) },
  { cause: "a key that is none", spoil: () => secureStorage.setItem(keyName(), "0F".repeat(32)) },
])("after $cause the gym is fetched anew", async ({ spoil }) => {
  await pull();
  await wipeEngineDb(scope, async () => undefined); // closes the file, as a restart does
  // The file has to be closed before this, or the next pull could go on with the open connection
  // and never meet the damage.
  await spoil();
  events = [];
  await pull();
  expect(statuses()).toEqual(["syncing", "data-reset", "up-to-date"]);
  expect(await idsIn("members")).toEqual(memberIdsOnServer());
});

/** Runs a pull in which something happens between the server's answer and its arrival. */
function pullWhile(happens: () => Promise<unknown>): Promise<void> {
  // The request is already counted and answered when `happens` runs, but the engine has not yet
  // seen the answer. Whatever happens here therefore overtakes data that is on its way.
  const late = async (input: Parameters<PullSource["pull"]>[0]) => {
    const answer = await api.pull(input);
    await happens();
    return answer;
  };
  return pullNow(scope, { api: { pull: late } });
}

test("a wipe under a pull leaves nothing of its answer, and whoever waits for it gets the gym", async () => {
  const run = pullWhile(() => wipeScope(scope));
  await Promise.all([run, pull(), pull()]);
  // Three calls make two requests: the one whose answer the wipe made void, and one more that the
  // waiting calls share. The first run ends without a closing status.
  expect([requests, statuses()]).toEqual([2, ["syncing", "syncing", "up-to-date"]]);
  expect(await idsIn("members")).toEqual(memberIdsOnServer());
});

test("a sign-out under a pull leaves nothing of the gym, also for those who wait", async () => {
  const run = pullWhile(() => wipeScopesOnSignOut());
  await Promise.all([run, pull(), pull()]);
  // After a sign-out those who wait start no request of their own. A single late write would show
  // here as a database file or a key that came back.
  expect([requests, statuses(), await listDriverDbFiles(), await secureStorage.getItem(keyName())]).toEqual([1, ["syncing"], [], null]);
});

test("another account that signs in while a pull waits for its next attempt costs no unsent save", async () => {
  await confirmOnlineSessionAccount(desk.accountId);
  await pull();
  await inDb((db) => db.exec(AN_UNSENT_SAVE));
  await server.trial("faults", { path: "staffSync.pull", kind: "no-answer" });
  const run = pull();
  // The first request belongs to the pull that fills the copy, the second is the attempt that
  // fails. At two the run is in its pause before the next attempt.
  while (requests < 2) await new Promise((resolve) => setTimeout(resolve, 10));
  // This one has no place in the gym: the server would refuse its pull.
  desk = server.signIn("new@tovrek.test");
  await confirmOnlineSessionAccount(desk.accountId);
  await run;
  // Still two requests: the waiting run gives up instead of asking in the name of the new account.
  // A refused pull would have wiped the copy together with the unsent save.
  expect([requests, statuses().at(-1)]).toEqual([2, "syncing"]);
  expect(await idsIn("outbox")).toEqual(["1"]);
});

test("ended access takes the copy with its unsent saves; access under a new assignment fills it again", async () => {
  await pull();
  await inDb((db) => db.exec(AN_UNSENT_SAVE));
  await server.trial("access", { email: "reception@tovrek.test", ended: true });
  await pull();
  expect(events.at(-1)).toMatchObject({ status: "access-revoked", discardedUnsent: 1 });
  expect(await listDriverDbFiles()).toEqual([]);
  const { assignmentId } = (await server.trial("access", { email: "reception@tovrek.test", ended: false })) as { assignmentId: string };
  await pull();
  // The row carries the id of the new assignment, which shows that the copy was filled afresh and
  // nothing of the old access was kept.
  expect(await idsIn("my_permissions")).toEqual([assignmentId]);
});
