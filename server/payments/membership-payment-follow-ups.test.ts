/*
 * Follows one payment report through its follow-ups, from the first note to its closing, with the
 * clock set by hand. The steps build on each other: a dated note, an undated one before that date,
 * one on the day itself, a new date and at last the closing. After each the queue or the timeline
 * tells whether somebody has to act.
 */
import { gym, owner, reception, server } from "@/server/testing/sample-gym";

test("a follow-up is due on its day until something is noted then, or the report is closed", async () => {
  server.service.clock.set("2031-03-04T06:00:00Z");
  const money = { amountMinor: 100, currency: "INR" as const, method: "cash" as const, reportedMoneyAt: null, reportedExternalReference: null };
  const { report } = await owner.api.membershipPayments.report({ memberId: gym.member().id, receivingBranchId: gym.branchId, requestKey: "report", ...money });
  const follow = { reportId: report.id, note: "Called", nextFollowUpOn: "2031-03-05", requestKey: "first" };
  const { followUp } = await owner.api.membershipPaymentFollowUps.add(follow);
  expect(await owner.api.membershipPaymentFollowUps.add(follow)).toEqual({ followUp, replayed: true });

  const queued = async () => (await owner.api.membershipPaymentFollowUps.queue()).reports.find(({ id }) => id === report.id);
  expect(await queued()).toMatchObject({ followUpDue: false, followUpCount: 1, latestFollowUp: { note: "Called" } });
  // Noted on 4 March, a day before the date, so it does not end the follow-up.
  await owner.api.membershipPaymentFollowUps.add({ reportId: report.id, note: "Moved house", requestKey: "undated" });
  // In UTC this is still 4 March, yet the report is due: days are counted in the gym's timezone.
  server.service.clock.set("2031-03-04T18:30:00Z");
  expect(await queued()).toMatchObject({ followUpDue: true, nextFollowUpOn: "2031-03-05" });
  // An undated note on the day itself ends the follow-up, which leaves no next date.
  await owner.api.membershipPaymentFollowUps.add({ reportId: report.id, note: "Will pay at the desk", requestKey: "second" });
  const { events, ...timeline } = await owner.api.membershipPaymentFollowUps.timeline({ reportId: report.id });
  expect([events.map(({ note }) => note), timeline.nextFollowUpOn, timeline.followUpDue]).toEqual([
    ["Will pay at the desk", "Moved house", "Called"],
    null,
    false,
  ]);

  gym.withoutRights(reception);
  await expect(reception.api.membershipPaymentFollowUps.queue()).rejects.toMatchObject({ status: 403 });

  // The date is set anew on that same day. A dated note does not end its own follow-up, so the
  // report is due at once.
  await owner.api.membershipPaymentFollowUps.add({ ...follow, requestKey: "third" });
  expect(await queued()).toMatchObject({ followUpDue: true });
  const { assignmentId } = await owner.api.membershipPayments.history({ reportId: report.id });
  const notPaid = { outcome: "not_paid" as const, reason: "Never paid", evidenceReference: "Bank", evidenceKind: "not_sent" as const, requestKey: "close" };
  await owner.api.membershipPayments.resolve({ reportId: report.id, assignmentId, ...notPaid });
  expect(await queued()).toBeUndefined();
  // The date of the last note is still stored, but a closed report has nothing due and takes no
  // more notes.
  expect(await owner.api.membershipPaymentFollowUps.timeline({ reportId: report.id })).toMatchObject({ nextFollowUpOn: null, followUpDue: false });
  await expect(owner.api.membershipPaymentFollowUps.add({ ...follow, requestKey: "late" })).rejects.toMatchObject({ status: 409 });
});
