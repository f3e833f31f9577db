/*
 * Checks announcements through the signed-in calls of owner and reception: whom an audience
 * counts, which audiences are refused, how scheduled sending, repeats and cancelling behave, and
 * who may send. The clock is set by hand and moves forward from test to test, from 4 to 6 March
 * 2031, so the order of the tests matters. Members and periods are put in directly through the gym
 * helper, while the results are read through the API.
 */
import { announcements as announcementRecords } from "@/server/records/messages/announcement";
import { gym, owner, reception, server } from "@/server/testing/sample-gym";
import type { SignedIn } from "@/server/testing/test-server";

beforeAll(() => server.service.clock.set("2031-03-04T06:00:00Z"));

const text = { title: "Closed on Monday", body: "We open again on Tuesday." };

test("an audience holds the active members whom it describes", async () => {
  const count = async (audience: Parameters<SignedIn["api"]["announcements"]["preview"]>[0]["audience"]) =>
    (await owner.api.announcements.preview({ audience })).recipientCount;
  // The sample gym has members of its own, so the counts are taken first and the assertions below
  // look at the difference.
  const [all, ending, local] = [
    await count({ kind: "gym" }),
    await count({ kind: "expiring", days: 3 }),
    await count({ kind: "branch", branchId: gym.branchId }),
  ];
  // The last valid date is three days after the test's today, 4 March, and so just inside an
  // audience of three days.
  const dates = { startDate: "2031-02-01", lastValidDate: "2031-03-07" };
  // Without a home branch this member counts for the gym and for the expiring audience, but not
  // for the branch.
  gym.period(gym.member({ homeBranchId: null }).id, dates);
  // Has the same dates as the member before, so only the archived status can keep this one out of
  // all three counts.
  gym.period(gym.member({ status: "archived", archivings: [{ archivedAt: "2031-03-01T00:00:00.000Z", restoredAt: null }] }).id, dates);
  // Ends one day later, on 8 March, which is four days ahead and just outside the three days.
  gym.period(gym.member().id, { ...dates, lastValidDate: "2031-03-08" });
  const { id: renewed } = gym.member();
  // The first period ends on 7 March, but the next begins the day after, so this member's
  // membership is not about to end.
  for (const period of [dates, { startDate: "2031-03-08", lastValidDate: "2031-04-07" }]) gym.period(renewed, period);
  // Three of the four new members are active. One of them is expiring, and two have the branch as
  // their home.
  expect(await count({ kind: "gym" })).toBe(all + 3);
  expect(await count({ kind: "expiring", days: 3 })).toBe(ending + 1);
  expect(await count({ kind: "branch", branchId: gym.branchId })).toBe(local + 2);
});

test("nothing is written to a branch that closed after it was chosen", async () => {
  const { id: branchId } = (await owner.api.branches.create({ name: "Closing" })).branch;
  await owner.api.branches.deactivate({ branchId });
  const audience = { kind: "branch" as const, branchId };
  // Preview and send make the same check, so a lost audience shows before anything is written.
  await expect(owner.api.announcements.preview({ audience })).rejects.toMatchObject({ status: 400 });
  await expect(owner.api.announcements.send({ ...text, audience, requestKey: "to-nobody" })).rejects.toMatchObject({ status: 400 });
});

test("a scheduled announcement goes out when its time comes, and its repeated request tells so", async () => {
  // Two hours ahead of the clock, which stands at 06:00.
  const later = { ...text, audience: { kind: "gym" as const }, scheduledAt: "2031-03-04T08:00:00Z", requestKey: "scheduled-1" };
  const waiting = await owner.api.announcements.send(later);
  // The number of recipients is null while it waits, since the audience is counted only when it
  // goes out.
  expect(waiting).toMatchObject({ status: "scheduled", recipientCount: null, replayed: false });
  const cancelled = await owner.api.announcements.send({ ...later, requestKey: "scheduled-2" });
  await owner.api.announcements.cancel({ announcementId: cancelled.id });
  // One second past the time. No call has looked at announcements since, so the repeated send
  // below is what makes the waiting one go out.
  server.service.clock.set("2031-03-04T08:00:01Z");
  expect(await owner.api.announcements.send(later)).toMatchObject({ id: waiting.id, status: "sent", recipientCount: expect.any(Number), replayed: true });
  // The time has passed for this one as well, but a cancelled announcement does not go out, and
  // the repeat reports the cancellation.
  expect(await owner.api.announcements.send({ ...later, requestKey: "scheduled-2" })).toMatchObject({ status: "cancelled", replayed: true });
  await expect(owner.api.announcements.cancel({ announcementId: waiting.id })).rejects.toMatchObject({ status: 409 });
  // The same key with another title is a conflict and not a repeat.
  await expect(owner.api.announcements.send({ ...later, title: "Other" })).rejects.toMatchObject({ status: 409 });
});

