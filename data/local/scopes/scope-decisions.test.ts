/*
 * Checks what happens to the copies of other gyms when one is made ready or switched to, and the
 * pure decisions on links, warnings and offline use. Most wiping tests list some known scopes,
 * hand in a reader of unsent saves, run the step and compare the list that remains. Its order
 * matters too: the chosen scope, then failed wipes, then kept copies, then what else was listed.
 */
import { openStaffDb } from "@/data/local/staff-db";
import { markEngineSignedIn, readLastScope, setActiveScope } from "@/data/local/sync/sync-state";
import { listDriverDbFiles } from "@/platform/database/database";
import { resetDatabases } from "@/platform/database/database-testing";
import { memoryScopeIo } from "./memory-scope-io.fixture";
import {
  confirmScopeSwitch,
  decideRouteScopeEntry,
  decideSwitchWarningRefresh,
  ensureScopeReady,
  provideUnsentSummary,
  readSessionBoundLastScope,
  type UnsentOutboxSummary,
} from "./scope-decisions";
import type { ScopeIo } from "./scope-io";
import { dbFileName, KNOWN_SCOPES_KEY, readKnownScopes, type Scope, scopeKeyOf } from "./scope-store";
import { clearBindingUnconfirmed, markBindingUnconfirmed, rememberSessionAccount } from "./session-account";

const a: Scope = { accountId: "asha", businessId: "a" };
const b: Scope = { accountId: "asha", businessId: "b" };
const c: Scope = { accountId: "asha", businessId: "c" };
const ofBen: Scope = { accountId: "ben", businessId: "a" };

/**
 * One save for each scope given, so `total` equals the number of holders.
 */
const unsentIn = (...scopes: Scope[]): UnsentOutboxSummary => ({ total: scopes.length, scopes });

let io: ScopeIo;
let keys: Map<string, string>;

// A new `io` alone does not reset the engine: the sign-in state and the active scope live outside
// it, and a leftover active gym would make `ensureScopeReady` return early for another one. The
// reader handed to `provideUnsentSummary` also outlives a test, so tests that depend on it set
// their own.
beforeEach(async () => {
  keys = new Map();
  io = memoryScopeIo({ keys });
  markEngineSignedIn();
  await setActiveScope(null, io);
});

const know = (...scopes: Scope[]) => io.knownScopes.setItem(KNOWN_SCOPES_KEY, JSON.stringify(scopes));

describe("making a gym ready", () => {
  test("the first one on a phone needs no look at unsent saves", async () => {
    const read = jest.fn();
    provideUnsentSummary(read);
    await ensureScopeReady(a, io);
    expect(read).not.toHaveBeenCalled();
    expect([await readKnownScopes(io.knownScopes), await readLastScope(io)]).toEqual([[a], a]);
  });

  // With saves in `a` alone, `b` and `ofBen` are wiped and `[c, a]` remains. A null summary keeps
  // all three behind `c`. The reader runs once although three copies are decided on, because they
  // share one summary.
  test.each<{ rule: string; summary: UnsentOutboxSummary | null; known: Scope[] }>([
    { rule: "copies without unsent saves go, whoever's they are", summary: unsentIn(a), known: [c, a] },
    { rule: "all stay when the unsent saves cannot be read", summary: null, known: [c, a, b, ofBen] },
  ])("$rule", async ({ summary, known }) => {
    await know(a, b, ofBen);
    const read = jest.fn(async () => summary);
    provideUnsentSummary(read);
    await ensureScopeReady(c, io);
    expect(await readKnownScopes(io.knownScopes)).toEqual(known);
    expect(read).toHaveBeenCalledTimes(1);
  });

  test("a copy that cannot be wiped is listed before those that are kept", async () => {
    await know(a, b);
    provideUnsentSummary(async () => unsentIn(a));
    // `a` is kept for its unsent save before any wipe is tried, so only `b` meets the rejecting
    // `deleteKey`. Failed ones precede kept ones: `[c, b, a]`.
    await ensureScopeReady(c, { ...io, deleteKey: () => Promise.reject(new Error("locked")) });
    expect(await readKnownScopes(io.knownScopes)).toEqual([c, b, a]);
  });

  test("a save that is queued after the look at all of them still keeps its gym", async () => {
    resetDatabases();
    await know(a);
    // The reader itself queues a save in `a` and then reports none, which imitates a save that
    // arrives just after the count. Only the second look, taken inside the wipe, can find it. The
    // copy is opened with the key from `io`, so that this look can open the same file.
    provideUnsentSummary(async () => {
      const db = await openStaffDb(a.accountId, a.businessId, { keyHex: (await io.getOrCreateKey(a)).key });
      await db.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES ('1', 'checkIn', '{}', '', 1)");
      await db.close();
      return unsentIn();
    });
    await ensureScopeReady(c, io);
    expect([await readKnownScopes(io.knownScopes), await listDriverDbFiles()]).toEqual([[c, a], [dbFileName(a.accountId, a.businessId)]]);
  });

  test("it decides no more once another gym is opened meanwhile", async () => {
    await know(a, b, ofBen);
    await setActiveScope(c, io);
    provideUnsentSummary(async () => unsentIn());
    // Wiping `a` makes `a` the active gym, so `b` and `ofBen` are kept without another
    // `deleteKey`. `a` counts as wiped but stays listed because it is active now; it comes last,
    // as it is neither failed nor kept.
    const deleteKey = jest.fn(() => setActiveScope(a, io));
    await ensureScopeReady(c, { ...io, deleteKey });
    expect(deleteKey).toHaveBeenCalledTimes(1);
    expect(await readKnownScopes(io.knownScopes)).toEqual([c, b, ofBen, a]);
  });

  test("a confirmed switch takes the unsent saves too, and never fails", async () => {
    await know(a, b);
    keys.set(scopeKeyOf(a), "of a");
    provideUnsentSummary(async () => unsentIn(a));
    expect(await confirmScopeSwitch(c, io)).toEqual({ ok: true });
    expect([await readKnownScopes(io.knownScopes), [...keys]]).toEqual([[c], []]);
    // A failure while the gym is made ready is swallowed, so `ok` does not tell that the other
    // copies are gone.
    expect(await confirmScopeSwitch(a, { ...io, rememberScope: () => Promise.reject(new Error("locked")) })).toEqual({ ok: true });
  });
});

