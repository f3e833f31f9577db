/*
 * Makes small copies of gyms on the default storage, runs wipes, sign-outs and account changes
 * over them, and checks which keys, files, lists and loss records are left. Where a failure or an
 * exact moment matters, a test spreads a working io and replaces one of its functions, so the rest
 * still acts on the same storage. The active scope, the signed-in state and the losses outlive a
 * single test, which is why each one starts signed in on reset databases and ends with a sign-out.
 */
import { withEngineDb } from "@/data/local/engine-db";
import { openStaffDb } from "@/data/local/staff-db";
import { getActiveScope, markEngineSignedIn, readActiveScope, readLastScope, rememberLastScope, setActiveScope } from "@/data/local/sync/sync-state";
import { listDriverDbFiles } from "@/platform/database/database";
import { resetDatabases } from "@/platform/database/database-testing";
import { memoryScopeIo } from "./memory-scope-io.fixture";
import { ioOrDefault, type ScopeIo } from "./scope-io";
import { dbFileName, readKnownScopes, registerKnownScope, type Scope } from "./scope-store";
import {
  cleanupOrphanScopeFiles,
  confirmOnlineSessionAccount,
  confirmWipeOtherScopes,
  consumeAccessRevokedLoss,
  consumeDataResetLoss,
  isMissingFileErrorMessage,
  readUnsentForUnconfirmedWipe,
  recordAccessRevokedLoss,
  recordDataResetLoss,
  resetCopy,
  restoreAccessRevokedLosses,
  wipeRevokedScope,
  wipeScope,
  wipeScopesOnSignOut,
} from "./scope-wipes";
import { isBindingUnconfirmed, markBindingUnconfirmed, readLastOnlineValidatedAt, readSessionAccount } from "./session-account";

const LOSSES_KEY = "tovrek-staff-access-revoked-loss-v1";
const a: Scope = { accountId: "asha", businessId: "a" };
const b: Scope = { accountId: "asha", businessId: "b" };
/**
 * Shares its gym with the first scope, so a check that compared gyms alone would mix up the two
 * accounts.
 */
const ofBen: Scope = { accountId: "ben", businessId: "a" };

const fileOf = (scope: Scope) => dbFileName(scope.accountId, scope.businessId);
/**
 * The message matches none of the missing-file forms, so a wipe treats it as a real failure and
 * does not pass over it.
 */
const locked = () => Promise.reject(new Error("locked"));

beforeEach(() => {
  resetDatabases();
  // The sign-out after the previous test left the engine signed out, and in that state a last
  // scope is no longer remembered.
  markEngineSignedIn();
});
afterEach(() => wipeScopesOnSignOut());

/** A copy with so many unsent saves, known to the phone. */
async function makeCopy(scope: Scope, unsent = 0): Promise<void> {
  const { key } = await ioOrDefault().getOrCreateKey(scope);
  // A sign-out finds copies through this list, so an unlisted copy would stay behind after the
  // test.
  await registerKnownScope(scope);
  await withEngineDb(
    scope,
    () => openStaffDb(scope.accountId, scope.businessId, { keyHex: key }),
    async (db) => {
      // With 0 unsent the loop is skipped, but opening the database has already made the file that
      // the tests look for.
      for (let id = 0; id < unsent; id += 1) {
        await db.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES (?, 'checkIn', '{}', '', 1)", [id]);
      }
    },
  );
}

describe("the wipe of one copy", () => {
  const recheckUnsent = (scope: Scope) => readUnsentForUnconfirmedWipe(scope, ioOrDefault());

  // Only a count of exactly 0 lets a guarded wipe go on: null is refused just like 1. With no
  // guards there is no precheck at all, so the first case loses its unsent save.
  test.each([
    { rule: "removes an unsent save when nothing guards it", unsent: 1, guards: {}, refusal: null },
    { rule: "is refused for an unsent save", unsent: 1, guards: { recheckUnsent }, refusal: "still holds unsent saves" },
    { rule: "is refused when the unsent saves cannot be counted", unsent: 0, guards: { recheckUnsent: async () => null }, refusal: "still holds unsent saves" },
    { rule: "goes on when nothing is unsent", unsent: 0, guards: { recheckUnsent }, refusal: null },
    { rule: "is refused for the open gym", unsent: 0, active: a, guards: { refuseIfActive: true }, refusal: "is the selected gym" },
  ])("$rule", async ({ unsent, active, guards, refusal }) => {
    await makeCopy(a, unsent);
    if (active) await setActiveScope(active);
    const wiped = wipeScope(a, undefined, guards);
    if (refusal) await expect(wiped).rejects.toThrow(refusal);
    else await wiped;
    // A refusal comes from the precheck, before the first deletion, so the file and its key must
    // both still be there.
    expect(await listDriverDbFiles()).toEqual(refusal ? [fileOf(a)] : []);
    expect(Boolean(await ioOrDefault().readKey(a))).toBe(refusal !== null);
  });

  test("a file that is gone already is no fault; a key that stays is, and keeps its file", async () => {
    await makeCopy(a);
    // The key is deleted before the file, so a failure at the key ends the wipe while the file is
    // untouched and still readable.
    await expect(wipeScope(a, { ...ioOrDefault(), deleteKey: locked })).rejects.toThrow("locked");
    expect(await listDriverDbFiles()).toEqual([fileOf(a)]);
    await wipeScope(a);
    // By now neither key nor file is left, and the repeated wipe must still resolve.
    await wipeScope(a);
  });
});