test("what waits for its time stays in the list, however much has been sent since, and reaches whom it was due to reach", async () => {
  server.service.clock.set("2031-03-05T06:00:00Z");
  const { send, list, cancel } = owner.api.announcements;
  const scheduled = async (audience: Parameters<typeof send>[0]["audience"]) =>
    (await send({ ...text, audience, scheduledAt: "2031-03-05T08:00:00Z", requestKey: crypto.randomUUID() })).id;
  const unwanted = await scheduled({ kind: "gym" });
  const { id: branchId } = (await owner.api.branches.create({ name: "Annex" })).branch;
  const { id: memberId } = gym.member({ homeBranchId: branchId });
  // The last valid day is 5 March, the day of sending. On 6 March, when the list is next read, the
  // period is over.
  gym.period(memberId, { startDate: "2031-02-06", lastValidDate: "2031-03-05" });
  const { planId } = (await owner.api.membershipPlans.list()).plans.at(-1) ?? { planId: "" };
  const due = [await scheduled({ kind: "branch", branchId }), await scheduled({ kind: "plan", planId })];
  const { id } = await send({ ...text, audience: { kind: "gym" }, requestKey: crypto.randomUUID() });
  const newer = gym.records.need(announcementRecords, id, "announcement not found");
  server.service.store.write(() => {
    // With the original that makes 101 sent at 06:00, more than the list holds. They are written
    // straight to the store, under new ids.
    for (let count = 0; count < 100; count++) gym.records.put(announcementRecords, { ...newer, id: crypto.randomUUID() });
  });
  // The three that wait are placed by their scheduled time of 08:00, which is later than 06:00, so
  // the limit cuts off sent ones instead.
  const { announcements } = await list();
  expect([announcements.length, announcements.filter(({ status }) => status === "scheduled").map(({ id }) => id)]).toEqual([
    100,
    expect.arrayContaining([unwanted, ...due]),
  ]);
  await cancel({ announcementId: unwanted });

  // Nobody looks before the next day, when the member has left that branch and somebody new has come.
  server.service.clock.set("2031-03-06T06:00:00Z");
  // Leaving the branch, being archived and the newcomer would each alter a count taken now. One
  // recipient for each announcement shows that the audience is that of 5 March at 08:00.
  await owner.api.members.changeHomeBranch({ memberId, homeBranchId: null });
  await owner.api.members.archive({ memberId });
  await owner.api.members.create({ displayName: "Rani Paul", homeBranchId: branchId });
  const sent = (await list()).announcements.filter(({ id }) => due.includes(id));
  // The resolved time is the scheduled one, not the moment of this call 22 hours later.
  expect(sent.map(({ status, resolvedAt, recipientCount }) => [status, resolvedAt, recipientCount])).toEqual([
    ["sent", "2031-03-05T08:00:00.000Z", 1],
    ["sent", "2031-03-05T08:00:00.000Z", 1],
  ]);
});

test("reception sends when the owner has switched it on", async () => {
  const send = { ...text, audience: { kind: "gym" as const }, requestKey: "from-reception" };
  // The refused attempt does not use up the request key: the same request goes through below, once
  // the permission is there.
  await expect(reception.api.announcements.send(send)).rejects.toMatchObject({ status: 403 });
  const { permissions } = await owner.api.announcements.permissions();
  for (const { assignmentId } of permissions) await owner.api.announcements.setPermission({ assignmentId, canSend: true });
  expect(await reception.api.announcements.access()).toEqual({ canSend: true });
  expect((await reception.api.announcements.send(send)).status).toBe("sent");
  // It went out at the clock's present time, so it stands first in the list.
  expect((await reception.api.announcements.list()).announcements[0]).toMatchObject({
    title: text.title,
    senderName: "Divya Menon",
    audienceLabel: "Everyone",
  });
});
