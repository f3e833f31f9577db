/*
 * Checks the outbox against a test database and key store: who may queue a save, what stays after
 * a failure, and what is read while a gym's copy is damaged or being removed. Each test starts
 * from the same state, with the north gym open under the confirmed account "staff" and no copy of
 * either gym. Saves then go in through enqueueOfflineWrite and are read back through the reading
 * functions or plain SQL. Several tests start a wipe without awaiting it, so the order of the
 * calls is part of what they check.
 */
import { wipeEngineDb } from "@/data/local/engine-db";
import { withScopeReader } from "@/data/local/readers";
import { dbFileName, dbKeyStoreKey, KNOWN_SCOPES_KEY, type Scope } from "@/data/local/scopes/scope-store";
import { clearBindingUnconfirmed, forgetSessionAccount, markBindingUnconfirmed, rememberSessionAccount } from "@/data/local/scopes/session-account";
import { markEngineSignedIn, markEngineSignedOut, setActiveScope } from "@/data/local/sync/sync-state";
import { buildCashReportEnqueue } from "@/data/outbox/kinds/cash-report";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { buildCheckOutEnqueue } from "@/data/outbox/kinds/check-out";
import { listDriverDbFiles } from "@/platform/database/database";
import { damageDatabase, failStatements, resetDatabases } from "@/platform/database/database-testing";
import { secureStorage } from "@/platform/storage/secure-storage";
import { ALL_SAVES } from "./outbox";
import {
  discardOutboxEntry,
  enqueueOfflineWrite,
  readOutboxCountsForScope,
  readOutboxForScope,
  readOutboxOrFail,
  readScopeForBusiness,
  readUnsentOutboxSummary,
} from "./outbox-db";

/**
 * Both gyms belong to one account, so only the businessId tells them apart.
 */
const north: Scope = { accountId: "staff", businessId: "north" };
const south: Scope = { accountId: "staff", businessId: "south" };

/**
 * The instant is fixed, so check-ins made here share one createdAt and are listed by id.
 */
const checkIn = (key: string) => buildCheckInEnqueue({ key, memberId: "m", branchId: "b", expectedAssignmentId: "a", occurredAt: "2031-03-05T06:30:00.000Z" });

// Storage, databases and sign-in state outlive a single test, so both gyms are cleared, including
// the key and the list of known gyms. Only then is north opened and the account remembered, which
// is the state that the gate accepts.
beforeEach(async () => {
  for (const scope of [north, south]) {
    await wipeEngineDb(scope, async () => {});
    await secureStorage.deleteItem(dbKeyStoreKey(scope.accountId, scope.businessId));
  }
  await secureStorage.deleteItem(KNOWN_SCOPES_KEY);
  resetDatabases();
  markEngineSignedIn();
  clearBindingUnconfirmed();
  await setActiveScope(north);
  await rememberSessionAccount("staff");
});

// Each case spoils one condition of the accepted state, in the order in which the gate checks
// them. Two cases share a message: once a sign-out has begun, the stored gym is not consulted, so
// it reads as no gym open.
test.each([
  { rule: "no gym was opened", arrange: () => setActiveScope(null), says: "No gym is open on this phone yet." },
  { rule: "a sign-out has begun", arrange: markEngineSignedOut, says: "No gym is open on this phone yet." },
  { rule: "another gym is shown", arrange: () => setActiveScope(south), says: "This phone is showing a different gym now." },
  { rule: "the account is unconfirmed", arrange: markBindingUnconfirmed, says: "This phone could not confirm the signed-in account." },
  { rule: "nobody was confirmed", arrange: () => forgetSessionAccount(), says: "This phone has no confirmed staff session yet." },
  { rule: "another account was", arrange: () => rememberSessionAccount("other"), says: "This save belongs to a different signed-in account." },
])("nothing is queued, and no key made, when $rule", async ({ arrange, says }) => {
  await arrange();
  // The name and part of the message are compared, so a failure from the database could not pass
  // for a refusal.
  await expect(enqueueOfflineWrite(north, checkIn("one"))).rejects.toMatchObject({ name: "OfflineGateError", message: expect.stringContaining(says) });
  // The gate runs before the key is made and the database opened. Were it moved behind them, a
  // file or a key would be left here.
  expect(await listDriverDbFiles()).toEqual([]);
  expect(await secureStorage.getItem(dbKeyStoreKey("staff", "north"))).toBeNull();
});

test("a second save under one key leaves the first as it was", async () => {
  await enqueueOfflineWrite(north, checkIn("one"));
  const money = { amountMinor: 1, currency: "INR", method: "cash", reportedMoneyAt: null, reportedExternalReference: null };
  // A different kind under the same key shows which of the two survived: the insert has no
  // conflict clause, so the second fails and its transaction takes the payment row back too.
  const other = buildCashReportEnqueue({ key: "one", memberId: "m", receivingBranchId: "b", ...money });
  await expect(enqueueOfflineWrite(north, other)).rejects.toThrow();
  expect(await readOutboxForScope(north)).toMatchObject([{ id: "one", kind: "checkIn", state: "pending" }]);
});

