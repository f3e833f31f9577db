/*
 * Tests how one pulled page is written into a scope's database: storing records, resets, removals,
 * rollback, rows held by unsent saves, and the window of visits. Each test opens a new encrypted
 * database and sends pages through `apply`, which completes them from a fixture and uses one fixed
 * time. A row in `pending_local_ids` stands for an unsent save: while it is there the page must
 * leave that record alone, and what it brought is kept in `sync_state` for later.
 */
import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import { failStatements, resetDatabases } from "@/platform/database/database-testing";
import { applyPullPage, businessDateOfArrival, readSyncState } from "./pull-apply";
import type { PullPage } from "./pull-page";
import { pulledPage } from "./pull-page.fixture";

let store: PullStore;

beforeEach(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
});

const apply = (differences?: Parameters<typeof pulledPage>[0]) => applyPullPage(store, pulledPage(differences), 1_772_400_000_000);
/**
 * Holding and releasing write the table directly, so no real save is needed. `release` goes by the
 * row id alone, whatever the table.
 */
const hold = (table: string, id: string) => store.exec("INSERT INTO pending_local_ids VALUES (?, ?)", [table, id]);
const release = (id: string) => store.exec("DELETE FROM pending_local_ids WHERE row_id = ?", [id]);
const idsIn = async (table: string) => (await store.queryAll<{ id: string }>(`SELECT id FROM ${table} ORDER BY id`)).map(({ id }) => id);
const payloadOf = async (table: string, id: string) => {
  const row = await store.queryRow<{ payload: string }>(`SELECT payload FROM ${table} WHERE id = ?`, [id]);
  // Gives null for a missing row, so a removal can be expected with the same call as a payload.
  return row && JSON.parse(row.payload);
};

const visit = (id: string, arrivedAt: string, more = {}) => ({ id, memberId: "m", branchId: "b", arrivedAt, ...more });

test("each record is stored whole, with the fields that are searched copied out", async () => {
  // The name begins with an accented capital because SQLite's own `lower()` changes only ASCII
  // letters by default; the search column needs "élodie". The missing phone becomes an empty text
  // in its column, while the payload keeps the null.
  const member = {
    id: "m",
    displayName: "ÉLODIE Rao",
    memberNumber: "007",
    phone: null,
    email: "E@Gym.test",
    status: "active",
    membership: { state: "active" },
  };
  const period = { id: "p", memberId: "m", status: "active" };
  await apply({ changes: { members: [member], membershipPeriods: [period], branches: [{ id: "b", name: "North" }], businessProfile: { name: "Gym" } } });
  expect(await store.queryRow("SELECT * FROM members")).toEqual({
    id: "m",
    display_name: "ÉLODIE Rao",
    display_name_lower: "élodie rao",
    member_number: "007",
    phone: "",
    email: "E@Gym.test",
    email_lower: "e@gym.test",
    status: "active",
    payload: JSON.stringify(member),
  });
  expect(await store.queryRow("SELECT member_id, payload FROM membership_periods")).toEqual({ member_id: "m", payload: JSON.stringify(period) });
  expect(await store.queryRow("SELECT name FROM branches")).toEqual({ name: "North" });
  expect(await payloadOf("business_profile", "profile")).toEqual({ name: "Gym" });
  // The page above names no permission record; this one comes from the fixture.
  expect(await payloadOf("my_permissions", "assignment")).toMatchObject({ role: "owner" });

  // Entries without an id, or null, are passed over without failing the page. The profile is
  // absent this time, which means unchanged and not removed.
  await apply({ cursor: "next", changes: { members: [{ ...member, status: "archived" }, { displayName: "without an id" }, null] } });
  expect(await store.queryAll("SELECT id, status FROM members")).toEqual([{ id: "m", status: "archived" }]);
  expect(await payloadOf("business_profile", "profile")).toEqual({ name: "Gym" });
  expect(await readSyncState(store, "cursor")).toBe("next");
  // `sync_state` holds texts, so the time comes back as a string.
  expect(await readSyncState(store, "last_synced_at")).toBe("1772400000000");
  expect(await readSyncState(store, "current_assignment_id")).toBe("assignment");
});

test("many rows at once are all stored, the later of two with one id", async () => {
  // Numbers 120 to 129 come round to m0 to m9, so m3 arrives as "Name 3" and later as "Name 123",
  // and the later one must win. Of the 120 ids, m7 is held and never stored, which leaves 119.
  const members = Array.from({ length: 130 }, (_, number) => ({ id: `m${number % 120}`, displayName: `Name ${number}` }));
  await hold("members", "m7");
  await apply({ changes: { members } });
  expect(await idsIn("members")).toHaveLength(119);
  const names = await store.queryAll("SELECT display_name AS name FROM members WHERE id IN ('m3', 'm60', 'm119') ORDER BY id");
  // The ids are sorted as texts, so m119 comes before m3.
  expect(names).toEqual([{ name: "Name 119" }, { name: "Name 123" }, { name: "Name 60" }]);
});

