import { getOrCreateDbKeyHex } from "@/data/local/scopes/scope-store";
import { asPullStore, openStaffDb } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { resetDatabases } from "@/platform/database/database-testing";
import { readLocalBranchDayBundle, readLocalSummaryBundle } from "./read-local-home";

const member = (id: string, displayName: string) => ({ id, memberNumber: id, displayName, phone: null, email: null, status: "active" });
const visit = (id: string, memberId: string, branchId: string, arrivedAt: string) => ({
  id,
  memberId,
  branchId,
  arrivedAt,
  source: "live",
  admissionBasis: "covered",
  checkedOutAt: null,
  invalid: false,
});

const openStore = async (gym: string) => asPullStore(await openStaffDb("staff", gym, { keyHex: await getOrCreateDbKeyHex("staff", gym) }));

beforeAll(resetDatabases);

test("a saved day has the visits of the gym's own date, and its branches by name", async () => {
  jest.useFakeTimers({ now: new Date("2031-03-05T20:00:00Z"), advanceTimers: true });
  const store = await openStore("gym");
  await applyPullPage(
    store,
    pulledPage({
      changes: {
        businessProfile: { name: "Gym", timezone: "Asia/Kolkata", currency: "INR" },
        branches: [
          { id: "s", name: "South" },
          { id: "n", name: "North" },
        ],
        members: [member("1", "Asha"), member("2", "Ravi")],
        visits: [
          visit("first", "1", "s", "2031-03-05T18:30:00Z"),
          visit("dayBefore", "2", "s", "2031-03-05T18:29:59Z"),
          visit("last", "2", "n", "2031-03-06T18:29:59Z"),
          visit("unknown", "gone", "n", "2031-03-06T02:00:00Z"),
          visit("dayAfter", "1", "n", "2031-03-06T18:30:00Z"),
        ],
      },
    }),
  );
  const day = await readLocalBranchDayBundle("staff", "gym", "n");
  expect(day).toMatchObject({ businessDate: "2031-03-06", timezone: "Asia/Kolkata" });
  expect(day?.visits.map(({ memberName }) => memberName)).toEqual(["Member unavailable", "Ravi"]);
  const summary = await readLocalSummaryBundle("staff", "gym", day!.businessDate, day!.timezone);
  expect(summary?.visitsToday).toMatchObject({
    total: 3,
    byBranch: [
      { branchName: "North", total: 2 },
      { branchName: "South", total: 1 },
    ],
  });
});

const period = (memberId: string, lastValidDate: string, status = "current") => ({ id: `${memberId}-${lastValidDate}`, memberId, status, lastValidDate });

test.each([
  { rule: "of two current periods the later end counts", periods: [period("a", "2031-03-03"), period("a", "2031-06-30")], current: 1, expiring: 0 },
  { rule: "the last valid day itself is expiring", periods: [period("a", "2031-03-02")], current: 1, expiring: 1 },
  { rule: "seven days ahead is expiring, eight is not", periods: [period("a", "2031-03-09"), period("b", "2031-03-10")], current: 2, expiring: 1 },
  { rule: "a period still called current after its end is not expiring", periods: [period("a", "2031-03-01")], current: 1, expiring: 0 },
  { rule: "an archived member's period counts nowhere", periods: [period("gone", "2031-03-03")], current: 0, expiring: 0 },
  {
    rule: "scheduled and ended periods are no current ones",
    periods: [period("a", "2031-03-03", "scheduled"), { ...period("b", "2031-03-03", "ended"), planLabel: "current" }],
    current: 0,
    expiring: 0,
  },
])("$rule", async ({ rule, periods, current, expiring }) => {
  const store = await openStore(rule);
  const members = [member("a", "Asha"), { ...member("b", "Ravi"), status: "" }, { ...member("gone", "Zubin"), status: "archived" }];
  await applyPullPage(store, pulledPage({ changes: { members, membershipPeriods: periods } }));
  await store.exec("INSERT INTO membership_periods VALUES ('damaged', 'a', '{\"status\":\"current\"')");
  const summary = await readLocalSummaryBundle("staff", rule, "2031-03-02", "Asia/Kolkata");
  expect(summary?.members).toEqual({ active: 2, archived: 1 });
  expect(summary?.periods).toEqual({ activeWithCurrentPeriod: current, activeWithoutCurrentPeriod: 2 - current, expiringSoon: expiring });
});
