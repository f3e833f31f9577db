/*
 * Runs readFurtherMembers on a staff database filled with one pulled page of 250 members. The
 * table reads a segment page by page, handing each result to the next read. The last test adds an
 * unsent member to the same store, so it has to come after the table, whose counts would change.
 */
import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { enqueueOutbox } from "@/data/outbox/outbox";
import { resetDatabases } from "@/platform/database/database-testing";
import type { MemberSegment } from "./member-segments";
import { NOTHING_READ, readFurtherMembers } from "./read-saved-members";

/** Of the gym's 250 members every fifth expires, and two belong to the far branch. */
const MEMBERS = Array.from({ length: 250 }, (_, index) => ({
  id: `m${index}`,
  memberNumber: String(index).padStart(3, "0"),
  displayName: "Asha Rao",
  status: "active",
  homeBranchId: index % 125 === 0 ? "far" : "near",
  membership: {
    state: "current",
    expiringSoon: false,
    planKind: "monthly",
    startDate: "2031-02-01",
    lastValidDate: index % 5 === 0 ? "2031-03-01" : "2031-06-01",
  },
}));

let store: PullStore;

beforeAll(async () => {
  // On 27 February a last day of 1 March counts as expiring, although the members are stored with
  // expiringSoon false: the date decides, not the flag. advanceTimers lets the faked clock run on,
  // so that timers still fire.
  jest.useFakeTimers({ now: new Date("2031-02-27T08:00:00Z"), advanceTimers: true });
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
  await applyPullPage(store, pulledPage({ changes: { members: MEMBERS } }));
});

// reads holds running totals. 250 members at 100 a page give 100, 200 and 250, and the short last
// page ends the list.
test.each<{ rule: string; segment: MemberSegment; branchId?: string; reads: number[] }>([
  { rule: "a list comes in pages, the last one with what is left", segment: "all", reads: [100, 200, 250] },
  { rule: "a page holds only members of the chosen segment", segment: "expiring", reads: [50] },
  { rule: "and of the chosen branch", segment: "current", branchId: "far", reads: [2] },
  { rule: "a segment without members ends at once", segment: "ended", reads: [0] },
])("$rule", async ({ segment, branchId = null, reads }) => {
  let soFar = NOTHING_READ;
  for (const count of reads) {
    // Asked before each read, so a list that ends too early fails here.
    expect(soFar.complete).toBe(false);
    soFar = await readFurtherMembers(store, { segment, branchId }, soFar);
    // A set of ids, so that a member read twice cannot stand in for one that was missed.
    expect(new Set(soFar.members.map(({ id }) => id)).size).toBe(count);
  }
  expect(soFar.complete).toBe(true);
  // sort compares text, which fits because the numbers are padded to three digits: "099" comes
  // before "100".
  expect(soFar.members.map(({ memberNumber }) => memberNumber)).toEqual(soFar.members.map(({ memberNumber }) => memberNumber).sort());
});

test("a member who waits to be sent is listed first, as one without a period", async () => {
  await enqueueOutbox(store, buildAddMemberEnqueue({ key: "addMember-1", displayName: "Zubin Pai", memberNumber: "", phone: "", email: "" }));
  const firstOf = async (segment: MemberSegment) => (await readFurtherMembers(store, { segment, branchId: null }, NOTHING_READ)).members[0]?.displayName;
  // The unsent member has no membership, so "current" leaves it out and begins with a pulled one.
  expect([await firstOf("all"), await firstOf("none"), await firstOf("current")]).toEqual(["Zubin Pai", "Zubin Pai", "Asha Rao"]);
});