test("a file without its key may hold unsent saves; a scope with neither holds none", async () => {
  const io = memoryScopeIo({ files: new Set([fileOf(a)]) });
  // No key but a listed file gives null, since the file cannot be opened to count. The other gym
  // has no file either, so its count is 0, unless the listing or the key store fails: then absence
  // is not proven and the answer is null again.
  expect(await readUnsentForUnconfirmedWipe(a, io)).toBeNull();
  expect(await readUnsentForUnconfirmedWipe(b, io)).toBe(0);
  expect(await readUnsentForUnconfirmedWipe(b, { ...io, listDbFiles: async () => null })).toBeNull();
  expect(await readUnsentForUnconfirmedWipe(b, { ...io, readKey: locked })).toBeNull();
});

test("database files of no known gym go, unless a key for them is left", async () => {
  const files = new Set([fileOf(a), fileOf(b), fileOf(ofBen), "tovrek-staff-odd.db"]);
  // The io works on this very set, so the set shows afterwards what was deleted.
  const io = memoryScopeIo({ files });
  await registerKnownScope(a, io.knownScopes);
  await io.getOrCreateKey(b);
  // A key check that fails counts as "has a key", so nothing is deleted while the key store is
  // locked.
  expect(await cleanupOrphanScopeFiles({ ...io, hasKeyForDbFile: locked })).toEqual([]);
  // The first file belongs to a known scope and the second still has a key. The odd name is taken
  // for a scope file by its prefix and suffix alone, although its middle part is no 16-digit tag.
  expect(await cleanupOrphanScopeFiles(io)).toEqual([fileOf(ofBen), "tovrek-staff-odd.db"]);
  expect([...files]).toEqual([fileOf(a), fileOf(b)]);
});

test.each([
  { message: "Database 'x.db' not found", isMissing: true },
  { message: "Database x.db not found", isMissing: true },
  { message: "ENOENT: no such file or directory", isMissing: true },
  { message: "database is locked", isMissing: false },
])("$message: missing $isMissing", ({ message, isMissing }) => expect(isMissingFileErrorMessage({ message })).toBe(isMissing));

describe("losses", () => {
  test("are told once, to their own account alone", async () => {
    await recordAccessRevokedLoss(a, 3);
    await recordAccessRevokedLoss(ofBen, 2);
    expect(consumeAccessRevokedLoss(a, null)).toBeNull();
    // Asking for ben's loss as asha gives nothing and also uses it up, so ben himself gets null
    // next. Asking with no account, as above, leaves the loss in place: asha still gets her 3.
    expect(consumeAccessRevokedLoss(ofBen, "asha")).toBeNull();
    expect(consumeAccessRevokedLoss(ofBen, "ben")).toBeNull();
    expect(consumeAccessRevokedLoss(a, "asha")).toBe(3);
    expect(consumeAccessRevokedLoss(a, "asha")).toBeNull();
  });

  test.each([
    { wipe: wipeRevokedScope, storedAs: LOSSES_KEY, loss: 1 },
    { wipe: resetCopy, storedAs: "tovrek-staff-data-reset-loss-v1", loss: "unknown" },
  ])("are on record before the first deletion, for an application that ends just then: $storedAs", async ({ wipe, storedAs, loss }) => {
    await makeCopy(a, 1);
    const device = ioOrDefault();
    let recorded: string | null = null;
    // Deleting the key is the first deletion of both wipes, so what is stored at this moment is
    // what an application that ended here would find. Looking after the wipe would be too late for
    // a reset, which takes its record back when all saves were carried over.
    const deleteKey = async (scope: Scope) => {
      recorded = await device.knownScopes.getItem(storedAs);
      await device.deleteKey(scope);
    };
    await wipe(a, { ...device, deleteKey });
    expect(JSON.parse(recorded ?? "")).toEqual({ "asha\na": loss });
  });

  test("merge with what is stored, of which only counts survive", async () => {
    const { knownScopes } = ioOrDefault();
    // The new count of 1 replaces "unknown", the 4 stays, and the "3" is dropped because it is a
    // string and not a number.
    await knownScopes.setItem(LOSSES_KEY, JSON.stringify({ "asha\na": "unknown", "asha\nb": 4, "ben\na": "3" }));
    await recordAccessRevokedLoss(a, 1);
    expect(JSON.parse((await knownScopes.getItem(LOSSES_KEY)) ?? "")).toEqual({ "asha\na": 1, "asha\nb": 4 });
    // Consuming answers without waiting, so the stored losses have to be loaded first.
    await restoreAccessRevokedLosses();
    expect(consumeAccessRevokedLoss(b, "asha")).toBe(4);
    await recordAccessRevokedLoss(a, 0);
    // The recorded 0 removes the first gym's entry, and the second gym's went when its 4 was
    // consumed.
    expect(JSON.parse((await knownScopes.getItem(LOSSES_KEY)) ?? "")).toEqual({});
  });
});

