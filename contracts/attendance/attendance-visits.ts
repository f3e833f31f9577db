/*
 * Defines the shapes and HTTP declarations for recording, closing, listing, correcting and
 * replacing branch visits, and for check-in by member pass. A visit enters live, from an offline
 * capture, after the fact with a reason, or by a scan, and is answered in the shape of visitOutput
 * or with that shape inside. Corrections are appended as records of their own and guarded by the
 * last revision the caller read; a replacement invalidates one visit and records another in one
 * step. Previews take the same input as the write they precede. The resolve calls look an attempt
 * up by its requestKey.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  coercedIntegerFrom,
  dateTimeWithOffset,
  instant,
  integer,
  isoDateSchema,
  lowerCasedUuid,
  nonNegativeInteger,
  text,
  timezoneSchema,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { MEMBER_NUMBER_MAX_LENGTH } from "@/contracts/members/member-values";
import { attendanceEntitlementOutput } from "./access-grants";
import { memberPassTokenSchema } from "./member-passes";

/**
 * One name for the key of each visit write and of the visit it made. Surrounding blanks are
 * trimmed, so " key " and "key" are the same request.
 */
export const visitRequestKeySchema = clientRefSchema;

/**
 * An offline capture has no source of its own; the separate flag recordedOffline marks it.
 */
const visitSourceSchema = v.picklist(["live", "retrospective"]);

/** The visit is recorded all the same. */
export const branchWarningSchema = v.object({
  code: v.literal("outside_membership_plan_scope"),
  scope: v.picklist(["home", "selected", "all", "not_applicable"]),
});

/**
 * The common visit shape, reused by the lists, the previews and the scan answers. The defaults let
 * an answer without the later fields parse as not offline, not invalid and uncorrected. The
 * optional syncedAt has no default, so absent and null remain distinct. Unknown keys are dropped,
 * not refused, which lets a server add fields without breaking a caller.
 */
export const visitOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  branchId: uuidText,
  requestKey: visitRequestKeySchema,
  arrivedAt: instant,
  /** What the server found when it stored the visit. */
  admissionBasis: v.picklist(["not_evaluated", "covered", "no_current_period"]),
  recordedByAssignmentId: v.nullable(uuidText),
  createdAt: instant,
  /** Null while the visit is open, like its duration. */
  checkedOutAt: v.nullable(instant),
  durationSeconds: v.nullable(nonNegativeInteger),
  source: visitSourceSchema,
  recordedOffline: v.optional(v.boolean(), false),
  /** When a capture made offline reached the server. */
  syncedAt: v.optional(v.nullable(instant)),
  attestedArrivalAt: v.nullable(instant),
  confirmedAt: v.nullable(instant),
  retrospectiveReason: v.nullable(v.pipe(v.string(), v.maxLength(500))),
  confirmingStaffDisplayName: v.nullable(v.string()),
  /** A correction has taken the visit out of every count. */
  invalid: v.optional(v.boolean(), false),
  latestCorrectionId: v.optional(v.nullable(uuidText), null),
  branchWarning: v.optional(branchWarningSchema),
});

/** Each right holds at every branch when its business-wide flag is true, else at the listed branches. */
export const visitContextOutput = v.object({
  assignmentId: uuidText,
  businessTimezone: text(1, 100),
  canCheckOut: v.boolean(),
  checkOutBusinessWide: v.boolean(),
  checkOutBranchIds: v.array(uuidText),
  canRecordRetrospective: v.boolean(),
  retrospectiveBusinessWide: v.boolean(),
  retrospectiveBranchIds: v.array(uuidText),
  canCorrect: v.boolean(),
  correctBusinessWide: v.boolean(),
  correctBranchIds: v.array(uuidText),
});

/**
 * Has no arrival time, and being strict it refuses one: a caller with a time of its own must use
 * the offline or the retrospective call.
 */
export const recordVisitInput = v.strictObject({
  memberId: lowerCasedUuid,
  branchId: lowerCasedUuid,
  requestKey: visitRequestKeySchema,
  /** Fences the write: refused when the caller's assignment is another by now. */
  expectedAssignmentId: lowerCasedUuid,
});

/**
 * Both times must carry a zone, since a bare local time would not fix an instant: 10:00:00+05:30
 * is 04:30Z. Unlike a retrospective entry it asks for no reason.
 */
