/*
 * Builds a pass history through the reception's memberPasses calls, dated back: earlier holders
 * return their pass, current ones keep theirs, and one of these loses it.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";

const FORMER_HOLDERS = 20;
const HOLDERS = 12;

/** Some members carry a pass, one lost it, and earlier ones gave theirs back: more changes than one page lists. */
export function seedSamplePasses({ as, records, random, now, staff }: SampleGymSeed): void {
  const active = records.where(members, { status: "active" });
  const expectedAssignmentId = staff.reception.id;
  const passes = (days: number) => as(staff.reception, daysAgo(now, days)).memberPasses;
  const issue = (memberId: string, days: number) => passes(days).issue({ memberId, expectedEventId: null, expectedAssignmentId }).event;
  // The issue's event id is both the pass and the expected event, so each revoke has to come after
  // its issue.
  const revoke = ({ id, memberId }: ReturnType<typeof issue>, days: number) =>
    passes(days).revoke({ memberId, action: "revoke", passId: id, expectedEventId: id, expectedAssignmentId });

  // Members created within the last 100 days are left out because the first issue lies that far
  // back: index 0 runs from day 100 to 99, index 19 from 62 to 61.
  const former = active.filter(({ createdAt }) => createdAt < daysAgo(now, 100)).slice(-FORMER_HOLDERS);
  for (const [index, { id }] of former.entries()) revoke(issue(id, 100 - 2 * index), 99 - 2 * index);

  const holders = active.filter((member) => !former.includes(member) && random.chance(0.3)).slice(0, HOLDERS);
  const [lost] = holders.map(({ id }, index) => issue(id, 30 - 2 * index));
  if (lost) revoke(lost, 3);
}
