/*
 * Describes body measurements for two audiences: staff, who name a member, and members, who name
 * their link to a gym. The value fields and the output records are shared, so both sides follow
 * the same limits and read the same shapes. A correction does not overwrite: it appends a revision
 * and names the revision it was based on. Writes are held to the limits per metric, while stored
 * values are only required to be finite numbers. A separate contract reads and sets which
 * reception staff may record.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  atMostDecimals,
  finiteNumber,
  instant,
  isoDate,
  lowerCasedUuid,
  nonEmptyText,
  positiveInteger,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { MEASUREMENT_LIMITS, type MeasurementMetricKey, measurementNoteMaxLength } from "./measurement-limits";

/**
 * Builds the schema of one metric from its row in MEASUREMENT_LIMITS, so a new limit reaches each
 * write that uses the metric.
 */
function metric(key: MeasurementMetricKey) {
  const { min, max, decimals } = MEASUREMENT_LIMITS[key];
  // The type check comes first because the bounds and decimals only make sense for a finite
  // number. Both bounds are inclusive. With one decimal allowed for a waist, 72.3 passes and 72.35
  // gives "at most 1 decimal".
  return v.pipe(finiteNumber, v.minValue(min), v.maxValue(max), atMostDecimals(decimals, `at most ${decimals} ${decimals === 1 ? "decimal" : "decimals"}`));
}

/**
 * The one metric that a write must have; it is neither optional nor nullable below.
 */
export const weightKgSchema = metric("weightKg");

export const bodyFatPctSchema = metric("bodyFatPct");

/** Longer at its lower bound than the request keys of other writes. */
export const measurementRequestKeySchema = trimmedText(8, 128);

/**
 * Shared by all four write inputs. Apart from the weight and the request key, a field may be left
 * out or sent as null. The date is missing on purpose of use: a create may omit it and a
 * correction may not, so each input adds its own.
 */
export const measurementValueFields = {
  weightKg: weightKgSchema,
  waistCm: v.optional(v.nullable(metric("waistCm"))),
  chestCm: v.optional(v.nullable(metric("chestCm"))),
  armCm: v.optional(v.nullable(metric("armCm"))),
  bodyFatPct: v.optional(v.nullable(bodyFatPctSchema)),
  note: v.optional(v.nullable(trimmedText(0, measurementNoteMaxLength))),
  requestKey: measurementRequestKeySchema,
};

/**
 * No limits here, so a value recorded under wider limits can still be read after
 * MEASUREMENT_LIMITS is narrowed. Fields that a write may omit must be present in an answer, as
 * null if empty.
 */
const storedValueFields = {
  measuredOn: isoDate,
  weightKg: finiteNumber,
  waistCm: v.nullable(finiteNumber),
  chestCm: v.nullable(finiteNumber),
  armCm: v.nullable(finiteNumber),
  bodyFatPct: v.nullable(finiteNumber),
  note: v.nullable(v.string()),
  recordedByKind: v.picklist(["member", "staff"]),
  recordedByName: v.nullable(v.string()),
};

/** A measurement as it now stands; a correction names its `revisionNo`. */
export const bodyMeasurementEntryOutput = v.strictObject({
  id: uuidText,
  revisionNo: positiveInteger,
  revisionCount: positiveInteger,
  ...storedValueFields,
  firstRecordedAt: instant,
  revisedAt: instant,
});

/**
 * One state in the history of a measurement. It has a single time of recording, whereas the entry
 * above has the first and the latest.
 */
export const bodyMeasurementRevisionOutput = v.strictObject({ revisionNo: positiveInteger, ...storedValueFields, recordedAt: instant });

/**
 * At most 200 measurements; a longer answer fails the schema. The list of revisions below has no
 * such bound.
 */
export const bodyMeasurementListOutput = v.strictObject({ measurements: v.pipe(v.array(bodyMeasurementEntryOutput), v.maxLength(200)) });

export const bodyMeasurementRevisionsOutput = v.strictObject({ revisions: v.array(bodyMeasurementRevisionOutput) });

/**
 * Create and correct both answer with the whole entry, whose revisionNo is the one to name in the
 * next correction.
 */
export const bodyMeasurementWriteOutput = v.strictObject({ measurement: bodyMeasurementEntryOutput, replayed: v.boolean() });

/**
 * Named like the key it fills, so the records below can use the shorthand.
 */
const measurementId = lowerCasedUuid;

/**
 * A correction carries a full set of values, not only the changed ones: the weight is needed even
 * to correct a waist. If the caller read revision 1 and another correction came first,
 * expectedRevisionNo 1 no longer fits, which is what the refusal stale_revision is for.
 */
const correctionFields = { measurementId, expectedRevisionNo: positiveInteger, measuredOn: isoDate, ...measurementValueFields };

export const listBodyMeasurementsInput = v.strictObject({ memberId: lowerCasedUuid });

export const listBodyMeasurementRevisionsInput = v.strictObject({ memberId: lowerCasedUuid, measurementId });

/**
 * A missing date stays missing after parsing; no default is filled in here.
 */
export const createBodyMeasurementInput = v.strictObject({ memberId: lowerCasedUuid, measuredOn: v.optional(isoDate), ...measurementValueFields });

export const correctBodyMeasurementInput = v.strictObject({ memberId: lowerCasedUuid, ...correctionFields });

/**
 * Correct posts to the same path from which the revisions are read, and it answers 201 because a
 * revision is created. Both writes can refuse a future date, which the schemas do not check.
 */
