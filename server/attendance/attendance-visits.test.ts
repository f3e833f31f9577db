/*
 * Tests the life of a visit through the service's calls: checking in live or later, checking out,
 * correcting, listing by day, telling the home branch, and scanning a pass. Most calls carry a
 * request key, and many tests turn on it: the same key with the same input has to give the first
 * result again, while a new key is a new attempt. Tests set the server's clock themselves, because
 * days are cut in the gym's zone, five and a half hours ahead of UTC.
 */
import { randomUUID } from "node:crypto";
import { visits } from "@/server/records/attendance/visits";
import { branches } from "@/server/records/gyms";
import { admin, gym, owner, server, trainer } from "@/server/testing/sample-gym";

const NOON = "2031-03-10T06:30:00.000Z"; // 12:00 in Kolkata

/**
 * Filled only before the first test, after the tables below have been built. A table that needs it
 * must therefore read it inside a function.
 */
let closedBranchId: string;
const people = { owner: "owner@tovrek.test", admin: "admin@tovrek.test", reception: "reception@tovrek.test", trainer: "trainer@tovrek.test" };

beforeAll(() => {
  closedBranchId = gym.records.where(branches, { status: "deactivated" })[0]?.id ?? "";
});
// Several tests move the clock, so each one starts again at noon.
beforeEach(() => server.service.clock.set(NOON));

/** A check-in of a new member by that person. */
function checkIn(email: string, change: object = {}) {
  // Only prepares the input and records nothing. The assignment is that of the person who signs
  // in, and the change comes last, so a test can spoil a single field.
  const { api, assignmentId: expectedAssignmentId } = server.signIn(email);
  const input = { memberId: gym.member().id, branchId: gym.branchId, requestKey: randomUUID(), expectedAssignmentId, ...change };
  return { api, input };
}

test("a check-in whose answer was lost is the same visit when it comes again as one made offline", async () => {
  const { api, input } = checkIn(people.reception);
  const visit = await api.attendanceVisits.record(input);
  // The text stops within the seconds, which leaves room for up to ten seconds between setting the
  // clock and recording.
  expect(visit).toMatchObject({ arrivedAt: expect.stringContaining("2031-03-10T06:30:0"), admissionBasis: "no_current_period", recordedOffline: false });
  await api.attendanceVisits.checkOut({ memberId: input.memberId, visitId: visit.id, requestKey: randomUUID() });

  // The key alone makes it the same visit, despite another assignment and an earlier time. The
  // arrival stays at 06:30 instead of moving to 06:29, and the check-out made in between is kept.
  const again = await api.attendanceVisits.recordOffline({ ...input, expectedAssignmentId: randomUUID(), arrivedAt: "2031-03-10T06:29:00Z" });
  expect(again).toMatchObject({ id: visit.id, arrivedAt: visit.arrivedAt, checkedOutAt: expect.any(String) });
  expect(gym.records.where(visits, { memberId: input.memberId })).toHaveLength(1);
  // The key belongs to the first member, so using it for another one is a conflict and not a
  // repetition.
  await expect(api.attendanceVisits.record({ ...input, memberId: gym.member().id })).rejects.toMatchObject({ status: 409 });
  await expect(api.attendanceVisits.resolve({ memberId: input.memberId, requestKey: input.requestKey })).resolves.toMatchObject({ visit: { id: visit.id } });
  // A key that was never used is no error: the caller learns that nothing was stored and can send
  // again.
  await expect(api.attendanceVisits.resolve({ memberId: input.memberId, requestKey: "another" })).resolves.toEqual({ visit: null });
});

test.each([
  { rule: "a role that does not work at the desk", email: people.trainer, change: () => ({}), status: 403, error: "you do not have the right to do this" },
  {
    rule: "an assignment that has ended",
    email: people.admin,
    // Stands for an assignment that this person doesn't hold, such as one that was replaced while
    // the screen was open.
    change: () => ({ expectedAssignmentId: randomUUID() }),
    status: 409,
    error: "staff assignment changed",
  },
  { rule: "an unknown member", email: people.admin, change: () => ({ memberId: randomUUID() }), status: 404, error: "member not found" },
  { rule: "a closed branch", email: people.admin, change: () => ({ branchId: closedBranchId }), status: 400, error: "invalid branch" },
  {
    // A 409 would make the phone ask what was stored.
    rule: "an archived member",
    email: people.admin,
    // The status comes with an archiving that has not ended, so the member is archived now and at
    // the arrival.
    change: () => ({ memberId: gym.member({ status: "archived", archivings: [{ archivedAt: "2031-01-01T00:00:00.000Z", restoredAt: null }] }).id }),
    status: 400,
    error: "member is archived",
  },
])("a live check-in is refused for $rule", async ({ email, change, status, error }) => {
  const { api, input } = checkIn(email, change());
  await expect(api.attendanceVisits.record(input)).rejects.toMatchObject({ status, data: { error } });
});