test("a reset leaves only what unsent saves hold, and marks the snapshot until its last page", async () => {
  await apply({ changes: { members: [{ id: "gone" }, { id: "held" }], visits: [visit("gone too", "2026-03-01T10:00:00Z")] } });
  await store.exec("INSERT INTO members (id, payload) VALUES ('local:1', '{}')");
  await store.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES ('1', 'addMember', '{}', '', 1)");
  // One held row was made on the phone and the other came from the server; a reset must spare
  // both.
  await hold("members", "local:1");
  await hold("members", "held");

  await apply({ resetLocal: true, hasMore: true, changes: { members: [{ id: "new" }] } });
  expect(await idsIn("members")).toEqual(["held", "local:1", "new"]);
  expect(await idsIn("visits")).toEqual([]);
  // The outbox is no copy of server data, so a reset does not empty it: the save would be lost.
  expect(await idsIn("outbox")).toEqual(["1"]);
  expect(await readSyncState(store, "snapshot_in_progress")).toBe("1");
  // This page does not reset, yet it must keep the mark, because the snapshot is complete only
  // with the page that has no more after it.
  await apply({ hasMore: true });
  expect(await readSyncState(store, "snapshot_in_progress")).toBe("1");
  await apply();
  expect(await readSyncState(store, "snapshot_in_progress")).toBeNull();
  // A reset that is also the last page leaves no mark at all.
  await apply({ resetLocal: true });
  expect(await readSyncState(store, "snapshot_in_progress")).toBeNull();
});

test("a removal comes after the page's own changes; an unknown kind of row is skipped", async () => {
  // The page brings v and removes it too, so the order decides. "outbox" is the name of a local
  // table but no kind of pulled row, and the entries with an empty id or null are passed over.
  const tombstones = [{ entity: "visit", id: "v" }, { entity: "outbox", id: "v" }, { entity: "visit", id: "" }, null];
  await apply({ changes: { visits: [visit("v", "2026-03-01T10:00:00Z"), visit("w", "2026-03-01T10:00:00Z")] }, tombstones });
  expect(await idsIn("visits")).toEqual(["w"]);
});

test("a page that fails half-way leaves the copy and the cursor as they were", async () => {
  await apply({ cursor: "first", changes: { members: [{ id: "m" }] } });
  failStatements(/INSERT INTO visits/);
  // The reset has already emptied the tables when the insert fails, so only a rollback of the
  // whole page can bring the member back.
  const second: Parameters<typeof apply>[0] = { cursor: "second", resetLocal: true, changes: { visits: [visit("v", "2026-03-01T10:00:00Z")] } };
  await expect(apply(second)).rejects.toThrow("disk I/O error");
  expect(await idsIn("members")).toEqual(["m"]);
  expect(await readSyncState(store, "cursor")).toBe("first");
  expect(await readSyncState(store, "snapshot_in_progress")).toBeNull();
  // The same page works on the second try, which shows that the failure left nothing half done.
  await apply(second);
  expect([await idsIn("members"), await idsIn("visits")]).toEqual([[], ["v"]]);
});

describe("what a page brings for a row that an unsent save holds", () => {
  const open = visit("v", "2026-03-01T10:00:00Z", { checkedOutAt: null });
  const checkedOut = { ...open, checkedOutAt: "2026-03-01T11:00:00Z" };
  const corrected = { ...checkedOut, invalid: true };
  const removed = [{ entity: "visit", id: "v" }];

  beforeEach(async () => {
    // The visit must be stored before the hold begins, or it would be kept back like the later
    // pages.
    await apply({ changes: { visits: [open] } });
    await hold("visits", "v");
  });

  // Pages in `held` arrive during the hold, and `released` is the first page after it; without
  // one, an ordinary fixture page follows. An `after` of null means that the row is gone.
  test.each<{ rule: string; held: Partial<PullPage>[]; released?: Partial<PullPage>; after: unknown }>([
    { rule: "is applied with the first page after the hold", held: [pulledPage({ changes: { visits: [checkedOut] } })], after: checkedOut },
    { rule: "also when it is a removal", held: [{ tombstones: removed }], after: null },
    {
      rule: "gives way to what came later",
      held: [{ tombstones: removed }, pulledPage({ changes: { visits: [checkedOut] } }), pulledPage({ changes: { visits: [corrected] } })],
      after: corrected,
    },
    {
      rule: "is older than the page that comes after the hold",
      held: [pulledPage({ changes: { visits: [checkedOut] } })],
      released: pulledPage({ changes: { visits: [corrected] } }),
      after: corrected,
    },
    { rule: "is dropped by a reset", held: [pulledPage({ changes: { visits: [checkedOut] } })], released: { resetLocal: true }, after: null },
  ])("$rule", async ({ held, released, after }) => {
    for (const page of held) {
      await apply(page);
      // The visible row stays as the phone left it during the whole hold, even when the page
      // removes it.
      expect(await payloadOf("visits", "v")).toEqual(open);
    }
    await release("v");
    // What was kept is applied before this page's own changes, so a newer record in the page wins.
    await apply(released);
    expect(await payloadOf("visits", "v")).toEqual(after);
    // Nothing may stay behind, or a later page would apply the old record again.
    expect(await store.queryAll("SELECT key FROM sync_state WHERE key LIKE 'held%'")).toEqual([]);
  });

  test("a reset page keeps anew what it skips itself", async () => {
    // The reset discards what earlier pages left waiting, but the checkout it brings itself is
    // part of the new snapshot and must wait for the release.
    await apply({ resetLocal: true, changes: { visits: [checkedOut] } });
    expect(await payloadOf("visits", "v")).toEqual(open);
    await release("v");
    await apply();
    expect(await payloadOf("visits", "v")).toEqual(checkedOut);
  });

  test("a held permission record still names the current assignment", async () => {
    await hold("my_permissions", "moved");
    await apply({ changes: { myPermissions: { assignmentId: "moved", role: "reception" } } });
    // The current assignment is set at once although its row is skipped, so for a while the id
    // points to a record that is not stored yet.
    expect(await readSyncState(store, "current_assignment_id")).toBe("moved");
    expect(await idsIn("my_permissions")).toEqual(["assignment"]);
    await release("moved");
    await apply();
    expect(await payloadOf("my_permissions", "moved")).toMatchObject({ role: "reception" });
  });
});

