/*
 * Gives two sample members without a running membership a grant that lets them in, each from
 * yesterday until four days ahead. It can run again and again: it adds nothing while a grant
 * reaches further than a day ahead.
 */
import type { DaySeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { madeUpMembers } from "@/server/members/sample-names";
import { type AccessGrant, accessGrants } from "@/server/records/attendance/access-grant";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { staffName } from "@/server/records/team/staff-names";

/** A free trial, and entry for somebody whose payment is not settled: no screen makes either. */
export function seedSampleAccess({ records, random, now, today, staff: { admin } }: DaySeed): void {
  // A grant made on day 0 ends on day 4. On day 2 that is later than day 3, so nothing happens; on
  // day 3 it is no longer later than day 4, and new ones are made.
  if (records.all(accessGrants).some(({ expiresAt, cancelledAt }) => expiresAt > daysAgo(now, -1) && !cancelledAt)) return;
  // every() is true for an empty list, so members who never had a period count too. A period whose
  // last day is today still covers.
  const uncovered = madeUpMembers(records).filter(
    ({ id, status }) => status === "active" && records.where(membershipPeriods, { memberId: id }).every((period) => period.lastValidDate < today),
  );
  const newest = uncovered.at(-1);
  const lapsed = uncovered.at(0);
  const grant = (memberId: string, kind: AccessGrant["kind"], reason: string) =>
    records.put(accessGrants, {
      id: random.id(),
      memberId,
      kind,
      commandKind: "initial",
      branchId: null,
      startsAt: daysAgo(now, 1),
      expiresAt: daysAgo(now, -4),
      requestedStartsAt: null,
      approvedByAssignmentId: admin.id,
      approvedByDisplayName: staffName(records, admin),
      approvedAt: daysAgo(now, 1),
      reason,
      requestKey: random.id(),
      previousGrantId: null,
      cancelledAt: null,
    });
  if (newest) grant(newest.id, "trial", "Wants to see the evening classes first");
  // With a single uncovered member both ends of the list are the same person, who then gets the
  // trial only.
  if (lapsed && lapsed !== newest) grant(lapsed.id, "provisional", "Pays at the end of the week");
}