// Today is 10 March in the gym's zone, and the window reaches back seven days to the start of 3
// March there. At the other end half a minute ahead is accepted, and two minutes are not.
test.each([
  { rule: "the first minute of the oldest day", arrivedAt: "2031-03-03T00:01:00+05:30", error: null },
  { rule: "the last minute before it", arrivedAt: "2031-03-02T23:59:00+05:30", error: "arrival is outside the 7-day window" },
  { rule: "a phone whose clock is half a minute ahead", arrivedAt: "2031-03-10T06:30:30Z", error: null },
  { rule: "a later time", arrivedAt: "2031-03-10T06:32:00Z", error: "arrival must not be in the future" },
  { rule: "a time at which the member was archived", arrivedAt: "2031-03-08T10:00:00Z", error: "member was not active at arrival" },
])("arrivals that come later: $rule", async ({ arrivedAt, error }) => {
  // Archived for the whole of 8 March in UTC and active again today, so only the last row's
  // arrival falls into the gap.
  const memberId = gym.member({ archivings: [{ archivedAt: "2031-03-08T00:00:00.000Z", restoredAt: "2031-03-09T00:00:00.000Z" }] }).id;
  const { api, input } = checkIn(people.reception, { memberId });
  // Both ways of recording later have to keep the same limits. They are functions, so that each
  // call starts only when its turn comes, and the second has a key of its own, as it would
  // otherwise repeat the first.
  const sent = [
    () => api.attendanceVisits.recordOffline({ ...input, arrivedAt }),
    () => api.attendanceVisits.recordRetrospective({ ...input, requestKey: randomUUID(), arrivedAt, reason: "Missed" }),
  ];
  // The answer is in UTC whatever offset was sent: 00:01 on 3 March at +05:30 comes back as 18:31
  // on 2 March.
  for (const send of sent) {
    if (error) await expect(send()).rejects.toMatchObject({ data: { error } });
    else await expect(send()).resolves.toMatchObject({ arrivedAt: new Date(arrivedAt).toISOString() });
  }
});

test("missed visits are added where the right is held, and say who vouches for them", async () => {
  // Another open branch, where the reception's right to add missed visits doesn't reach.
  const [second] = gym.records.where(branches, { status: "active" }).filter(({ id }) => id !== gym.branchId);
  const missed = { arrivedAt: "2031-03-10T05:00:00Z", reason: "Forgot to scan" };
  const { api, input } = checkIn(people.reception);
  await expect(api.attendanceVisits.recordRetrospective({ ...input, ...missed, branchId: second?.id ?? "" })).rejects.toMatchObject({ status: 403 });
  await expect(api.attendanceVisits.recordRetrospective({ ...input, ...missed })).resolves.toMatchObject({
    source: "retrospective",
    confirmingStaffDisplayName: "Divya Menon",
    retrospectiveReason: missed.reason,
  });
  // The context has to agree with the two calls above: the right exists, but for this one branch
  // only.
  await expect(api.attendanceVisits.context()).resolves.toMatchObject({
    canRecordRetrospective: true,
    retrospectiveBusinessWide: false,
    retrospectiveBranchIds: [gym.branchId],
  });
  await expect(trainer.api.attendanceVisits.context()).rejects.toMatchObject({ status: 403 });
});

test("a visit stands on the period of its day, and a plan for another branch warns only", async () => {
  const { api, input } = checkIn(people.reception);
  // The period ends today and is meant for another branch. The visit still counts as covered, and
  // the mismatch shows only as a warning.
  gym.period(input.memberId, { startDate: "2031-03-01", lastValidDate: "2031-03-10", branchScope: "selected", scopeBranchIds: [closedBranchId] });
  await expect(api.attendanceVisits.record(input)).resolves.toMatchObject({ admissionBasis: "covered", branchWarning: { scope: "selected" } });
  server.service.clock.set("2031-03-10T18:31:00.000Z"); // one minute after midnight in Kolkata
  // Needs a new key, or the first visit would come back. It is 11 March in the gym by now, one day
  // after the period's end.
  await expect(api.attendanceVisits.record({ ...input, requestKey: randomUUID() })).resolves.toMatchObject({ admissionBasis: "no_current_period" });
});

