/*
 * Finds memberships and access grants whose status changed merely because time passed, by working
 * out each status at the remembered moment and again now. Differences go to the change feed, and
 * the remembered moment then moves forward.
 */
import { accessGrantStatus, accessGrants } from "@/server/records/attendance/access-grant";
import { members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { membershipOn, periodStatusOn } from "@/server/records/members/membership-summary";
import type { BusinessDate } from "@/server/store/business-dates";
import type { ChangeFeed } from "@/server/store/change-feed";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

type StatusMoment = { id: "last"; date: BusinessDate; instant: string };

const statusMoments = recordKind<StatusMoment>("statusMoments");

type Moment = { records: Records; feed: ChangeFeed; today: BusinessDate; now: string };

/**
 * Memberships begin and end with the gym's date and access grants with the clock, without a write. Puts whatever has moved
 * since the last look into the change feed, so that phones hear of it like of any other change.
 */
export function feedMovedStatuses({ records, feed, today, now }: Moment): void {
  const last = records.get(statusMoments, "last");
  // The first look has nothing to compare with, so it feeds nothing and only stores its moment.
  const moved = last ? [...movedMemberships(records, last.date, today), ...movedGrants(records, last.instant, now)] : [];
  for (const [entity, id] of moved) feed.changed(entity, id);
  // After a move the moment must advance, or the next look would feed the same changes again. A
  // look that finds nothing on the same day writes nothing; the next one then compares from the
  // older instant, so no stretch of time is skipped.
  if (last?.date !== today || moved.length > 0) records.put(statusMoments, { id: "last", date: today, instant: now });
}

type Moved = ["member" | "membershipPeriod" | "accessApproval", string];

function movedMemberships(records: Records, before: BusinessDate, today: BusinessDate): Moved[] {
  if (before === today) return [];
  const periods = records.all(membershipPeriods).filter((period) => periodStatusOn(period, before) !== periodStatusOn(period, today));
  const people = records.all(members).filter(({ id }) => {
    const theirs = records.where(membershipPeriods, { memberId: id });
    // Compared as text because membershipOn builds a new object each time. This also catches a
    // member whose membership becomes due to expire soon while none of their periods changes
    // status.
    return JSON.stringify(membershipOn(theirs, before)) !== JSON.stringify(membershipOn(theirs, today));
  });
  return [...people.map(({ id }): Moved => ["member", id]), ...periods.map(({ id }): Moved => ["membershipPeriod", id])];
}

function movedGrants(records: Records, before: string, now: string): Moved[] {
  const moved = records.all(accessGrants).filter((grant) => accessGrantStatus(grant, before) !== accessGrantStatus(grant, now));
  return moved.map(({ id }) => ["accessApproval", id]);
}
