/*
 * Compares the local copy of a gym with the test server it was pulled from. The copy is filled
 * once, before the tests, and not pulled again, while the server's clock moves on by up to seven
 * days. Whatever depends on the date must therefore come out the same from stored periods as from
 * the server. Lists, searches and counts are compared in turn.
 */
import { MEMBER_STATUSES, MEMBERSHIP_FILTERS, type MembershipFilter } from "@/contracts/members/member-values";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { toPullPage } from "@/data/local/sync/pull-page";
import { type SignedIn, startTestServer, type TestServer } from "@/server/testing/test-server";
import type { MemberChoice } from "./chosen-members";
import { countLocalMembers, listLocalMembers, searchLocalMembers } from "./read-members";
import { asPullStore, openStaffDb, type PullStore } from "./staff-db";

let server: TestServer;
let api: SignedIn["api"];
let store: PullStore;

beforeAll(async () => {
  server = await startTestServer({ members: 300 });
  server.service.clock.set("2031-03-10T06:30:00.000Z");
  api = server.signIn("owner@tovrek.test").api;
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
  // Pulls page by page, giving back the cursor of the last page, until the server has no more. The
  // first pull goes without a cursor.
  for (let cursor: string | undefined, hasMore = true; hasMore; ) {
    const page = await api.staffSync.pull({ cursor });
    await applyPullPage(store, toPullPage(page));
    ({ cursor, hasMore } = page);
  }
});
afterAll(() => server.close());

test.each([0, 1, 7])("%i days after the last sync the copy has the members that the server has, for each choice", async (days) => {
  const now = Date.parse("2031-03-10T18:29:00.000Z") + days * 86_400_000;
  server.service.clock.set(new Date(now).toISOString());
  const [branch] = await api.branches.list();
  // No choice at all, a branch alone, each status alone, then each membership filter together with
  // status and branch, so that combined conditions are tried too.
  const choices: MemberChoice[] = [
    {},
    { homeBranchId: branch!.id },
    ...MEMBER_STATUSES.map((status) => ({ status })),
    ...MEMBERSHIP_FILTERS.map((membership) => ({ status: "active" as const, membership, homeBranchId: branch!.id })),
  ];
  for (const choice of choices) {
    const [listed, found] = [await api.members.list({ ...choice, limit: 100 }), await api.members.search({ ...choice, query: "ra" })];
    // The server has its own clock, set above; the local reads go by Date.now, which is held at
    // the same instant for just these two calls.
    const clock = jest.spyOn(Date, "now").mockReturnValue(now);
    const copy = [await listLocalMembers(store, { ...choice, limit: 100 }), await searchLocalMembers(store, "ra", choice)];
    clock.mockRestore();
    // Arrays are equal only in the same order, so sorting is checked along with the fields.
    expect(copy).toEqual([listed.members, found.members]);
  }
  const { businessDate, members, periods } = await api.gymSummary.today();
  // Counts for the business date that the server names, so both sides mean the same day.
  const count = (membership?: MembershipFilter) => countLocalMembers(store, { status: "active", membership }, businessDate);
  expect([await count(), await count("current"), await count("expiring_soon")]).toEqual([
    members.active,
    periods.activeWithCurrentPeriod,
    periods.expiringSoon,
  ]);
});