describe("the visit window", () => {
  const evening = "2026-03-01T20:00:00Z";

  // The window starts on 2 March. 20:00 UTC on 1 March is 01:30 on 2 March in Kolkata, so that
  // visit stays; in UTC it is a day too old. 03:00 UTC on 2 March is still 22:00 on 1 March in New
  // York. The text with +14:00 means 18:00 UTC on 2 March and stays.
  test.each([
    { rule: "dates an arrival in the gym's zone", timezone: "Asia/Kolkata", arrivedAt: evening, stays: true },
    { rule: "in UTC when the phone does not know the zone", timezone: "Mars/Olympus", arrivedAt: evening, stays: false },
    { rule: "in a zone behind UTC, the day before", timezone: "America/New_York", arrivedAt: "2026-03-02T03:00:00Z", stays: false },
    { rule: "whatever offset the text has", timezone: "UTC", arrivedAt: "2026-03-03T08:00:00+14:00", stays: true },
    { rule: "by its own date when it is no instant", timezone: "UTC", arrivedAt: "2026-03-01 sometime", stays: false },
    { rule: "and never drops one without an arrival", timezone: "UTC", arrivedAt: "", stays: true },
  ])("$rule", async ({ timezone, arrivedAt, stays }) => {
    await apply({ changes: { businessProfile: { timezone }, visitWindowStart: "2026-03-02", visits: [visit("v", arrivedAt)] } });
    expect(await idsIn("visits")).toEqual(stays ? ["v"] : []);
    expect(await readSyncState(store, "visit_window_start")).toBe("2026-03-02");
  });

  test("a page without a profile goes by the stored one; a held visit stays", async () => {
    // The evening visit stays only by the date in Kolkata, so the second page, which names no
    // zone, has to take it from the stored profile.
    await apply({ changes: { businessProfile: { timezone: "Asia/Kolkata" }, visits: [visit("day", evening), visit("old", "2026-02-01T10:00:00Z")] } });
    await store.exec("INSERT INTO visits (id, arrived_at, payload) VALUES ('local:1', '2026-02-01T10:00:00Z', '{}')");
    // This visit is as old as the dropped one; the hold alone saves it.
    await hold("visits", "local:1");
    await apply({ changes: { visitWindowStart: "2026-03-02" } });
    expect(await idsIn("visits")).toEqual(["day", "local:1"]);
  });
});

test("arrivals of one quarter hour share their date, in each zone its own", () => {
  // Midnight in Kolkata is 18:30 UTC, the edge of a quarter hour. The two arrivals lie a
  // millisecond apart on either side of it, so they must not share a date.
  const dates = ["2026-03-01T18:29:59.999Z", "2026-03-01T18:30:00Z"].map((arrival) => businessDateOfArrival(arrival, "Asia/Kolkata"));
  expect(dates).toEqual(["2026-03-01", "2026-03-02"]);
  // The same arrival is asked again for other zones, so a date found for Kolkata must not be given
  // out for them. The unknown zone falls back to UTC.
  expect(businessDateOfArrival("2026-03-01T18:30:00Z", "UTC")).toBe("2026-03-01");
  expect(businessDateOfArrival("2026-03-01T18:30:00Z", "Mars/Olympus")).toBe("2026-03-01");
});