export const recordOfflineVisitInput = v.strictObject({
  memberId: lowerCasedUuid,
  branchId: lowerCasedUuid,
  requestKey: visitRequestKeySchema,
  expectedAssignmentId: lowerCasedUuid,
  /** The time of the tap on the phone. */
  arrivedAt: dateTimeWithOffset,
  deviceRecordedAt: v.optional(dateTimeWithOffset),
});

/**
 * Shared by retrospective entries, corrections and replacements, so their limits move together.
 * visitOutput caps retrospectiveReason at a literal 500, so a REASON_MAX_LENGTH above that would
 * let in a reason which the answer could not carry.
 */
const reason = trimmedText(1, REASON_MAX_LENGTH);

/**
 * The caller states both the time and why the visit was missed. Both are required, and the time
 * needs its offset.
 */
export const retrospectiveVisitInput = v.strictObject({
  memberId: lowerCasedUuid,
  branchId: lowerCasedUuid,
  expectedAssignmentId: lowerCasedUuid,
  arrivedAt: dateTimeWithOffset,
  reason,
  requestKey: visitRequestKeySchema,
});

/**
 * Carries neither a time nor an expectedAssignmentId. The check-out time comes from the server
 * clock, and a checkedOutAt sent along fails the parse.
 */
export const checkOutVisitInput = v.strictObject({ memberId: lowerCasedUuid, visitId: lowerCasedUuid, requestKey: visitRequestKeySchema });

export const resolveVisitInput = v.strictObject({ memberId: lowerCasedUuid, requestKey: visitRequestKeySchema });

/**
 * A null visit means that the key led to no recorded visit. It is a normal answer, not a refusal.
 */
export const resolveVisitOutput = v.object({ visit: v.nullable(visitOutput) });

/**
 * Accepts the limit as text or number from 1 to 100. The ceiling equals the cap on visits in
 * listVisitsOutput; raising it alone would permit a page that the answer's shape refuses.
 */
export const listVisitsInput = v.strictObject({ memberId: lowerCasedUuid, limit: v.optional(coercedIntegerFrom(1, 100), 25) });

export const listVisitsOutput = v.object({ visits: v.pipe(v.array(visitOutput), v.maxLength(100)) });

/**
 * Takes no limit and no cursor. A date must have the padded form and exist in the calendar, so
 * 2026-2-3 and 2026-02-30 both fail.
 */
export const attendanceDayVisitsInput = v.strictObject({
  branchId: lowerCasedUuid,
  /** Absent means the gym's current business date. */
  date: v.optional(isoDateSchema),
});

/**
 * Spread into the day rows and the notices, so both hold a member's name and number to the same
 * lengths.
 */
const memberLabelFields = {
  memberName: v.pipe(v.string(), v.maxLength(120)),
  memberNumber: v.pipe(v.string(), v.maxLength(MEMBER_NUMBER_MAX_LENGTH)),
};

/**
 * A visit as a row for display, with names beside the ids. It tells only whether the visit was
 * corrected, not by which correction, so a caller that wants to correct it must get the expected
 * revision elsewhere. Here admissionBasis is any string, not the closed list of visitOutput.
 */
export const attendanceDayVisitOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  ...memberLabelFields,
  branchId: uuidText,
  branchName: v.string(),
  arrivedAt: instant,
  source: visitSourceSchema,
  recordedOffline: v.optional(v.boolean(), false),
  syncedAt: v.optional(v.nullable(instant)),
  confirmedAt: v.nullable(instant),
  confirmingStaffDisplayName: v.nullable(v.string()),
  admissionBasis: v.string(),
  checkedOutAt: v.nullable(instant),
  durationSeconds: v.nullable(nonNegativeInteger),
  invalid: v.optional(v.boolean(), false),
  corrected: v.optional(v.boolean(), false),
  branchWarning: v.optional(branchWarningSchema),
});

/**
 * Returns the date and the timezone with the rows, so a caller that sent no date learns which day
 * it got. At most 200 visits fit.
 */
export const attendanceDayVisitsOutput = v.object({
  date: isoDateSchema,
  timezone: timezoneSchema,
  visits: v.pipe(v.array(attendanceDayVisitOutput), v.maxLength(200)),
});

/**
 * Spread into each kind below, because the kinds are separate strict objects. The field
 * expectedRevisionId may be null but not missing: a caller must say outright that it expects an
 * uncorrected visit.
 */
const correctionFields = {
  memberId: lowerCasedUuid,
  visitId: lowerCasedUuid,
  reason,
  /** The latest correction that the caller read; null when it expects an uncorrected visit. */
  expectedRevisionId: v.nullable(lowerCasedUuid),
  expectedAssignmentId: lowerCasedUuid,
  requestKey: visitRequestKeySchema,
};

