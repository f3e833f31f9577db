/*
 * Runs the sync engine against a real test server and compares the phone's copy with the server's
 * records. Each test signs in at the desk, pulls through an API client and collects the status
 * events the engine sends; changes and faults are made on the server between pulls. The server and
 * its clock are shared by the whole run, while the local databases, the events and the scope are
 * set up anew for each test.
 */
import { randomUUID } from "node:crypto";
import { createStaffApi } from "@/auth/staff-api";
import { listDriverDbFiles } from "@/platform/database";
import { resetDatabases } from "@/platform/database-testing";
import { members } from "@/server/records/members";
import { visits } from "@/server/records/visits";
import { type SignedIn, startTestServer, type TestServer } from "@/server/testing/test-server";
import { withEngineDb } from "./engine-db";
import { ioOrDefault } from "./scope-io";
import type { Scope } from "./scope-store";
import { wipeScopesOnSignOut } from "./scope-wipes";
import { openStaffDb, type StaffDb } from "./staff-db";
import { type PullSource, pullNow, pullNowBackground } from "./sync-engine";
import { addSyncListener, markEngineSignedIn, type SyncStatusEvent } from "./sync-state";

const NOON = "2031-03-10T06:30:00.000Z";

let server: TestServer;
let desk: SignedIn;
let scope: Scope;
let api: PullSource;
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
  // The cookie function reads `desk` when it is called, not here, so it gives the new cookie after
  // a test has signed in again.
  const client = createStaffApi(server.origin, async () => desk.cookie).forBusiness(desk.gymId);
  api = { pull: (input) => client.staffSync.pull(input) };
  events = [];
  stopListening = addSyncListener((event) => events.push(event));
  markEngineSignedIn();
});

afterEach(async () => {
  stopListening();
  await wipeScopesOnSignOut();
});

/**
 * Looks into the copy with the scope's stored key and through `withEngineDb`, the way to the
 * database that takes the scope's turn, so a look does not cross other work on the same file.
 */
async function inDb<Result>(work: (db: StaffDb) => Promise<Result>): Promise<Result> {
  const { key } = await ioOrDefault().getOrCreateKey(scope);
  return withEngineDb(scope, () => openStaffDb(scope.accountId, scope.businessId, { keyHex: key }), work);
}

const idsIn = (table: string) => inDb((db) => db.queryAll<{ id: string }>(`SELECT id FROM ${table} ORDER BY id`)).then((rows) => rows.map(({ id }) => id));
/**
 * Sorted to match the `ORDER BY id` of `idsIn`; the two lists are compared element by element.
 */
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
  // The change is made by another account while the phone is idle, so only the next pull can bring
  // it.
  await server.signIn("owner@tovrek.test").api.members.update({ memberId: member.id, displayName: "Renamed Meanwhile" });
  const [visit] = records.all(visits);
  // Removed in the store itself, without a call to the API. The next pull has to report the
  // missing visit, or the phone would keep it.
  server.service.store.write(() => records.remove(visits, visit?.id ?? ""));
  await pull();
  expect(await inDb((db) => db.queryFirst("SELECT display_name FROM members WHERE id = ?", [member.id]))).toEqual({ display_name: "Renamed Meanwhile" });
  expect(await idsIn("visits")).not.toContain(visit?.id);

  // 19:00 UTC is 00:30 on 9 April in Kolkata, so the gym's day has already changed. Thirty days
  // before 9 April is 10 March, the expected start of the window.
  server.service.clock.set("2031-04-08T19:00:00.000Z"); // past midnight in Kolkata, thirty days later
  await pull();
  const window = await inDb((db) => db.queryFirst("SELECT value FROM sync_state WHERE key = 'visit_window_start'"));
  expect(window).toEqual({ value: "2031-03-10" });
  const arrivals = await inDb((db) => db.queryAll<{ arrived_at: string }>("SELECT arrived_at FROM visits"));
  // Midnight of 10 March in Kolkata is 18:30 UTC on 9 March. The times are compared as texts,
  // which gives their order in time as long as they share one UTC format.
  expect(arrivals.filter(({ arrived_at }) => arrived_at < "2031-03-09T18:30:00.000Z")).toEqual([]);
  // The clock is shared, so a later test would otherwise run in April.
  server.service.clock.set(NOON);
});

test("a gym that the server made anew replaces the copy", async () => {
  await pull();
  const before = await idsIn("members");
  await server.trial("reset", { members: 12 });
  // The old sign-in is replaced, but `scope` stays as it was, so the new members have to land in
  // the same local copy.
  desk = server.signIn("reception@tovrek.test");
  await pull();
  const after = await idsIn("members");
  expect(after).toEqual(memberIdsOnServer());
  expect(after).not.toEqual(before);
});

// Only the server's own UNAUTHORIZED answer ends the session. A 403 that comes as a page is no
// answer of the API and counts as being offline, so it must not cost the user the copy.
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
  // Drops the events of the first pull, so that the statuses below are those of the failed one
  // alone.
  events = [];
  // A pull that asks again could hide a fault that strikes once, as the next test shows for
  // `pullNow`. The background pull ends with the fault as its status and does not throw.
  await pullNowBackground(scope, undefined, api);
  expect(statuses()).toEqual(["syncing", ends]);
  // The failed pull still reports the time of the earlier success.
  expect(events.at(-1)?.lastSyncedAtMs).toBeGreaterThan(0);
  await pull();
  expect(await idsIn("members")).toContain(added.id);
});

test("a server that fails once is asked again", async () => {
  await server.trial("faults", { path: "staffSync.pull", kind: "status", status: 503 });
  await pull();
  // The repeated request shows in no status of its own: listeners see one start and one end.
  expect(statuses()).toEqual(["syncing", "up-to-date"]);
});

test("ended access takes the copy with its unsent saves; access under a new assignment fills it again", async () => {
  await pull();
  // Put in by hand as an unsent save, so that the wipe has exactly one to count in
  // `discardedUnsent`.
  await inDb((db) => db.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES ('1', 'checkIn', '{}', '', 1)"));
  await server.trial("access", { email: "reception@tovrek.test", ended: true });
  await pull();
  expect(events.at(-1)).toMatchObject({ status: "access-revoked", discardedUnsent: 1 });
  // The whole file is gone, not only its rows.
  expect(await listDriverDbFiles()).toEqual([]);
  const { assignmentId } = (await server.trial("access", { email: "reception@tovrek.test", ended: false })) as { assignmentId: string };
  await pull();
  // Only the new assignment is listed: the earlier one went with the file, and the new copy is
  // filled from nothing.
  expect(await idsIn("my_permissions")).toEqual([assignmentId]);
});