test("a sign-out leaves nothing but the losses of whoever signed out", async () => {
  await makeCopy(a, 1);
  await makeCopy(b);
  await setActiveScope(a);
  // The last scope decides whose losses survive the sign-out: here asha's, so ben's are dropped.
  await rememberLastScope(b, ioOrDefault());
  await confirmOnlineSessionAccount("asha");
  await recordDataResetLoss(a, "unknown");
  await recordDataResetLoss(ofBen, "unknown");
  markBindingUnconfirmed();
  const device = ioOrDefault();
  const slowly = async (scope: Scope) => {
    await new Promise((resolve) => setTimeout(resolve, 5));
    await device.rememberScope(scope);
  };
  const lateWrite = rememberLastScope(a, { ...device, rememberScope: slowly });
  // Gives the slow write a turn to begin before the sign-out, which must then wait for it.
  // Otherwise the write would land some 5 ms later and bring back a last scope that was already
  // forgotten.
  await Promise.resolve();
  await wipeScopesOnSignOut();
  await lateWrite;
  expect(await listDriverDbFiles()).toEqual([]);
  expect(isBindingUnconfirmed()).toBe(false);
  expect([await readKnownScopes(), await readActiveScope(), await readLastScope(), await readSessionAccount(), await readLastOnlineValidatedAt()]).toEqual([
    [],
    null,
    null,
    null,
    null,
  ]);
  expect([consumeDataResetLoss(a, "asha"), consumeDataResetLoss(ofBen, "ben")]).toEqual(["unknown", null]);
  // After a sign-out a new write is ignored until the engine is signed in again.
  await rememberLastScope(a, ioOrDefault());
  expect(await readLastScope()).toBeNull();
});

test.each([
  { act: "a sign-out", discard: wipeScopesOnSignOut, fails: true },
  { act: "a confirmed discard", discard: confirmWipeOtherScopes, fails: false },
])("$act goes on past a copy that stays, and lists it for a later try", async ({ discard, fails }) => {
  for (const scope of [a, b, ofBen]) await makeCopy(scope);
  await setActiveScope(a);
  const device = ioOrDefault();
  // Only this io refuses to delete the second gym's key, so the sign-out after the test, on the
  // default io, can still remove that copy.
  const io: ScopeIo = { ...device, deleteKey: (scope) => (scope.businessId === "b" ? locked() : device.deleteKey(scope)) };
  const outcome = await discard(io).then(
    () => null,
    (error: Error) => error.message,
  );
  // Both ways wipe the other two copies, but only the sign-out passes the failure on to its
  // caller.
  expect(outcome).toBe(fails ? "locked" : null);
  expect(await readKnownScopes()).toEqual([b]);
  expect(await listDriverDbFiles()).toEqual([fileOf(b)]);
  expect([getActiveScope(), await readActiveScope()]).toEqual([null, null]);
});

describe("the account that the server names", () => {
  test("takes the phone over from another one, whose copies stay", async () => {
    await makeCopy(a, 1);
    await setActiveScope(a);
    await rememberLastScope(a, ioOrDefault());
    await confirmOnlineSessionAccount("asha", { nowMs: 5 });
    // The active scope already belongs to asha, so naming her changes nothing; naming ben clears
    // both the active and the last scope, but deletes no file.
    expect(getActiveScope()).toEqual(a);
    await confirmOnlineSessionAccount("ben", { nowMs: 7 });
    expect([getActiveScope(), await readLastScope(), await readSessionAccount()]).toEqual([null, null, "ben"]);
    expect(await readLastOnlineValidatedAt()).toEqual({ accountId: "ben", atMs: 7 });
    expect(await listDriverDbFiles()).toEqual([fileOf(a)]);
  });

  test("is unconfirmed while it cannot be remembered", async () => {
    const io = ioOrDefault();
    // The failed write is swallowed, so the account is read back: it is not "asha", and the
    // binding is marked unconfirmed. The second call can store it and clears the mark.
    await confirmOnlineSessionAccount("asha", { sessionBackend: { ...io.knownScopes, setItem: locked } });
    expect(isBindingUnconfirmed()).toBe(true);
    await confirmOnlineSessionAccount("asha");
    expect(isBindingUnconfirmed()).toBe(false);
  });
});
