/*
 * Checks the readers against a staff database that is filled through applyPullPage, as a sync
 * would fill it, and then bent with direct SQL into states such as a broken payload or a waiting
 * check-out. Each test begins with a reset and a newly opened store, so none depends on the rows
 * of another. The mapping to the day view is checked without stored rows.
 */
import { getOrCreateDbKeyHex } from "@/data/local/scopes/scope-store";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { listDriverDbFiles } from "@/platform/database/database";
import { resetDatabases } from "@/platform/database/database-testing";
import { mapSyncedVisitToDayVisit, readLocalBranchDay, readLocalMemberDetail, readSnapshotStatus, withScopeReader } from "./readers";
import { asPullStore, openStaffDb, type PullStore } from "./staff-db";

let store: PullStore;

beforeEach(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
});

const visit = (id: string, arrivedAt: string) => ({ id, memberId: "m7", branchId: "b", arrivedAt, source: "live", checkedOutAt: null, invalid: false });

test("a branch's day is the gym's own, and a member's visits begin with the newest", async () => {
  const visits = [visit("late", "2031-03-05T23:30:00Z"), visit("early", "2031-03-05T02:00:00Z"), visit("next", "2031-03-06T20:00:00Z")];
  await applyPullPage(store, pulledPage({ changes: { members: [{ id: "m7", displayName: "Élodie Anna Rao" }], visits } }));
  // Only the payload breaks. The columns stay, so the queries still find the row and the reader
  // has to drop it.
  await store.exec("UPDATE visits SET payload = 'no JSON' WHERE id = 'next'");
  // 23:30 UTC is 05:00 of the next day in Kolkata, so "late" counts for 6 March there, while
  // "next" arrives at 01:30 on 7 March.
  expect((await readLocalBranchDay(store, "b", "2031-03-06", "Asia/Kolkata")).map(({ id }) => id)).toEqual(["late"]);
  expect((await readLocalBranchDay(store, "b", "2031-03-05")).map(({ id }) => id)).toEqual(["early", "late"]);
  // The limit of two picks "next" and "late" before payloads are parsed: the broken one uses up a
  // place and "late" alone is left.
  expect(await readLocalMemberDetail(store, "m7", 2)).toMatchObject({ member: { displayName: "Élodie Anna Rao" }, periods: [], visits: [{ id: "late" }] });
});

test("what a colleague has done to a visit counts also while a check-out holds it here", async () => {
  const states = { ended: { checkedOutAt: "2031-03-05T10:00:00Z" }, taken: { invalid: true, latestCorrectionId: "correction" }, gone: {} };
  const visits = Object.keys(states).map((id) => visit(id, "2031-03-05T09:00:00Z"));
  await applyPullPage(store, pulledPage({ changes: { visits } }));
  // An id listed here makes the next pull leave the visit's row as it is and keep the server's
  // newer state beside it.
  for (const { id } of visits) await store.exec("INSERT INTO pending_local_ids VALUES ('visits', ?)", [id]);
  const newer = visits.map((old) => ({ ...old, ...states[old.id as keyof typeof states] }));
  // The tombstone names a visit that is held, so "gone" must still be read, unchanged.
  await applyPullPage(store, pulledPage({ changes: { visits: newer }, tombstones: [{ entity: "visit", id: "gone" }] }));
  expect((await readLocalMemberDetail(store, "m7")).visits).toEqual(newer);
  // All three arrive at the same moment, so the day falls back on the order of ids: ended, gone,
  // taken.
  expect(await readLocalBranchDay(store, "b", "2031-03-05")).toEqual(newer.toSorted((one, other) => (one.id < other.id ? -1 : 1)));

  // The server's answer to the check-out is newer still.
  const answered = { ...newer[1]!, checkedOutAt: "2031-03-05T11:00:00Z" };
  // This changes the row itself, so the state kept beside it is now the older one and must not
  // win.
  await store.exec("UPDATE visits SET payload = ? WHERE id = 'taken'", [JSON.stringify(answered)]);
  expect((await readLocalMemberDetail(store, "m7")).visits).toContainEqual(answered);
});

test("a period without its list of branches is drawn as one with none", async () => {
  await applyPullPage(store, pulledPage({ changes: { membershipPeriods: [{ id: "p", memberId: "m7", branchScope: "selected" }] } }));
  expect((await readLocalMemberDetail(store, "m7")).periods).toMatchObject([{ branchScope: "selected", scopeBranchIds: [] }]);
});

test("a visit that waits to be sent is drawn like any other", () => {
  // The helper's source has the type string; written anew below, "live" keeps its literal type.
  const { source: _source, ...shown } = visit("local:1", "2031-03-05T23:30:00Z");
  expect(mapSyncedVisitToDayVisit({ visit: { ...shown, source: "live" }, member: null })).toEqual({
    ...shown,
    source: "live",
    memberName: "Member unavailable",
    memberNumber: "",
    branchName: "Branch unavailable",
    confirmedAt: null,
    confirmingStaffDisplayName: null,
    admissionBasis: "not_evaluated",
    durationSeconds: null,
    corrected: false,
  });
});

test("the copy says how old and how complete it is", async () => {
  expect(await readSnapshotStatus(store)).toMatchObject({ hasSnapshot: false, lastSyncedAtMs: null });
  // With hasMore the snapshot stays in progress; 1_000 is the time that must come back as
  // lastSyncedAtMs.
  await applyPullPage(store, pulledPage({ resetLocal: true, hasMore: true, changes: { visitWindowStart: "2031-02-01" } }), 1_000);
  expect(await readSnapshotStatus(store)).toEqual({
    hasSnapshot: true,
    cursor: "after the page",
    lastSyncedAtMs: 1_000,
    visitWindowStart: "2031-02-01",
    snapshotInProgress: true,
  });
  await store.exec("UPDATE sync_state SET value = '' WHERE key = 'last_synced_at'");
  // The cursor alone decides hasSnapshot, so a time that cannot be used makes just the age
  // unknown.
  expect(await readSnapshotStatus(store)).toMatchObject({ hasSnapshot: true, lastSyncedAtMs: null });
});

test("reading a gym that was never on this phone makes neither key nor file; a failing read gives nothing", async () => {
  // The setup has already opened a database for "gym"; without this reset the list of files below
  // would not be empty.
  resetDatabases();
  expect(await withScopeReader("staff", "other", async () => "read")).toBeNull();
  expect(await listDriverDbFiles()).toEqual([]);
  await getOrCreateDbKeyHex("staff", "other");
  // A saved key is what counts as a copy: with one, the database is opened and the callback runs.
  expect(await withScopeReader("staff", "other", async () => "read")).toBe("read");
  // The missing table makes the query throw; the transaction is rolled back first, then
  // withScopeReader turns the error into null.
  expect(await withScopeReader("staff", "other", (opened) => opened.queryAll("SELECT nothing FROM nowhere"))).toBeNull();
});
