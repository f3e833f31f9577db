import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { SeededRandom } from "@/server/calls/seeded-random";
import { accessGrants } from "@/server/records/attendance/access-grants";
import { type Visit, type VisitCorrection, visitCorrections, visits } from "@/server/records/attendance/visits";
import { members } from "@/server/records/members/members";
import { membershipPeriods } from "@/server/records/members/membership-periods";
import { staffName } from "@/server/records/team/staff-names";
import { businessDateAt } from "@/server/store/business-dates";

const MINUTE_MS = 60_000;

/** Gives today's visits at the main branch one of each kind that a desk meets, as far as the day has got. */
export function seedSampleToday({ records, gym, now, today, branches, staff }: SampleGymSeed): void {
  const random = new SeededRandom(branches.main.name.length);
  const ended = records
    .all(visits)
    .filter((visit) => visit.checkedOutAt && visit.source === "live" && !visit.recordedOffline && businessDateAt(visit.arrivedAt, gym.timezone) === today);
  const later = (visit: Visit, minutes: number) => {
    const at = new Date(Date.parse(visit.arrivedAt) + minutes * MINUTE_MS).toISOString();
    return at < now ? at : now;
  };
  const change = (visit: Visit | undefined, changed: (visit: Visit) => Partial<Visit>) => {
    if (visit) records.put(visits, { ...visit, ...changed(visit) });
  };
  const correct = (visit: Visit, kind: "checkout_set" | "invalidate", reason: string): Pick<Visit, "latestCorrectionId"> => {
    const correction: VisitCorrection = {
      id: random.id(),
      visitId: visit.id,
      kind,
      reason,
      linkedVisitId: null,
      correctedArrivedAt: null,
      correctedCheckedOutAt: kind === "checkout_set" ? visit.checkedOutAt : null,
      expectedRevisionId: null,
      correctedByAssignmentId: staff.admin.id,
      requestKey: random.id(),
      createdAt: now,
    };
    return { latestCorrectionId: records.put(visitCorrections, correction).id };
  };
  const savedOffline = (minutes: number) => (visit: Visit) => {
    const syncedAt = later(visit, minutes);
    return { recordedOffline: true, syncedAt, createdAt: syncedAt };
  };

  const guest = ended.find(({ memberId, branchId }) => records.get(members, memberId)?.homeBranchId !== branchId);
  const [first, second, third, fourth, fifth, sixth] = ended.filter((visit) => visit !== guest && visit.branchId === branches.main.id);
  change(guest, () => ({ outsideScope: "home" }));
  change(first, savedOffline(130));
  change(second, savedOffline(7));
  change(third, (visit) => {
    const confirmedAt = later(visit, 25);
    const attested = {
      attestedArrivalAt: visit.arrivedAt,
      confirmedAt,
      createdAt: confirmedAt,
      confirmingStaffDisplayName: staffName(records, staff.reception),
    };
    return { source: "retrospective", retrospectiveReason: "The desk was busy", ...attested };
  });
  change(fourth, (visit) => correct(visit, "checkout_set", "Left without checking out"));
  change(fifth, (visit) => ({ invalid: true, ...correct(visit, "invalidate", "Checked in the wrong member") }));

  const lapsed = records.where(members, { status: "active" }).findLast(({ id: memberId }) => {
    const isCovered = records.where(membershipPeriods, { memberId }).some(({ lastValidDate }) => lastValidDate >= today);
    return !isCovered && records.where(accessGrants, { memberId }).length === 0;
  });
  if (lapsed) change(sixth, () => ({ memberId: lapsed.id, admissionBasis: "no_current_period" }));
}