/**
 * The kind picks one strict shape, and only that shape is applied. An "arrival" must bring
 * correctedArrivedAt and may not bring correctedCheckedOutAt; "checkout_remove" takes nothing
 * beyond the common fields. A new kind also needs an entry in the picklist of
 * visitCorrectionOutput.
 */
export const visitCorrectionInput = v.variant("kind", [
  v.strictObject({ kind: v.literal("invalidate"), ...correctionFields, linkedVisitId: v.optional(lowerCasedUuid) }),
  v.strictObject({ kind: v.literal("arrival"), ...correctionFields, correctedArrivedAt: dateTimeWithOffset }),
  v.strictObject({ kind: v.literal("checkout_set"), ...correctionFields, correctedCheckedOutAt: dateTimeWithOffset }),
  v.strictObject({ kind: v.literal("checkout_remove"), ...correctionFields }),
]);

/**
 * One flat shape serves the four kinds. The linked visit and the two corrected times are nullable
 * because an input carries at most one of them.
 */
export const visitCorrectionOutput = v.object({
  id: uuidText,
  visitId: uuidText,
  kind: v.picklist(["invalidate", "arrival", "checkout_set", "checkout_remove"]),
  reason: v.string(),
  linkedVisitId: v.nullable(uuidText),
  correctedArrivedAt: v.nullable(instant),
  correctedCheckedOutAt: v.nullable(instant),
  expectedRevisionId: v.nullable(uuidText),
  correctedByAssignmentId: uuidText,
  requestKey: visitRequestKeySchema,
  createdAt: instant,
});

/**
 * Durations cannot be negative but their changes can, hence the plain integers in effect. If a
 * visit from 10:00 to 11:00 has its arrival moved to 10:15, its duration falls from 3600 to 2700
 * seconds, a delta of -900 with no change in the visit count. Durations are nullable because an
 * open visit has none.
 */
export const visitCorrectionPreviewOutput = v.object({
  original: visitOutput,
  /** The visit as it would count after the correction. */
  effective: v.object({
    invalid: v.boolean(),
    arrivedAt: instant,
    checkedOutAt: v.nullable(instant),
    durationSeconds: v.nullable(nonNegativeInteger),
  }),
  effect: v.object({ visitCountDelta: integer, durationSecondsDelta: v.nullable(integer) }),
});

/**
 * Names no member: the token stands in for the memberId that the other writes carry. The token
 * must match exactly, without trimming or a change of case.
 */
export const scanPassInput = v.strictObject({
  token: memberPassTokenSchema,
  branchId: lowerCasedUuid,
  requestKey: visitRequestKeySchema,
  expectedAssignmentId: lowerCasedUuid,
});

/**
 * The very same schema, so a caller can send the body of its scan again unchanged to learn the
 * outcome. A field added to the scan is then wanted here too.
 */
export const resolvePassInput = scanPassInput;

/**
 * What a scan and its later lookup both report. The codes of basis are the three values of
 * admissionBasis in visitOutput, so change the two lists together.
 */
const scanOutcomeFields = {
  entitlement: v.optional(attendanceEntitlementOutput),
  visit: visitOutput,
  member: v.object({ id: uuidText, displayName: v.string(), memberNumber: v.string() }),
  /** For information only, not a decision to admit. */
  basis: v.object({ code: v.picklist(["covered", "no_current_period", "not_evaluated"]), accessExpiresAt: v.nullable(instant) }),
  alreadyCheckedInToday: v.boolean(),
};

export const scanPassOutput = v.object({ ...scanOutcomeFields, replayed: v.boolean() });

/**
 * Here status does the work of a flag: "not_found" comes without a visit, so the outcome fields
 * can be read only after "found".
 */
export const resolvePassOutput = v.variant("status", [
  v.object({ status: v.literal("found"), ...scanOutcomeFields }),
  v.object({ status: v.literal("not_found") }),
]);

export const homeBranchNoticesInput = v.strictObject({
  /** The home branch whose members are watched; the id stays as sent. */
  branchId: uuidText,
  cursor: v.optional(text(1, 256)),
  limit: v.optional(coercedIntegerFrom(1, 100), 25),
});

/**
 * Holds two branches, the member's own and the one visited. The flags invalid and corrected are
 * required here, whereas a day row fills them with false when absent.
 */
