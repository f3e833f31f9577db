/*
 * Runs the local readers against a real staff database, filled through the same pull and outbox
 * functions that the app's data layer exports. The first test fixes the clock and follows visits
 * around the edges of a gym's day, through both the branch day and the summary. The second counts
 * members whose periods end before, on and after the day asked for.
 */
import { getOrCreateDbKeyHex } from "@/data/local/scopes/scope-store";
import { asPullStore, openStaffDb } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { enqueueOutbox, markOutboxNeedsAttention } from "@/data/outbox/outbox";
import { withoutInvalid } from "@/features/attendance/attendance-rules";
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

/**
 * Each test opens a gym of its own name, which keeps their rows apart.
 */
const openStore = async (gym: string) => asPullStore(await openStaffDb("staff", gym, { keyHex: await getOrCreateDbKeyHex("staff", gym) }));

// Runs once before the tests, not between them.
beforeAll(resetDatabases);

test("a saved day has the visits of the gym's own date, and its branches by name", async () => {
  // 20:00Z is 01:30 of 6 March in Kolkata, so the gym's date is already a day ahead of the UTC
  // date. With advanceTimers the faked clock moves along with real time, so that work waiting on
  // timers can still finish.
  jest.useFakeTimers({ now: new Date("2031-03-05T20:00:00Z"), advanceTimers: true });
  const store = await openStore("gym");
  // The gym's 6 March runs from 18:30:00Z on the 5th up to, but without, 18:30:00Z on the 6th.
  // "first" and "last" are inside by the narrowest margin, "dayBefore" and "dayAfter" just
  // outside.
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
          { ...visit("last", "2", "n", "2031-03-06T18:29:59Z"), requestKey: "lost" },
          visit("unknown", "gone", "n", "2031-03-06T02:00:00Z"),
          { ...visit("mistaken", "1", "n", "2031-03-06T03:00:00Z"), invalid: true },
          visit("dayAfter", "1", "n", "2031-03-06T18:30:00Z"),
        ],
      },
    }),
  );
  // Its answer got lost, so that it waits here still.
  const waiting = visit("local:lost", "2", "n", "2031-03-06T18:29:58Z");
  // This row and the pulled visit "last", whose requestKey is "lost", are one and the same
  // check-in. They have to count once, although their times differ by a second.
  await store.exec("INSERT INTO visits (id, branch_id, arrived_at, payload) VALUES (?, 'n', ?, ?)", [waiting.id, waiting.arrivedAt, JSON.stringify(waiting)]);
  const refused = { memberId: "1", branchId: "n", expectedAssignmentId: "desk", occurredAt: "2031-03-06T03:00:00Z" };
  await enqueueOutbox(store, buildCheckInEnqueue({ key: "refused", ...refused }));
  await markOutboxNeedsAttention(store, "refused", "member not active at arrival");
  // The later memberId replaces the one spread from refused. Neither this check-in nor the refused
  // one may add an arrival below.
  await enqueueOutbox(store, buildCheckInEnqueue({ key: "waits for nobody", ...refused, memberId: "local:discarded" }));
  const day = await readLocalBranchDayBundle("staff", "gym", "n");
  expect(day).toMatchObject({ businessDate: "2031-03-06", timezone: "Asia/Kolkata" });
  // The member "gone" was not pulled, so the visit stays under a substitute name. It arrived at
  // 02:00Z, hence before Ravi; "mistaken" is dropped as invalid.
  expect(withoutInvalid(day?.visits ?? []).map(({ memberName }) => memberName)).toEqual(["Member unavailable", "Ravi"]);
  // Takes the date and zone from the branch day, so both readings are of the same day.
  const summary = await readLocalSummaryBundle("staff", "gym", day!.businessDate, day!.timezone);
  expect(summary?.visitsToday).toMatchObject({
    total: 3,
    byBranch: [
      { branchName: "North", total: 2 },
      { branchName: "South", total: 1 },
    ],
  });
});

test("a membership that has ended since the last sync is no current one", async () => {
  const store = await openStore("yesterday");
  // Every membership says "current", so the last valid date is what sets the ended one apart.
  const until = (lastValidDate: string) => ({ membership: { state: "current", startDate: "2031-02-01", lastValidDate } });
  const members = [
    { ...member("ended", "Asha"), ...until("2031-03-01") },
    { ...member("last day", "Ravi"), ...until("2031-03-02"), status: "" },
    { ...member("long", "Imran"), ...until("2031-06-30") },
    { ...member("gone", "Zubin"), ...until("2031-06-30"), status: "archived" },
  ];
  await applyPullPage(store, pulledPage({ changes: { members } }));
  const summary = await readLocalSummaryBundle("staff", "yesterday", "2031-03-02", "Asia/Kolkata");
  // "ended", "last day" and "long" make three active members. On 2 March the period of "ended" is
  // over and that of "last day" still runs, which leaves two current, 3 - 2 = 1 without, and one
  // expiring soon.
  expect(summary?.members).toEqual({ active: 3, archived: 1 });
  expect(summary?.periods).toEqual({ activeWithCurrentPeriod: 2, activeWithoutCurrentPeriod: 1, expiringSoon: 1 });
});