test("a save that fails half-way leaves nothing", async () => {
  await enqueueOfflineWrite(north, checkIn("one"));
  // This is set only after the first save, because a check-in writes to the same table. For the
  // check-out the outbox row goes in first and the guard fails after it, so a count of 1 pending
  // proves the rollback.
  failStatements(/INSERT INTO pending_local_ids/);
  await expect(enqueueOfflineWrite(north, buildCheckOutEnqueue({ key: "two", memberId: "m", visitId: "local:one", occurredAt: "" }))).rejects.toThrow(
    "disk I/O error",
  );
  expect(await readOutboxCountsForScope(north)).toEqual({ pending: 1, sending: 0, needsAttention: 0, done: 0 });
});

test("a screen lists the oldest saves, and whoever looks for one behind them reads all", async () => {
  // The 200 arrivals fill the default limit exactly. The check-out is an hour later, so it sorts
  // to place 201 and shows up only when the limit is lifted.
  for (let place = 0; place < 200; place += 1) await enqueueOfflineWrite(north, checkIn(`arrival ${place}`));
  await enqueueOfflineWrite(north, buildCheckOutEnqueue({ key: "last", memberId: "m", visitId: "v", occurredAt: "2031-03-05T07:30:00.000Z" }));
  const [listed, all] = [await readOutboxOrFail(north), await readOutboxOrFail(north, ALL_SAVES)];
  expect([listed.length, all.length, all.at(-1)?.id]).toEqual([200, 201, "last"]);
});

test("a save that a sign-out overtakes brings no copy back", async () => {
  // The wipe is not awaited, and its precheck takes 20 ms, so the save meets a wipe that is still
  // under way.
  const wipe = wipeEngineDb(north, async () => {}, { precheck: () => new Promise((resolve) => setTimeout(resolve, 20)) });
  await expect(enqueueOfflineWrite(north, checkIn("one"))).rejects.toMatchObject({ scopeWiped: true });
  await wipe;
  expect(await listDriverDbFiles()).toEqual([]);
});

test("only a save that is still refused can be discarded", async () => {
  await enqueueOfflineWrite(north, checkIn("one"));
  // The list on the screen may be older than a retry.
  const [item] = await readOutboxForScope(north);
  // The caller claims a refused item, but the stored one is pending. The delete tests the stored
  // state, removes nothing, and so returns before any row is let go.
  await discardOutboxEntry(north, { ...item!, state: "needsAttention" });
  expect(await readOutboxForScope(north)).toEqual([item]);
  // The join finds a row only if both the local visit and its guard are still there.
  const row = await withScopeReader("staff", "north", (store) => store.queryFirst("SELECT v.id FROM visits v JOIN pending_local_ids p ON p.row_id = v.id"));
  expect(row).toEqual({ id: "local:one" });
});

test("the unsent saves of all gyms are summed, or unknown when one of them cannot be read", async () => {
  expect(await readUnsentOutboxSummary()).toEqual({ total: 0, scopes: [] });
  for (const key of ["one", "two"]) await enqueueOfflineWrite(north, checkIn(key));
  await setActiveScope(south);
  await enqueueOfflineWrite(south, checkIn("three"));
  // Two saves in north and one in south give 3, and a gym is named only if it has unsent saves.
  expect(await readUnsentOutboxSummary()).toEqual({ total: 3, scopes: [north, south] });

  // Without the list, a sign-out would find nothing to warn of.
  jest.spyOn(secureStorage, "getItem").mockRejectedValueOnce(new Error("The key store is locked."));
  expect(await readUnsentOutboxSummary()).toBeNull();

  await wipeEngineDb(south, async () => damageDatabase(dbFileName(south.accountId, south.businessId)));
  // North can still be read, but a sum without south would be too low, so the answer is null. The
  // list for a screen, read next, turns the same failure into an empty one.
  expect(await readUnsentOutboxSummary()).toBeNull();
  expect(await readOutboxForScope(south)).toEqual([]);
});

test("a gym whose copy is being removed holds no unsent saves", async () => {
  await enqueueOfflineWrite(north, checkIn("one"));
  // Again not awaited: the summary is read while the removal runs. A gym without a copy counts as
  // zero and not as a failure, hence a total of 0 where a damaged copy gives null.
  const wipe = wipeEngineDb(north, () => secureStorage.deleteItem(dbKeyStoreKey("staff", "north")));
  expect(await readUnsentOutboxSummary()).toEqual({ total: 0, scopes: [] });
  await wipe;
});

test("only the last gym may be used without the server, and only under a confirmed account", async () => {
  await secureStorage.setItem("tovrek-staff-last-scope", JSON.stringify(north));
  // South belongs to the same account but was not the last gym, so it gets null.
  expect([await readScopeForBusiness("north"), await readScopeForBusiness("south")]).toEqual([north, null]);
  markBindingUnconfirmed();
  expect(await readScopeForBusiness("north")).toBeNull();
});