export const homeBranchNoticeOutput = v.object({
  visitId: uuidText,
  memberId: uuidText,
  ...memberLabelFields,
  homeBranchId: uuidText,
  visitedBranchId: uuidText,
  visitedBranchName: v.string(),
  arrivedAt: instant,
  noticedAt: instant,
  invalid: v.boolean(),
  corrected: v.boolean(),
  branchWarning: v.optional(branchWarningSchema),
});

/**
 * A caller passes nextCursor back as the cursor of its next request; null gives it nothing to
 * pass.
 */
export const homeBranchNoticesOutput = v.object({
  notices: v.pipe(v.array(homeBranchNoticeOutput), v.maxLength(100)),
  nextCursor: v.nullable(v.string()),
});

/**
 * This cursor is an id, not free text as in the notices, and is lower-cased like the other ids.
 */
export const visitCorrectionHistoryInput = v.strictObject({
  memberId: lowerCasedUuid,
  visitId: lowerCasedUuid,
  limit: v.optional(coercedIntegerFrom(1, 100), 50),
  cursor: v.optional(lowerCasedUuid),
});

/**
 * An absent nextCursor reads as null, so a caller need handle only one form of "no further page".
 */
export const visitCorrectionHistoryOutput = v.object({
  corrections: v.pipe(v.array(visitCorrectionOutput), v.maxLength(100)),
  nextCursor: v.optional(v.nullable(uuidText), null),
});

/**
 * The first two ids point at the mistaken visit, the target ids at the member and branch that
 * should have it. Both targets are required, even where only one of them changes. The expected
 * revision belongs to the mistaken visit.
 */
export const replaceVisitInput = v.strictObject({
  memberId: lowerCasedUuid,
  visitId: lowerCasedUuid,
  targetMemberId: lowerCasedUuid,
  targetBranchId: lowerCasedUuid,
  correctedArrivedAt: dateTimeWithOffset,
  reason,
  expectedRevisionId: v.nullable(lowerCasedUuid),
  expectedAssignmentId: lowerCasedUuid,
  requestKey: visitRequestKeySchema,
});

/**
 * Leaves out "not_evaluated", which visitOutput allows: a replacement must come with a finding
 * about the member's period.
 */
const replacementBasis = v.picklist(["covered", "no_current_period"]);

/**
 * The literals make this a description of success only: one visit leaves the source, one joins the
 * target, and the two deltas add up to 0. An ineligible replacement cannot be expressed in this
 * shape. Source and target each name a branch and a local date because the move may cross either.
 */
export const visitReplacementPreviewOutput = v.object({
  original: visitOutput,
  replacement: v.object({ memberId: uuidText, branchId: uuidText, arrivedAt: instant, admissionBasis: replacementBasis }),
  source: v.object({ branchId: uuidText, localDate: isoDateSchema, visitCountDelta: v.literal(-1) }),
  target: v.object({ branchId: uuidText, localDate: isoDateSchema, visitCountDelta: v.literal(1) }),
  eligibility: v.object({ eligible: v.literal(true), admissionBasis: replacementBasis }),
});

/**
 * Shared by the retrospective and the offline call, the two that accept a past arrival from the
 * caller. The const assertion keeps each message as a literal type instead of widening it to
 * string.
 */
const PAST_ARRIVAL_REFUSALS = [
  "arrival is outside the 7-day window",
  "arrival must not be in the future",
  "invalid branch",
  "member not found",
  "member was not active at arrival",
  "staff assignment changed",
  "visit not found",
] as const;

/**
 * Shared by the preview and the write, so a caller can handle both with the same cases. Some
 * messages concern a single kind, such as the linked visit of an invalidation.
 */
const CORRECTION_REFUSALS = [
  "an invalidated visit cannot be corrected",
  "arrival must not be in the future",
  "linked visit not found",
  "staff assignment changed",
  "the arrival must be before the check-out",
  "the arrival must stay on its day",
  "the check-out must be after the arrival",
  "the check-out must not be in the future",
  "the visit has no check-out",
  "the visit was corrected by somebody else",
  "visit not found",
] as const;

/**
 * When the answer to a write is lost, the caller can ask resolve, or resolvePass for a scan, with
 * the same requestKey instead of guessing. Correcting and replacing each have a preview that takes
 * the identical input, so the body shown to the user can be sent on unchanged. The pass calls have
 * no member in their path because the token leads to the member. Reading and appending corrections
 * share one path and differ by method.
 */