test("a visit is checked out once", async () => {
  const { api, input } = checkIn(people.reception);
  const { id: visitId, memberId } = await api.attendanceVisits.record(input);
  const checkOut = { memberId, visitId, requestKey: randomUUID() };
  server.service.clock.set("2031-03-10T07:30:00.000Z");
  const out = await api.attendanceVisits.checkOut(checkOut);
  // An hour lies between the two clock settings, which is 3600 seconds. One less is accepted,
  // because the arrival may have been recorded a moment after its setting.
  expect(out.durationSeconds).toBeGreaterThanOrEqual(3599);
  // The same key gives the first answer again, with the same duration.
  await expect(api.attendanceVisits.checkOut(checkOut)).resolves.toEqual(out);
  // Kavya checks visits out at the other branch only.
  await expect(server.signIn("both@tovrek.test").api.attendanceVisits.checkOut(checkOut)).rejects.toMatchObject({ status: 403 });
  // Under a new key it is a second check-out, and that is refused.
  await expect(api.attendanceVisits.checkOut({ ...checkOut, requestKey: randomUUID() })).rejects.toMatchObject({
    status: 409,
    data: { error: "visit already checked out" },
  });
  // The visit exists, but not for this member, so it is not found.
  await expect(api.attendanceVisits.checkOut({ ...checkOut, memberId: randomUUID(), requestKey: randomUUID() })).rejects.toMatchObject({ status: 404 });
});

test("a correction is previewed and made under one key, and the visit carries its effect", async () => {
  const { api, input } = checkIn(people.owner);
  const visit = await api.attendanceVisits.record(input);
  const { memberId, expectedAssignmentId } = input;
  // No revision is expected, because the visit has not been corrected yet.
  const correction = { memberId, visitId: visit.id, reason: "Wrong person", expectedRevisionId: null, expectedAssignmentId, requestKey: randomUUID() };
  const invalidation = { ...correction, kind: "invalidate" as const };

  // The preview stores nothing: the same input with the same key can still be made afterwards.
  await expect(api.attendanceVisits.previewCorrection(invalidation)).resolves.toMatchObject({ effect: { visitCountDelta: -1 }, effective: { invalid: true } });
  const made = await api.attendanceVisits.correct(invalidation);
  await expect(api.attendanceVisits.correct(invalidation)).resolves.toEqual(made);
  // The new key makes this a second correction, which still expects an uncorrected visit and so
  // meets a conflict.
  await expect(api.attendanceVisits.correct({ ...invalidation, requestKey: randomUUID() })).rejects.toMatchObject({ status: 409 });
  // An invalid visit stays in the list of its day and is only marked.
  const { visits: day } = await api.attendanceVisits.dayList({ branchId: gym.branchId });
  expect(day.find(({ id }) => id === visit.id)).toMatchObject({ invalid: true, corrected: true });
});

// The visit arrives at 06:30 UTC on 10 March, a day that began in the gym at 18:30 UTC on the 9th.
// So 18:29 falls on the day before and is refused, while 18:31 is one minute past midnight and
// allowed.
test.each([
  {
    rule: "an arrival stays on its day of the gym",
    change: { kind: "arrival", correctedArrivedAt: "2031-03-09T18:29:00Z" },
    error: "the arrival must stay on its day",
  },
  { rule: "an arrival moves within its day", change: { kind: "arrival", correctedArrivedAt: "2031-03-09T18:31:00Z" }, error: null },
  {
    rule: "a check-out comes after the arrival",
    change: { kind: "checkout_set", correctedCheckedOutAt: "2031-03-10T06:00:00Z" },
    error: "the check-out must be after the arrival",
  },
  { rule: "only a check-out that is there is removed", change: { kind: "checkout_remove" }, error: "the visit has no check-out" },
])("corrections: $rule", async ({ change, error }) => {
  const { api, input } = checkIn(people.owner);
  const { id: visitId, memberId } = await api.attendanceVisits.record(input);
  server.service.clock.set("2031-03-10T08:00:00.000Z");
  const { expectedAssignmentId } = input;
  const correction = { memberId, visitId, reason: "Typing error", expectedRevisionId: null, expectedAssignmentId, requestKey: randomUUID(), ...change };
  // The cast is needed because the rows mix several kinds of correction, which the compiler can't
  // match to one of them.
  const call = api.attendanceVisits.previewCorrection(correction as Parameters<typeof api.attendanceVisits.previewCorrection>[0]);
  if (error) await expect(call).rejects.toMatchObject({ status: 400, data: { error } });
  else await expect(call).resolves.toMatchObject({ effect: { visitCountDelta: 0 } });
});

