/*
 * Drives the membershipPeriods calls through the admin and reception clients of the sample gym and
 * checks the dates, plan data and refusals that come back. The clock is set to 31 January 2031
 * before the tests run, and the expected dates count from there. Each test makes its own member,
 * so periods stored by one test can't overlap or extend those of another.
 */
import { randomUUID } from "node:crypto";
import { admin, reception, server } from "@/server/testing/sample-gym";

beforeAll(() => server.service.clock.set("2031-01-31T06:00:00Z"));

const newMember = async () => (await reception.api.members.create({ displayName: "Rani Paul" })).id;

test("dates return to their day of the month after a shorter one", async () => {
  const memberId = await newMember();
  const { create } = admin.api.membershipPeriods;
  const dates: string[][] = [];
  // No start date is sent, so each round goes on after the period before it. One month from 31
  // January falls on 28 February, so the first period ends on the 27th. The second keeps 31 as its
  // day and runs to 30 March; counted from the 28th it would stop on 27 March.
  for (let month = 0; month < 3; month++) {
    const { startDate, lastValidDate } = await create({ memberId, planKind: "monthly" });
    dates.push([startDate, lastValidDate]);
  }
  expect(dates).toEqual([
    ["2031-01-31", "2031-02-27"],
    ["2031-02-28", "2031-03-30"],
    ["2031-03-31", "2031-04-29"],
  ]);
  const { periods } = await reception.api.membershipPeriods.list({ memberId });
  // The list has the newest start first, so the period that is already running comes last.
  expect(periods.map(({ status }) => status)).toEqual(["scheduled", "scheduled", "current"]);
  expect(await reception.api.members.search({ query: "rani", membership: "current" })).toMatchObject({ members: [{ id: memberId }] });
});

test("a preview writes nothing and tells of an overlap, which the period itself refuses", async () => {
  const memberId = await newMember();
  const { create, preview } = admin.api.membershipPeriods;
  expect(await preview({ memberId, planKind: "yearly" })).toMatchObject({
    startDate: "2031-01-31",
    lastValidDate: "2032-01-30",
    overlap: false,
    suggested: true,
  });
  await create({ memberId, planKind: "quarterly" });
  // The quarterly period ends on 29 April and that day still belongs to it, so this start overlaps
  // it by one day. No period ends on the 28th, so the anchor day comes from the chosen date
  // itself.
  const chosen = { memberId, planKind: "monthly" as const, startDate: "2031-04-29" };
  expect(await preview(chosen)).toMatchObject({ overlap: true, suggested: false, anchorDay: 29 });
  await expect(create({ ...chosen, reason: "Came back early" })).rejects.toMatchObject({ status: 409 });
  expect((await reception.api.membershipPeriods.list({ memberId })).periods).toHaveLength(1);
});

test("a duration stands for its default plan, and a plan for the home branch remembers which one that was", async () => {
  const memberId = await newMember();
  const { plans } = await admin.api.membershipPlans.list();
  const home = plans.find(({ scope }) => scope === "home");
  // The id of a listed plan is that of its current revision, not of the plan, which is why it can
  // be compared with planRevisionId below.
  const priced = plans.find(({ planKind, legacyDefault }) => planKind === "monthly" && legacyDefault);
  const { preview } = admin.api.membershipPeriods;
  expect(await preview({ memberId, planKind: "monthly" })).toMatchObject({ planRevisionId: priced?.id, priceMinor: priced?.priceMinor, branchScope: "all" });
  expect(await preview({ memberId, planKind: "half_yearly" })).toMatchObject({ planRevisionId: null, planLabel: null, priceMinor: null, branchScope: "all" });
  const [branch] = await admin.api.branches.list();
  // The preview copies the home branch from the member, so the member needs one first.
  await admin.api.members.changeHomeBranch({ memberId, homeBranchId: branch?.id ?? null });
  expect(await preview({ memberId, planRevisionId: home?.id ?? "" })).toMatchObject({
    branchScope: "home",
    scopeHomeBranchId: branch?.id,
    planKind: "monthly",
  });
});

test.each([
  { rule: "reception records no periods", by: () => reception, archived: false, refusal: { status: 403 } },
  { rule: "an archived member gets none", by: () => admin, archived: true, refusal: { status: 409, data: { error: "member is archived" } } },
])("$rule", async ({ by, archived, refusal }) => {
  const memberId = await newMember();
  if (archived) await reception.api.members.archive({ memberId });
  await expect(by().api.membershipPeriods.create({ memberId, planKind: "monthly" })).rejects.toMatchObject(refusal);
  // With an unknown member, reception still gets 403 because the role is checked before the
  // lookup, while the admin gets 404. Only the admin's row has archived set, so that flag picks
  // the status.
  await expect(by().api.membershipPeriods.create({ memberId: randomUUID(), planKind: "monthly" })).rejects.toMatchObject({
    status: archived ? 404 : refusal.status,
  });
});
