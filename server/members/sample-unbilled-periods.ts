/*
 * Prepares membership periods that have no invoice, for two situations. One function gives a
 * single long-standing member two past periods, a priced one and a free one. The other makes sure
 * that some current, billable period waits for its invoice, and creates one only if none does.
 * Both pick their member by searching the records, and add no period when nobody fits.
 */
import type { DaySeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { accessGrants } from "@/server/records/attendance/access-grant";
import { visits } from "@/server/records/attendance/visits";
import { type Member, members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { planRevisions } from "@/server/records/members/membership-plan";
import { invoices } from "@/server/records/payments/invoices";
import { addDays } from "@/server/store/business-dates";
import { madeUpMembers } from "./sample-names";

const FIRST_DAYS_AGO = 80;
/**
 * The two starts lie 35 days apart, more than the longest month, so a month from the first is over
 * before the second begins.
 */
const SECOND_DAYS_AGO = 45;

/** Two months of one member were never billed: an invoice for the first needs the owner's reason, and the second was free, which no invoice can be. */
export function seedUnbilledPeriods({ as, records, owner, now, today }: SampleGymSeed): void {
  const { membershipPlans, membershipPeriods: periods } = as(owner, daysAgo(now, 30));
  const free = membershipPlans.save({ planKind: "monthly", label: "Staff family monthly", offered: true, priceMinor: 0 });
  // One day more than the first period's start, so the member had joined before that period began.
  const joinedBefore = daysAgo(now, FIRST_DAYS_AGO + 1);
  // Somebody without any period is wanted, so that the two created below are the member's whole
  // history.
  const member = records
    .where(members, { status: "active" })
    .find(({ id, homeBranchId, createdAt }) => homeBranchId && createdAt < joinedBefore && records.where(membershipPeriods, { memberId: id }).length === 0);
  // The free plan has been saved by now and stays, even when no member fits.
  if (!member) return;
  const carriedOver = { memberId: member.id, reason: "Carried over from the old register" };
  periods.create({ ...carriedOver, planKind: "monthly", startDate: addDays(today, -FIRST_DAYS_AGO) });
  periods.create({ ...carriedOver, planRevisionId: free.id, startDate: addDays(today, -SECOND_DAYS_AGO) });
}

/** Somebody who was away has come back, and their present period waits for its invoice. */
export function leavePeriodUnbilled({ as, records, now, today, staff }: DaySeed): void {
  // Once a period from an earlier run is current and still has no invoice, this is true and a
  // further run adds nothing.
  const waits = records.all(membershipPeriods).some(({ id, memberId, startDate, lastValidDate, planRevisionId }) => {
    // Both ends count, so a period whose last valid date is today is still current.
    const isCurrent = startDate <= today && today <= lastValidDate;
    // A missing revision counts as a price of 0, and a member without a home branch is not
    // billable either.
    const isBillable = (records.get(planRevisions, planRevisionId)?.priceMinor ?? 0) > 0 && records.get(members, memberId)?.homeBranchId;
    return isCurrent && isBillable && records.where(invoices, { membershipPeriodId: id }).length === 0;
  });
  const returning = waits ? undefined : madeUpMembers(records).find((member) => isAway(member));
  // The last match in stored order wins. Free plans are passed over because their period would not
  // count as billable above.
  const offer = records.all(planRevisions).findLast(({ offered, priceMinor, scope }) => offered && priceMinor > 0 && scope !== "home");
  if (returning && offer) as(staff.admin, now).membershipPeriods.create({ memberId: returning.id, planRevisionId: offer.id });

  function isAway({ id: memberId, homeBranchId, status }: Member): boolean {
    const periods = records.where(membershipPeriods, { memberId });
    const wasHere = records.where(visits, { memberId }).some(({ arrivedAt }) => arrivedAt >= daysAgo(now, 1));
    // The length is checked because every is true of an empty list, which would let in members who
    // never had a period.
    const hasEnded = periods.length > 0 && periods.every(({ lastValidDate }) => lastValidDate < today);
    return status === "active" && homeBranchId !== null && hasEnded && !wasHere && records.where(accessGrants, { memberId }).length === 0;
  }
}