test("a day is cut in the gym's zone, and the home branch hears of visits elsewhere", async () => {
  const { api, input } = checkIn(people.reception);
  const [second] = gym.records.where(branches, { status: "active" }).filter(({ id }) => id !== gym.branchId);
  const branchId = second?.id ?? "";
  // 23:59 on 8 March in the gym; the next visit comes two minutes later, at 00:01 on the 9th. The
  // names tell the time within the day, so "early" is the later of the two.
  const late = await api.attendanceVisits.recordOffline({ ...input, branchId, arrivedAt: "2031-03-08T18:29:00Z" });
  const early = await api.attendanceVisits.recordOffline({ ...input, branchId, requestKey: randomUUID(), arrivedAt: "2031-03-08T18:31:00Z" });
  const idsOn = async (date: string) => (await api.attendanceVisits.dayList({ branchId, date })).visits.map(({ id }) => id);
  expect(await idsOn("2031-03-08")).toEqual([late.id]);
  expect(await idsOn("2031-03-09")).toEqual([early.id]);

  // Read in pages of one, so that the cursor has to lead to the second notice without repeating or
  // skipping one. The newest visit comes first.
  const first = await api.attendanceVisits.homeBranchNotices({ branchId: gym.branchId, limit: 1 });
  const next = await api.attendanceVisits.homeBranchNotices({ branchId: gym.branchId, limit: 1, cursor: first.nextCursor ?? "" });
  expect([...first.notices, ...next.notices].map(({ visitId }) => visitId)).toEqual([early.id, late.id]);
});

test("a plan for the home branch follows its member, and each visit belongs to the home branch of its time", async () => {
  const { api } = checkIn(people.reception);
  // Three branches: the gym's usual one and two new ones, through which the member's home will
  // pass in this order.
  const [old, next, last] = [gym.branchId, ...(await Promise.all(["Pier", "Mill"].map(async (name) => (await owner.api.branches.create({ name })).branch.id)))];
  const memberId = gym.member({ homeBranchId: null }).id;
  const running = gym.period(memberId, { startDate: "2031-03-01", lastValidDate: "2031-03-31", branchScope: "home" });
  const ended = gym.period(memberId, { startDate: "2031-02-01", lastValidDate: "2031-02-28", branchScope: "home" });
  // Makes a visit of the member and gives the scope of its warning, or undefined without one. With
  // a time it is recorded as an offline visit, otherwise as a live one. Each visit gets a new key
  // from checkIn.
  const warningAt = async (branchId = "", arrivedAt?: string) => {
    const input = { ...checkIn(people.reception).input, memberId, branchId };
    const visit = arrivedAt ? api.attendanceVisits.recordOffline({ ...input, arrivedAt }) : api.attendanceVisits.record(input);
    return (await visit).branchWarning?.scope;
  };
  // Tells at which branches this member was seen, according to the notices of the given home
  // branch. Other members are filtered out, as their visits may be in the list too.
  const noticed = async (branchId = "") => {
    const { notices } = await api.attendanceVisits.homeBranchNotices({ branchId, limit: 100 });
    return notices.filter((notice) => notice.memberId === memberId).map(({ visitedBranchId }) => visitedBranchId);
  };

  // Without a home branch no place fits a plan for the home branch, so even this one warns.
  expect(await warningAt(old)).toBe("home");
  await admin.api.members.changeHomeBranch({ memberId, homeBranchId: old ?? null });
  // Moves the next visits clearly past the change of home, since each visit is judged by the home
  // of its time.
  server.service.clock.set("2031-03-10T07:00:00.000Z");
  expect([await warningAt(old), await warningAt(next)]).toEqual([undefined, "home"]);

  server.service.clock.set("2031-03-10T08:00:00.000Z");
  await admin.api.members.changeHomeBranch({ memberId, homeBranchId: next ?? null });
  // The home becomes "next" and passes to "last" right away, by a move of all members of that
  // branch and not by a change to this one.
  await admin.api.branches.moveMembers({ branchId: next ?? "", targetBranchId: last ?? "" });
  server.service.clock.set("2031-03-10T09:00:00.000Z");
  expect([await warningAt(last), await warningAt(old)]).toEqual([undefined, "home"]);
  await expect(api.accessGrants.entitlement({ memberId, branchId: last ?? "" })).resolves.toMatchObject({ state: "paid", allowed: true });
  // Made without a network before the move.
  expect(await warningAt(old, "2031-03-10T07:30:00.000Z")).toBeUndefined();
  // The usual branch hears of the 07:00 visit at "next", and "last" of the 09:00 visit at the
  // usual one. "next" was home too briefly to hear of anything, and the first visit had no home
  // branch to tell.
  expect([await noticed(old), await noticed(next), await noticed(last)]).toEqual([[next], [], [old]]);

  const { periods } = await api.membershipPeriods.list({ memberId });
  // The running period has followed the member to the last home. The other one ended on 28
  // February, before there was a home branch, and stays without one.
  expect(periods.map(({ id, scopeHomeBranchId }) => [id, scopeHomeBranchId])).toEqual([
    [running.id, last],
    [ended.id, null],
  ]);
});