export const bodyMeasurementsContract = {
  list: declare({
    method: "GET",
    path: "/members/{memberId}/measurements",
    summary: "List a member's body measurements, newest first",
    input: listBodyMeasurementsInput,
    output: bodyMeasurementListOutput,
    refuses: ["measurement not found", "member not found"],
  }),
  revisions: declare({
    method: "GET",
    path: "/members/{memberId}/measurements/{measurementId}/revisions",
    summary: "List every recorded revision of one measurement",
    input: listBodyMeasurementRevisionsInput,
    output: bodyMeasurementRevisionsOutput,
    refuses: ["measurement not found"],
  }),
  create: declare({
    method: "POST",
    path: "/members/{memberId}/measurements",
    summary: "Record a body measurement for a member",
    successStatus: 201,
    input: createBodyMeasurementInput,
    output: bodyMeasurementWriteOutput,
    refuses: ["measurement not found", "member not found", "member_archived", "the measured date must not be in the future"],
  }),
  correct: declare({
    method: "POST",
    path: "/members/{memberId}/measurements/{measurementId}/revisions",
    summary: "Correct a measurement by appending a revision",
    successStatus: 201,
    input: correctBodyMeasurementInput,
    output: bodyMeasurementWriteOutput,
    refuses: ["measurement not found", "member not found", "member_archived", "stale_revision", "the measured date must not be in the future"],
  }),
};

/**
 * Answers for the caller alone, so it names no assignment.
 */
export const measurementAccessOutput = v.strictObject({ canRecord: v.boolean() });

/**
 * Permissions hang on an assignment, not on a person, and at most 200 are listed.
 */
export const measurementPermissionsOutput = v.strictObject({
  permissions: v.pipe(v.array(v.strictObject({ assignmentId: uuidText, displayName: v.string(), canRecord: v.boolean() })), v.maxLength(200)),
});

/**
 * Carries the wanted state instead of a toggle, so sending the same request twice asks for the
 * same result.
 */
export const setMeasurementPermissionInput = v.strictObject({ assignmentId: lowerCasedUuid, canRecord: v.boolean() });

export const setMeasurementPermissionOutput = v.strictObject({ assignmentId: uuidText, canRecord: v.boolean() });

/**
 * Set can be refused when the assignment is not an active reception member.
 */
export const measurementPermissionsContract = {
  access: declare({
    method: "GET",
    path: "/staff/measurement-access",
    summary: "Whether the caller may record and read measurements",
    output: measurementAccessOutput,
  }),
  list: declare({
    method: "GET",
    path: "/staff/measurement-permissions",
    summary: "List reception staff and their measurement permission (owner)",
    output: measurementPermissionsOutput,
  }),
  set: declare({
    method: "POST",
    path: "/staff/measurement-permissions/{assignmentId}",
    summary: 'Grant or revoke "can record measurements" (owner)',
    input: setMeasurementPermissionInput,
    output: setMeasurementPermissionOutput,
    refuses: ["active reception member not found"],
  }),
};

// Records of the members' own application; a link names the member at one gym.

export const memberMeasurementGymsOutput = v.strictObject({
  gyms: v.pipe(v.array(v.strictObject({ linkId: uuidText, gymName: nonEmptyText, memberNumber: nonEmptyText })), v.maxLength(20)),
});

/**
 * A link id takes the place of the member id, so a member's request does not name a member record.
 */
export const listMemberMeasurementsInput = v.strictObject({ linkId: lowerCasedUuid });

export const listMemberMeasurementRevisionsInput = v.strictObject({ linkId: lowerCasedUuid, measurementId });

/**
 * Same rules as the staff create; only the owner of the measurement is named differently.
 */
export const createMemberMeasurementInput = v.strictObject({ linkId: lowerCasedUuid, measuredOn: v.optional(isoDate), ...measurementValueFields });

/**
 * Reuses the staff correction fields, so the expected revision and the date are required here too.
 */
export const correctMemberMeasurementInput = v.strictObject({ linkId: lowerCasedUuid, ...correctionFields });

/**
 * Mirrors the staff contract under /me and adds the list of gyms, which supplies the link ids that
 * the other calls need.
 */
export const memberMeasurementsContract = {
  gyms: declare({
    method: "GET",
    path: "/me/measurements",
    summary: "The signed-in member's gyms where measurements apply",
    output: memberMeasurementGymsOutput,
  }),
  list: declare({
    method: "GET",
    path: "/me/measurements/{linkId}",
    summary: "The signed-in member's own measurements in one gym",
    input: listMemberMeasurementsInput,
    output: bodyMeasurementListOutput,
  }),
  revisions: declare({
    method: "GET",
    path: "/me/measurements/{linkId}/{measurementId}/revisions",
    summary: "Every recorded revision of one of their own measurements",
    input: listMemberMeasurementRevisionsInput,
    output: bodyMeasurementRevisionsOutput,
  }),
  create: declare({
    method: "POST",
    path: "/me/measurements/{linkId}",
    summary: "Record their own body measurement",
    successStatus: 201,
    input: createMemberMeasurementInput,
    output: bodyMeasurementWriteOutput,
  }),
  correct: declare({
    method: "POST",
    path: "/me/measurements/{linkId}/{measurementId}/revisions",
    summary: "Correct their own measurement by appending a revision",
    successStatus: 201,
    input: correctMemberMeasurementInput,
    output: bodyMeasurementWriteOutput,
  }),
};