// Each row overrides the facts of the call below: a link to `b` while Asha has `a` open and
// nothing is unsent. An explicit `undefined` overrides as well. For Ben the target is his own
// scope of gym `a`, so Asha's saves in her `a` count as lying elsewhere.
test.each<{ rule: string; facts: Partial<Parameters<typeof decideRouteScopeEntry>[0]>; entry: string }>([
  { rule: "no gym in the link", facts: { routeBusinessId: undefined, summary: null }, entry: "stay" },
  { rule: "the open gym", facts: { routeBusinessId: "a", accountId: null, summary: null }, entry: "stay" },
  { rule: "the open gym of somebody else", facts: { routeBusinessId: "a", accountId: "ben", summary: unsentIn(a) }, entry: "blocked-unsent" },
  { rule: "saves that cannot be counted", facts: { summary: null }, entry: "blocked-unsent" },
  { rule: "no unsent saves", facts: { summary: unsentIn() }, entry: "switch-ok" },
  { rule: "unsent saves only there", facts: { summary: unsentIn(b) }, entry: "switch-ok" },
  { rule: "unsent saves also elsewhere", facts: { summary: unsentIn(b, a) }, entry: "blocked-unsent" },
  { rule: "unsent saves of nobody known", facts: { accountId: null, summary: unsentIn(b) }, entry: "blocked-unsent" },
])("a link into a gym, $rule: $entry", ({ facts, entry }) => {
  expect(decideRouteScopeEntry({ routeBusinessId: "b", accountId: "asha", active: a, summary: unsentIn(), ...facts })).toBe(entry);
});

// The chosen gym is `b`, whose copy survives the switch, so saves that lie only there need no
// warning, even if the number was unknown. Otherwise a shown number covers a fresh one up to its
// own size: 2 covers 2, but 1 does not.
test.each<{ rule: string; shown: number | "unknown"; fresh: UnsentOutboxSummary | null; decision: object }>([
  { rule: "still unknown", shown: "unknown", fresh: null, decision: { proceed: true } },
  { rule: "unknown since", shown: 2, fresh: null, decision: { proceed: false, unsent: "unknown" } },
  { rule: "sent since", shown: 2, fresh: unsentIn(), decision: { proceed: true } },
  { rule: "only in the chosen gym", shown: "unknown", fresh: unsentIn(b), decision: { proceed: true } },
  { rule: "more than shown", shown: 1, fresh: unsentIn(a, c), decision: { proceed: false, unsent: 2 } },
  { rule: "counted since", shown: "unknown", fresh: unsentIn(a), decision: { proceed: false, unsent: 1 } },
  { rule: "as shown", shown: 2, fresh: unsentIn(a, c), decision: { proceed: true } },
])("a warning about unsent saves, $rule", ({ shown, fresh, decision }) => {
  expect(decideSwitchWarningRefresh({ shown, fresh, chosenScope: b })).toEqual(decision);
});

test("offline, the last gym is open to the remembered account alone, once it is confirmed", async () => {
  await io.rememberScope(a);
  expect(await readSessionBoundLastScope(io)).toBeNull();
  await rememberSessionAccount("ben", io.knownScopes);
  expect(await readSessionBoundLastScope(io)).toBeNull();
  await rememberSessionAccount("asha", io.knownScopes);
  expect(await readSessionBoundLastScope(io)).toEqual(a);
  markBindingUnconfirmed();
  expect(await readSessionBoundLastScope(io)).toBeNull();
  // The mark is not kept in `io`, so a new fixture would not remove it for a later test.
  clearBindingUnconfirmed();
});
