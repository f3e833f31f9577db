import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { enqueueOutbox } from "@/data/outbox/outbox";
import { resetDatabases } from "@/platform/database/database-testing";
import type { MemberSegment } from "./member-segments";
import { NOTHING_READ, readFurtherMembers } from "./read-saved-members";

/** Of the gym's 450 members every fifteenth expires, and few belong to the far branch. */
const EXPIRING = Array.from({ length: 30 }, (_, index) => String(index * 15).padStart(3, "0"));
const FAR = ["130", "420"];

const MEMBERS = Array.from({ length: 450 }, (_, index) => {
  const memberNumber = String(index).padStart(3, "0");
  const membership = {
    state: "current",
    expiringSoon: EXPIRING.includes(memberNumber),
    planKind: "monthly",
    startDate: "2031-02-01",
    lastValidDate: "2031-03-01",
  };
  return {
    id: `m${memberNumber}`,
    memberNumber,
    displayName: "Asha Rao",
    status: "active",
    homeBranchId: FAR.includes(memberNumber) ? "far" : "near",
    membership,
  };
});

let store: PullStore;

beforeAll(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
  await applyPullPage(store, pulledPage({ changes: { members: MEMBERS } }));
});

const numbersOf = ({ members }: typeof NOTHING_READ) => members.map(({ memberNumber }) => memberNumber);

test.each([
  {
    rule: "the first read goes on until a screen is full of members who expire, the next one to the copy's end",
    segment: "expiring",
    branchId: null,
    reads: [EXPIRING.slice(0, 20), EXPIRING],
  },
  { rule: "a home branch is looked for in the same way", segment: "all", branchId: "far", reads: [FAR] },
  { rule: "a part without members ends at once", segment: "ended", branchId: null, reads: [[]] },
] satisfies { rule: string; segment: MemberSegment; branchId: string | null; reads: string[][] }[])("$rule", async ({ segment, branchId, reads }) => {
  let soFar = NOTHING_READ;
  for (const numbers of reads) {
    expect(soFar.complete).toBe(false);
    soFar = await readFurtherMembers(store, { segment, branchId }, soFar);
    expect(numbersOf(soFar)).toEqual(numbers);
  }
  expect(soFar.complete).toBe(true);
});

test("a list that is read again reaches as far as it was", async () => {
  const filter = { segment: "all", branchId: null } as const;
  const paged = await readFurtherMembers(store, filter, await readFurtherMembers(store, filter, NOTHING_READ));
  expect(paged.members).toHaveLength(200);
  expect(await readFurtherMembers(store, filter, NOTHING_READ, 200)).toEqual(paged);
});

test("a member who waits to be sent is listed first, as one without a period", async () => {
  await enqueueOutbox(store, buildAddMemberEnqueue({ key: "addMember-1", displayName: "Zubin Pai", memberNumber: "", phone: "", email: "" }));
  const firstOf = async (segment: MemberSegment) => (await readFurtherMembers(store, { segment, branchId: null }, NOTHING_READ)).members[0]?.displayName;
  expect([await firstOf("all"), await firstOf("none"), await firstOf("current")]).toEqual(["Zubin Pai", "Zubin Pai", "Asha Rao"]);
});