test("a pass is told once, scanned, and dead once it is revoked", async () => {
  const { api, input } = checkIn(people.reception);
  const { memberId, branchId, expectedAssignmentId } = input;
  const issue = { memberId, expectedEventId: null, requestKey: randomUUID(), expectedAssignmentId };
  const { token, event } = await api.memberPasses.issue(issue);
  // Repeating the call gives the event but no token, so a token whose answer was lost can't be
  // fetched again with the same key.
  await expect(api.memberPasses.issue(issue)).resolves.toEqual({ event, token: null });
  const reissue = (expectedEventId: string | null) => api.memberPasses.issue({ ...issue, expectedEventId, requestKey: randomUUID() });
  // Two separate checks: first the caller must know the latest event, and null no longer fits.
  // With the right event the call gets further and is refused because a pass is still active.
  await expect(reissue(null)).rejects.toMatchObject({ status: 409, data: { error: "pass history changed" } });
  await expect(reissue(event.id)).rejects.toMatchObject({ status: 409, data: { error: "an active member pass already exists" } });

  const scan = { token: token ?? "", branchId, requestKey: randomUUID(), expectedAssignmentId };
  // Only asks whether a scan under this key was recorded. Before the scan it was not, and asking
  // doesn't record one.
  await expect(api.attendanceVisits.resolvePass(scan)).resolves.toEqual({ status: "not_found" });
  const scanned = await api.attendanceVisits.scanPass(scan);
  // The member has no plan, so the entitlement is unknown; the visit is recorded nevertheless.
  expect(scanned).toMatchObject({ member: { id: memberId }, alreadyCheckedInToday: false, replayed: false, entitlement: { state: "unknown" } });
  await expect(api.attendanceVisits.scanPass(scan)).resolves.toMatchObject({ visit: { id: scanned.visit.id }, replayed: true });
  await expect(api.attendanceVisits.resolvePass(scan)).resolves.toMatchObject({ status: "found", visit: { id: scanned.visit.id } });
  // The same pass under a new key is a new scan, and the answer points to the earlier visit of the
  // day.
  await expect(api.attendanceVisits.scanPass({ ...scan, requestKey: randomUUID() })).resolves.toMatchObject({ alreadyCheckedInToday: true });
  // The key is tied to its whole input, so another branch under it is refused.
  await expect(api.attendanceVisits.scanPass({ ...scan, branchId: randomUUID() })).rejects.toMatchObject({
    data: { error: expect.stringContaining("idempotency key") },
  });
  // The request keys are stored with what is needed to repeat an answer, and the token must not be
  // part of that.
  expect(JSON.stringify(server.service.store.everything("requestKeys"))).not.toContain(token);

  // The pass is named by the event that issued it, which is also the latest event in its history.
  await api.memberPasses.revoke({ memberId, action: "revoke", passId: event.id, expectedEventId: event.id, requestKey: randomUUID(), expectedAssignmentId });
  await expect(api.attendanceVisits.scanPass({ ...scan, requestKey: randomUUID() })).rejects.toMatchObject({ status: 404 });
  // The newest event comes first, and the older issue now reads as revoked.
  await expect(api.memberPasses.list({ memberId })).resolves.toMatchObject({
    active: null,
    events: [{ action: "revoke" }, { action: "issue", status: "revoked" }],
  });
  // The reception may issue and revoke passes but not read the notices about them; an
  // administrator may.
  await expect(api.memberPasses.notices({})).rejects.toMatchObject({ status: 403 });
  const { notices } = await admin.api.memberPasses.notices({ limit: 1 });
  expect(notices).toMatchObject([{ memberId, action: "revoke", actorDisplayName: "Divya Menon" }]);
});