export const attendanceVisitsContract = {
  homeBranchNotices: declare({
    method: "GET",
    path: "/attendance/home-branch-notices",
    summary: "List other-branch visits for a branch's own members",
    input: homeBranchNoticesInput,
    output: homeBranchNoticesOutput,
    refuses: ["branch not found"],
  }),
  context: declare({
    method: "GET",
    path: "/attendance/visit-context",
    summary: "Current recording staff assignment for visit retries",
    output: visitContextOutput,
  }),
  record: declare({
    method: "POST",
    path: "/members/{memberId}/visits",
    successStatus: 201,
    summary: "Record a staff-observed visit for one member",
    input: recordVisitInput,
    output: visitOutput,
    refuses: ["invalid branch", "member is archived", "member not found", "staff assignment changed", "visit not found"],
  }),
  recordRetrospective: declare({
    method: "POST",
    path: "/members/{memberId}/visits/retrospective",
    successStatus: 201,
    summary: "Record an attested missed visit within seven days",
    input: retrospectiveVisitInput,
    output: visitOutput,
    refuses: PAST_ARRIVAL_REFUSALS,
  }),
  recordOffline: declare({
    method: "POST",
    path: "/members/{memberId}/visits/offline",
    successStatus: 201,
    summary: "Record a staff check-in captured offline within seven days",
    input: recordOfflineVisitInput,
    output: visitOutput,
    refuses: PAST_ARRIVAL_REFUSALS,
  }),
  checkOut: declare({
    method: "POST",
    path: "/members/{memberId}/visits/{visitId}/check-out",
    successStatus: 201,
    summary: "Check a recorded visit out with the server clock",
    input: checkOutVisitInput,
    output: visitOutput,
    refuses: ["an invalidated visit cannot be checked out", "visit already checked out", "visit not found"],
  }),
  list: declare({
    method: "GET",
    path: "/members/{memberId}/visits",
    summary: "List a member's visits, newest first",
    input: listVisitsInput,
    output: listVisitsOutput,
    refuses: ["member not found"],
  }),
  dayList: declare({
    method: "GET",
    path: "/attendance/visits",
    summary: "List a branch attendance day in business-local time",
    input: attendanceDayVisitsInput,
    output: attendanceDayVisitsOutput,
    refuses: ["branch not found"],
  }),
  resolve: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/visits/resolve",
    summary: "Resolve whether a pending visit attempt was recorded",
    input: resolveVisitInput,
    output: resolveVisitOutput,
  }),
  previewCorrection: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/visits/{visitId}/corrections/preview",
    summary: "Preview an attendance correction",
    input: visitCorrectionInput,
    output: visitCorrectionPreviewOutput,
    refuses: CORRECTION_REFUSALS,
  }),
  correct: declare({
    method: "POST",
    path: "/members/{memberId}/visits/{visitId}/corrections",
    successStatus: 201,
    summary: "Append an attendance correction",
    input: visitCorrectionInput,
    output: visitCorrectionOutput,
    refuses: CORRECTION_REFUSALS,
  }),
  scanPass: declare({
    method: "POST",
    path: "/attendance/pass-check-in",
    successStatus: 201,
    summary: "Record a live visit scanned from a member pass (informational, not an admission claim)",
    input: scanPassInput,
    output: scanPassOutput,
    refuses: ["invalid branch", "member is archived", "member not found", "member pass not found", "staff assignment changed", "visit not found"],
  }),
  resolvePass: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/attendance/pass-check-in/resolve",
    summary: "Resolve a stored pass-scan request key; never inserts",
    input: resolvePassInput,
    output: resolvePassOutput,
    refuses: ["member not found", "visit not found"],
  }),
  correctionHistory: declare({
    method: "GET",
    path: "/members/{memberId}/visits/{visitId}/corrections",
    summary: "Read staff-scoped correction history",
    input: visitCorrectionHistoryInput,
    output: visitCorrectionHistoryOutput,
  }),
  previewReplacement: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/visits/{visitId}/corrections/replacement/preview",
    summary: "Preview an atomic replacement without writing",
    input: replaceVisitInput,
    output: visitReplacementPreviewOutput,
  }),
  replace: declare({
    method: "POST",
    path: "/members/{memberId}/visits/{visitId}/corrections/replacement",
    successStatus: 201,
    summary: "Invalidate a mistaken visit and record its retrospective replacement atomically",
    input: replaceVisitInput,
    output: visitOutput,
  }),
};
