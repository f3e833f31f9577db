import { getOrCreateDbKeyHex } from "@/data/local/scopes/scope-store";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { listDriverDbFiles } from "@/platform/database/database";
import { resetDatabases } from "@/platform/database/database-testing";
import {
  filterByHomeBranch,
  mapSyncedVisitToDayVisit,
  readLocalBranchDay,
  readLocalMemberDetail,
  readSnapshotStatus,
  searchLocalMembers,
  withScopeReader,
} from "./readers";
import { asPullStore, openStaffDb, type PullStore } from "./staff-db";

let store: PullStore;

beforeEach(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
});

const member = (memberNumber: string, displayName: string, more = {}) => ({
  id: `m${memberNumber}`,
  memberNumber,
  displayName,
  phone: null,
  email: null,
  status: "active",
  ...more,
});

const MEMBERS = [
  member("7", "Élodie Anna Rao", { phone: "+91 98", email: "Anna@Gym.test" }),
  member("70", "Susanna Pai", { email: "pai@gym.test" }),
  member("71", "Tom Anders", { status: "archived" }),
  member("9", "Imran Shaikh", { status: "" }),
  member("10", "Ravi Menon"),
  member("12", "Rita D’Souza"),
];

test.each([
  { rule: "the exact number comes first, then the others as text", query: "7", found: ["7", "70", "71"] },
  { rule: "one digit looks at numbers alone", query: "9", found: ["9"] },
  { rule: "one letter finds nothing", query: "A", found: [] },
  { rule: "two letters find the start of any word of a name, in any case", query: " AN", found: ["7", "71"] },
  { rule: "an accent counts", query: "éL", found: ["7"] },
  { rule: "a name may be typed whole", query: "anna rao", found: ["7"] },
  { rule: "words that do not follow each other are no name", query: "élodie rao", found: [] },
  { rule: "an apostrophe is found in either form", query: "d'sou", found: ["12"] },
  { rule: "a phone number is searched as it was typed", query: "+91 9", found: ["7"] },
  { rule: "an e-mail address in any case", query: "PAI@", found: ["70"] },
  { rule: "a status that is empty counts as active", query: "im", status: "active" as const, found: ["9"] },
  { rule: "the archived are found when they are wanted", query: "an", status: "archived" as const, found: ["71"] },
  { rule: "blanks find nothing", query: "  ", found: [] },
])("search: $rule", async ({ query, status, found }) => {
  await applyPullPage(store, pulledPage({ changes: { members: MEMBERS } }));
  expect((await searchLocalMembers(store, query, status)).map(({ memberNumber }) => memberNumber)).toEqual(found);
});

test("members without a number, with letters in it or with odd blanks in their name keep their place among many others", async () => {
  const many = Array.from({ length: 30 }, (_, index) => member(`${100 + index}`, "Asha Verma"));
  const others = [member("", "Asha Rao"), member("1-A", "Asha Pai"), member("99", "Rao\u00a0Asha"), member("098", "Rao\tAsha"), member("b2", "Masha Jain")];
  await applyPullPage(store, pulledPage({ changes: { members: [...many, ...others] } }));
  const found = (await searchLocalMembers(store, "asha")).map(({ memberNumber }) => memberNumber);
  expect([found.length, ...found.slice(0, 5)]).toEqual([25, "", "098", "1-A", "100", "101"]);
  expect((await searchLocalMembers(store, "1")).map(({ memberNumber }) => memberNumber).slice(0, 2)).toEqual(["1-A", "100"]);
});

test("a letter that is somebody's whole number finds them alone", async () => {
  await applyPullPage(store, pulledPage({ changes: { members: [...MEMBERS, member("R", "Tom Anders")] } }));
  expect((await searchLocalMembers(store, "R")).map(({ memberNumber }) => memberNumber)).toEqual(["R"]);
});

test("a search gives 25 members at most", async () => {
  await applyPullPage(store, pulledPage({ changes: { members: Array.from({ length: 30 }, (_, index) => member(`${100 + index}`, "Asha Verma")) } }));
  const found = await searchLocalMembers(store, "asha");
  expect([found.length, found[0]?.memberNumber, found[24]?.memberNumber]).toEqual([25, "100", "124"]);
});

const visit = (id: string, arrivedAt: string) => ({ id, memberId: "m7", branchId: "b", arrivedAt, source: "live", checkedOutAt: null, invalid: false });

test("a branch's day is the gym's own, and a member's visits begin with the newest", async () => {
  const visits = [visit("late", "2031-03-05T23:30:00Z"), visit("early", "2031-03-05T02:00:00Z"), visit("next", "2031-03-06T20:00:00Z")];
  await applyPullPage(store, pulledPage({ changes: { members: MEMBERS, visits } }));
  await store.exec("UPDATE visits SET payload = 'no JSON' WHERE id = 'next'");
  expect((await readLocalBranchDay(store, "b", "2031-03-06", "Asia/Kolkata")).map(({ id }) => id)).toEqual(["late"]);
  expect((await readLocalBranchDay(store, "b", "2031-03-05")).map(({ id }) => id)).toEqual(["early", "late"]);
  expect(await readLocalMemberDetail(store, "m7", 2)).toMatchObject({ member: { displayName: "Élodie Anna Rao" }, periods: [], visits: [{ id: "late" }] });
});

test("a visit that waits to be sent is drawn like any other", () => {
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
  await applyPullPage(store, pulledPage({ resetLocal: true, hasMore: true, changes: { visitWindowStart: "2031-02-01" } }), 1_000);
  expect(await readSnapshotStatus(store)).toEqual({
    hasSnapshot: true,
    cursor: "after the page",
    lastSyncedAtMs: 1_000,
    visitWindowStart: "2031-02-01",
    snapshotInProgress: true,
  });
  await store.exec("UPDATE sync_state SET value = '' WHERE key = 'last_synced_at'");
  expect(await readSnapshotStatus(store)).toMatchObject({ hasSnapshot: true, lastSyncedAtMs: null });
});

test("members are filtered by their home branch only when one is given", () => {
  const members = [{ homeBranchId: "a" }, { homeBranchId: null }];
  expect([filterByHomeBranch(members, "a"), filterByHomeBranch(members)]).toEqual([[members[0]], members]);
});

test("reading a gym that was never on this phone makes neither key nor file; a failing read gives nothing", async () => {
  resetDatabases();
  expect(await withScopeReader("staff", "other", async () => "read")).toBeNull();
  expect(await listDriverDbFiles()).toEqual([]);
  await getOrCreateDbKeyHex("staff", "other");
  expect(await withScopeReader("staff", "other", async () => "read")).toBe("read");
  expect(await withScopeReader("staff", "other", (opened) => opened.queryAll("SELECT nothing FROM nowhere"))).toBeNull();
});
