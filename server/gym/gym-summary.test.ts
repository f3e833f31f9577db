import { randomUUID } from "node:crypto";
import { NEW_VISIT, visits } from "@/server/records/attendance/visits";
import { branches } from "@/server/records/gyms";
import type { Member } from "@/server/records/members/member";
import { lastValidDateOf } from "@/server/records/members/membership-period";
import { gym, owner, server } from "@/server/testing/sample-gym";

/** The gym of the tests is in Kolkata: its 15 March begins at 18:30 UTC on the 14th. */
beforeAll(() => server.service.clock.set("2031-03-15T06:00:00Z"));

/** Somebody with monthly periods from the given days on. */
function addMember(createdAt: string, ...starts: string[]): Member {
  const member = gym.member({ createdAt });
  for (const startDate of starts) gym.period(member.id, { startDate, lastValidDate: lastValidDateOf(startDate, "monthly", Number(startDate.slice(8))) });
  return member;
}

test("months tell who joined, who is covered at their end, and who lapsed", async () => {
  addMember("2031-01-31T18:30:00.000Z", "2031-02-01", "2031-03-01"); // joined on 1 February, renewed without a gap
  addMember("2031-01-31T18:29:59.999Z", "2031-01-31"); // joined on 31 January, ended on 27 February
  addMember("2031-02-20T06:00:00.000Z", "2031-02-20"); // ends on 19 March: has not lapsed yet, and does not reach the month's end
  const { months, businessDate } = await owner.api.gymSummary.memberTrends({ months: 3 });
  expect(businessDate).toBe("2031-03-15");
  expect(months).toEqual([
    { month: "2031-01-01", monthEnd: "2031-01-31", newMembers: 1, activeMemberships: 1, lapsedMemberships: 0 },
    { month: "2031-02-01", monthEnd: "2031-02-28", newMembers: 2, activeMemberships: 2, lapsedMemberships: 1 },
    { month: "2031-03-01", monthEnd: "2031-03-31", newMembers: 0, activeMemberships: 1, lapsedMemberships: 0 },
  ]);
});

test("today counts active members and the visits of the gym's day, at every open branch", async () => {
  const { members: before, periods } = await owner.api.gymSummary.today();
  const archived = addMember("2031-03-01T06:00:00.000Z", "2031-03-01");
  await owner.api.members.archive({ memberId: archived.id });
  const visitor = addMember("2031-03-01T06:00:00.000Z", "2031-02-22", "2031-03-01");
  const open = gym.records.where(branches, { status: "active" });
  const arrive = (arrivedAt: string, change: object = {}) =>
    gym.records.put(visits, {
      ...NEW_VISIT,
      id: randomUUID(),
      memberId: visitor.id,
      branchId: open[0]?.id ?? "",
      requestKey: randomUUID(),
      arrivedAt,
      admissionBasis: "covered",
      recordedByAssignmentId: null,
      createdAt: arrivedAt,
      ...change,
    });
  server.service.store.write(() => {
    arrive("2031-03-14T18:29:59.999Z");
    arrive("2031-03-14T18:30:00.000Z");
    arrive("2031-03-15T02:00:00.000Z", { admissionBasis: "not_evaluated" });
    arrive("2031-03-15T03:00:00.000Z", { invalid: true });
  });
  const summary = await owner.api.gymSummary.today();
  expect(summary.members).toEqual({ active: before.active + 1, archived: before.archived + 1 });
  // The later of the two current periods ends on 31 March: that is not soon.
  expect(summary.periods).toEqual({ ...periods, activeWithCurrentPeriod: periods.activeWithCurrentPeriod + 1 });
  const byBranch = open.map(({ id, name }, index) => ({ branchId: id, branchName: name, total: index === 0 ? 2 : 0 }));
  expect(summary.visitsToday).toMatchObject({ total: 2, distinctMembers: 1, covered: 1, noCurrentPeriod: 0 });
  expect(summary.visitsToday.byBranch).toEqual(byBranch.sort((a, b) => (a.branchName < b.branchName ? -1 : 1)));
});
