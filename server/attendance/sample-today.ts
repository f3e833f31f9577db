/*
 * Turns ordinary made-up visits of today at the main branch into examples of special kinds. A
 * table pairs the test for each kind with the function that makes it; kinds already found today
 * are skipped, and each missing one uses up one ordinary visit. Corrections go through the owner's
 * attendance call, while other changes are put straight into the records.
 */
import type { DaySeed } from "@/server/calls/gym-seed";
import { madeUpMembers } from "@/server/members/sample-names";
import { accessGrants } from "@/server/records/attendance/access-grant";
import { type Visit, visits } from "@/server/records/attendance/visits";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { staffName } from "@/server/records/team/staff-names";
import { startOfDay } from "@/server/store/business-dates";
import { isMadeUp } from "./sample-visits";

const MINUTE_MS = 60_000;
const HOURS_LATE = 130;

/** Gives today's visits at the main branch one of each kind that a desk meets, as far as the day has got. */
export function seedSampleToday({ as, records, gym, now, today, branches, staff }: DaySeed): void {
  const arrivals = records.between(visits, "arrivedAt", startOfDay(today, gym.timezone), Date.parse(now));
  const todays = arrivals.filter(({ branchId }) => branchId === branches.main.id);
  const later = ({ arrivedAt }: Visit, minutes: number) => new Date(Date.parse(arrivedAt) + minutes * MINUTE_MS).toISOString();
  const change = (visit: Visit, changed: Partial<Visit>) => records.put(visits, { ...visit, ...changed });
  const savedOffline = (visit: Visit, minutes: number) => {
    const syncedAt = later(visit, minutes);
    change(visit, { recordedOffline: true, syncedAt, createdAt: syncedAt });
  };
  // Expecting no revision fits because ordinary visits carry no correction: the tests for
  // corrected and invalid ones keep those out.
  const correct = (
    { id: visitId, memberId }: Visit,
    correction: { kind: "invalidate"; reason: string } | { kind: "checkout_set"; reason: string; correctedCheckedOutAt: string },
  ) => as(staff.owner, now).attendanceVisits.correct({ visitId, memberId, ...correction, expectedRevisionId: null, expectedAssignmentId: staff.owner.id });

  // Only a period's last day is compared, so one that starts later also counts as cover. Leaving
  // out whoever came today, at either branch, avoids a second visit on the same day.
  const lapsed = madeUpMembers(records).findLast(({ id: memberId, status }) => {
    const isCovered = records.where(membershipPeriods, { memberId }).some(({ lastValidDate }) => lastValidDate >= today);
    const hasCome = arrivals.some((visit) => visit.memberId === memberId);
    return status === "active" && !isCovered && !hasCome && records.where(accessGrants, { memberId }).length === 0;
  });

  /** What an example is known by, after how many minutes there can be one, and how an ordinary visit becomes one. */
  const examples: { is: (visit: Visit) => boolean; after?: number; make: (visit: Visit) => void }[] = [
    { is: ({ outsideScope }) => outsideScope !== null, make: (visit) => change(visit, { outsideScope: "home" }) },
    {
      // An arrival at 10:00 qualifies if synced at 12:10 or later; without a sync time the
      // difference is zero.
      is: ({ arrivedAt, syncedAt }) => Date.parse(syncedAt ?? arrivedAt) - Date.parse(arrivedAt) >= HOURS_LATE * MINUTE_MS,
      after: HOURS_LATE,
      make: (visit) => savedOffline(visit, HOURS_LATE),
    },
    { is: ({ recordedOffline }) => recordedOffline, make: (visit) => savedOffline(visit, 7) },
    {
      is: ({ source }) => source === "retrospective",
      make: (visit) => {
        const confirmedAt = later(visit, 25);
        const attested = { attestedArrivalAt: visit.arrivedAt, confirmedAt, createdAt: confirmedAt };
        const confirmingStaffDisplayName = staffName(records, staff.reception);
        change(visit, { source: "retrospective", retrospectiveReason: "The desk was busy", ...attested, confirmingStaffDisplayName });
      },
    },
    {
      // An invalidation sets a latest correction too, so the second condition keeps the two kinds
      // apart.
      is: ({ latestCorrectionId, invalid }) => latestCorrectionId !== null && !invalid,
      make: (visit) => correct(visit, { kind: "checkout_set", reason: "Left without checking out", correctedCheckedOutAt: later(visit, 30) }),
    },
    { is: ({ invalid }) => invalid, make: (visit) => correct(visit, { kind: "invalidate", reason: "Checked in the wrong member" }) },
    {
      is: ({ admissionBasis }) => admissionBasis === "no_current_period",
      make: (visit) => lapsed && change(visit, { memberId: lapsed.id, admissionBasis: "no_current_period" }),
    },
  ];
  const ordinary = todays.filter((visit) => isMadeUp(visit) && visit.checkedOutAt !== null && !examples.some(({ is }) => is(visit)));
  // Missing kinds are settled before the first change. A late sync made here is also recorded
  // offline, yet the 7-minute example still gets its turn.
  for (const { after = 0, make } of examples.filter((example) => !todays.some(example.is))) {
    // Generated departures lie at least 35 minutes after arrival and these visits have left, so
    // steps of 7, 25 or 30 minutes need no wait of their own.
    const index = ordinary.findIndex((visit) => later(visit, after) < now);
    // An index of -1 must not reach splice, which would take the last visit. Removing the chosen
    // one keeps two kinds from sharing it.
    for (const visit of index < 0 ? [] : ordinary.splice(index, 1)) make(visit);
  }
}
