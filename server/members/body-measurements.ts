/*
 * Records body measurements of members and keeps their corrections as a history. A measurement
 * itself holds just the member and the time of creation; weight, date and the rest live in
 * numbered revisions, and the last one is what counts. A correction adds a revision and leaves the
 * older ones unchanged. The second family lets the owner decide which reception staff may use the
 * first, through a flag on the staff assignment that mayMeasure reads.
 */
import { randomUUID } from "node:crypto";
import { type GymCall, isOwner, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type BodyMeasurement, bodyMeasurements, type MeasurementRevision, measurementRevisions } from "@/server/records/members/body-measurement";
import { members } from "@/server/records/members/member";
import { isActive, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import type { BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

const LIST_MAX = 200;
const KEY = { field: "requestKey" } as const;

export const bodyMeasurementsFamily = family("bodyMeasurements", {
  list: {
    allow: mayMeasure,
    run: ({ records }, { memberId }) => {
      records.need(members, memberId, "member not found");
      const entries = records.where(bodyMeasurements, { memberId }).map((measurement) => entryAnswer(records, measurement));
      // Sorted by measured day, newest first. The sort is stable, so reversing beforehand puts the
      // later entry first among those of the same day.
      const newest = entries.toReversed().sort((a, b) => (a.measuredOn === b.measuredOn ? 0 : a.measuredOn < b.measuredOn ? 1 : -1));
      // The cut comes after sorting, so the oldest measurements are the ones dropped.
      return { measurements: newest.slice(0, LIST_MAX) };
    },
  },

  revisions: {
    allow: mayMeasure,
    run: ({ records }, { memberId, measurementId }) => {
      const measurement = measurementOf(records, memberId, measurementId);
      const newest = revisionsOf(records, measurement).toReversed();
      return { revisions: newest.map((revision) => ({ ...valuesOf(records, revision), recordedAt: revision.recordedAt })) };
    },
  },

  create: {
    allow: mayMeasure,
    key: KEY,
    // Without a date the measurement counts for the gym's current day.
    run: (call, { memberId, measuredOn = call.today, ...values }) => {
      refuseArchivedMember(call.records, memberId);
      const measurement = call.records.put(bodyMeasurements, { id: randomUUID(), memberId, createdAt: call.now });
      // The first revision has to follow at once: entryAnswer refuses a measurement that has none.
      addRevision(call, measurement, { ...values, measuredOn, revisionNo: 1 });
      return { measurement: entryAnswer(call.records, measurement), replayed: false };
    },
  },

  correct: {
    allow: mayMeasure,
    key: KEY,
    run: (call, { memberId, measurementId, expectedRevisionNo, ...values }) => {
      const measurement = measurementOf(call.records, memberId, measurementId);
      // Revisions are numbered from 1 without gaps, so their count is also the latest number. If
      // two people correct revision 1, the first makes it 2 and the second, still expecting 1, is
      // refused instead of covering a change they have not seen.
      if (revisionsOf(call.records, measurement).length !== expectedRevisionNo) refuse(409, "stale_revision");
      refuseArchivedMember(call.records, memberId);
      addRevision(call, measurement, { ...values, revisionNo: expectedRevisionNo + 1 });
      return { measurement: entryAnswer(call.records, measurement), replayed: false };
    },
  },
});

/**
 * Anyone on the staff may ask about their own access, which lets an app hide what would be
 * refused; reading or setting the rights of others is for the owner.
 */
export const measurementPermissionsFamily = family("measurementPermissions", {
  access: { run: (call) => ({ canRecord: mayMeasure(call) }) },

  list: {
    allow: isOwner,
    run: ({ records, now }) => {
      // Other roles are left out because the flag makes no difference to them.
      const reception = records.where(staffAssignments, { role: "reception" }).filter((assignment) => isActive(assignment, now));
      const permissions = reception.map((assignment) => ({
        assignmentId: assignment.id,
        displayName: staffName(records, assignment),
        canRecord: assignment.mayRecordMeasurements,
      }));
      return { permissions: permissions.slice(0, LIST_MAX) };
    },
  },

  set: {
    allow: isOwner,
    run: ({ records, now }, { assignmentId, canRecord }) => {
      const assignment = records.get(staffAssignments, assignmentId);
      // An unknown id, another role and an assignment that has ended get the same answer, so the
      // flag is written for active reception staff alone.
      if (assignment?.role !== "reception" || !isActive(assignment, now)) refuse(404, "active reception member not found");
      records.put(staffAssignments, { ...assignment, mayRecordMeasurements: canRecord });
      return { assignmentId, canRecord };
    },
  },
});

/** Owner and admins always, reception staff where the owner allows it. */
function mayMeasure({ assignment }: { assignment: StaffAssignment }): boolean {
  return isOwnerOrAdmin({ assignment }) || (assignment.role === "reception" && assignment.mayRecordMeasurements);
}

function refuseArchivedMember(records: Records, memberId: string): void {
  if (records.need(members, memberId, "member not found").status === "archived") refuse(409, "member_archived");
}

function measurementOf(records: Records, memberId: string, measurementId: string): BodyMeasurement {
  const measurement = records.need(bodyMeasurements, measurementId, "measurement not found");
  // A measurement of another member is answered exactly like a missing one, so the ids in a
  // request must belong together.
  return measurement.memberId === memberId ? measurement : refuse(404, "measurement not found");
}

type Values = {
  revisionNo: number;
  measuredOn: BusinessDate;
  weightKg: number;
  waistCm?: number | null;
  chestCm?: number | null;
  armCm?: number | null;
  bodyFatPct?: number | null;
  note?: string | null;
};

/**
 * Create and correct both write through here, so the date rule holds for both. Values that are
 * left out are stored as null and not taken over from the revision before.
 */
function addRevision({ records, assignment, now, today }: GymCall, measurement: BodyMeasurement, values: Values): void {
  const { revisionNo, measuredOn, weightKg, waistCm = null, chestCm = null, armCm = null, bodyFatPct = null, note } = values;
  // Today itself is allowed. The dates compare as text, year first.
  if (measuredOn > today) refuse(400, "the measured date must not be in the future");
  // An empty note is stored as null, so that there is one way to say that there is none.
  const written = { revisionNo, measuredOn, weightKg, waistCm, chestCm, armCm, bodyFatPct, note: note || null };
  const recorded = { recordedByAssignmentId: assignment.id, recordedAt: now };
  records.put(measurementRevisions, { id: randomUUID(), measurementId: measurement.id, ...written, ...recorded });
}

/**
 * The callers rely on the oldest revision coming first: the history is this list reversed, and the
 * last entry is the current one.
 */
const revisionsOf = (records: Records, { id }: BodyMeasurement) => records.where(measurementRevisions, { measurementId: id });

function entryAnswer(records: Records, measurement: BodyMeasurement) {
  const revisions = revisionsOf(records, measurement);
  const current = revisions.at(-1) ?? refuse(404, "measurement not found");
  const times = { firstRecordedAt: measurement.createdAt, revisedAt: current.recordedAt };
  // The measurement's id stays the same through corrections, while the values and the revised time
  // come from the latest revision.
  return { id: measurement.id, revisionCount: revisions.length, ...valuesOf(records, current), ...times };
}

/**
 * Internal ids are taken out and the recorder's id is exchanged for a name. The time is left out
 * as well, because the callers return it under different names.
 */
function valuesOf(records: Records, { id: _, measurementId: __, recordedByAssignmentId, recordedAt: ___, ...values }: MeasurementRevision) {
  const assignment = records.get(staffAssignments, recordedByAssignmentId);
  // If the assignment is not on record the name is null, and the values are still shown.
  return { ...values, recordedByKind: "staff" as const, recordedByName: assignment ? staffName(records, assignment) : null };
}
