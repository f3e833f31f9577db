/*
 * Defines the shapes and HTTP declarations for time-limited access grants and for asking whether a
 * member may enter a branch. A grant request passes its strict field shape first, then the checks
 * that tie fields to each other, and is answered with the stored grant. Listing adds a status to
 * each grant and gives one head per kind. The context answer holds the assignmentId that a write
 * can send as expectedAssignmentId, and a requestKey lets a later resolve call find the grant
 * again.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  coercedIntegerFrom,
  dateTimeWithOffset,
  instant,
  integerFrom,
  lowerCasedUuid,
  text,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { staffCapabilitySchema } from "@/contracts/team/staff-capabilities";

export const accessGrantKindSchema = v.picklist(["trial", "provisional"]);

/**
 * The kind decides about the predecessor: accessGrantInput wants previousGrantId null for
 * "initial" and set for "extend" and "repeat".
 */
export const accessGrantCommandKindSchema = v.picklist(["initial", "extend", "repeat"]);

/**
 * Present on listed grants and heads; the answers to granting and resolving come without a status.
 */
export const accessGrantStatusSchema = v.picklist(["cancelled", "scheduled", "active", "expired"]);

export const attendanceEntitlementInput = v.strictObject({ memberId: uuidText, branchId: uuidText });

/** Whether a member may enter a branch now, and on what footing. */
export const attendanceEntitlementOutput = v.strictObject({
  state: v.picklist(["paid", "trial", "grace", "provisional", "expired", "unknown", "unavailable"]),
  allowed: v.boolean(),
  /** When the present footing ends; null when no end applies. */
  validUntil: v.nullable(instant),
  paymentStatus: v.picklist(["paid", "due", "not_required", "unknown"]),
  evaluatedAt: instant,
});

/**
 * Spread into two outputs so that a listed grant differs from a stored one by its status alone. A
 * field added here reaches both.
 */
const accessGrantFields = {
  id: uuidText,
  memberId: uuidText,
  kind: accessGrantKindSchema,
  commandKind: accessGrantCommandKindSchema,
  /** Null opens every branch. */
  branchId: v.nullable(uuidText),
  startsAt: instant,
  expiresAt: instant,
  requestedStartsAt: v.nullable(instant),
  approvedByAssignmentId: uuidText,
  approvedByDisplayName: v.nullable(v.string()),
  approvedAt: instant,
  reason: v.pipe(v.string(), v.maxLength(500)),
  requestKey: v.pipe(v.string(), v.maxLength(128)),
  /** The grant that this one extends or repeats. */
  previousGrantId: v.nullable(uuidText),
};

export const accessGrantOutput = v.object(accessGrantFields);

export const accessGrantListedOutput = v.object({ ...accessGrantFields, status: accessGrantStatusSchema });

/**
 * A short form of a grant that names it by grantId. The list answer carries one for each kind
 * beside the page, null where a kind has none.
 */
export const accessGrantHeadOutput = v.object({
  kind: accessGrantKindSchema,
  grantId: uuidText,
  approvedAt: instant,
  startsAt: instant,
  expiresAt: instant,
  status: accessGrantStatusSchema,
});

/**
 * Strict, so an unknown key is refused rather than dropped. The ids use uuidText and keep the
 * letter case they were sent in, unlike those of a grant request, which are lower-cased.
 */
export const accessGrantCancelInput = v.strictObject({
  memberId: uuidText,
  grantId: uuidText,
  expectedAssignmentId: uuidText,
  reason: trimmedText(1, REASON_MAX_LENGTH),
  requestKey: clientRefSchema,
});

export const accessGrantCancelOutput = v.strictObject({ id: uuidText, grantId: uuidText, cancelledAt: instant });

/**
 * Capabilities hold at most three entries, each with its own scope: a business-wide flag and a
 * list of branch ids.
 */
export const accessGrantContextOutput = v.object({
  assignmentId: uuidText,
  role: v.string(),
  serverNow: instant,
  timezone: v.string(),
  provisionalExpirySuggestion: instant,
  memberTrialsEnabled: v.boolean(),
  capabilities: v.pipe(v.array(v.object({ capability: staffCapabilitySchema, businessWide: v.boolean(), branchIds: v.array(uuidText) })), v.maxLength(3)),
});

/**
 * The limit is coerced because a query string carries text: "10" becomes 10, and an absent limit
 * becomes 50. Its ceiling of 100 matches the cap on grants in accessGrantListOutput, so raise the
 * two together.
 */
export const accessGrantListInput = v.strictObject({
  memberId: lowerCasedUuid,
  kind: v.optional(accessGrantKindSchema),
  limit: v.optional(coercedIntegerFrom(1, 100), 50),
  cursor: v.optional(text(1, 512)),
});

export const accessGrantListOutput = v.object({
  grants: v.pipe(v.array(accessGrantListedOutput), v.maxLength(100)),
  heads: v.object({ trial: v.nullable(accessGrantHeadOutput), provisional: v.nullable(accessGrantHeadOutput) }),
  nextCursor: v.nullable(v.string()),
  serverNow: instant,
});

/** How long an initial trial and every provisional grant may last, in calendar days. */
const GRANT_DAYS = { shortest: 3, longest: 7 };

/**
 * The nullable fields must be sent, if only as null, while expiresAt and durationDays may be left
 * out but not be null. Here durationDays is held only to a wide integer range, since the limit of
 * 3 to 7 days depends on kind and commandKind and comes in accessGrantInput.
 */
const accessGrantRequest = v.strictObject({
  memberId: lowerCasedUuid,
  kind: accessGrantKindSchema,
  commandKind: accessGrantCommandKindSchema,
  branchId: v.nullable(lowerCasedUuid),
  /** Null leaves the start to the server; so does a grant with neither duration nor expiry for its length. */
  startsAt: v.nullable(dateTimeWithOffset),
  expiresAt: v.optional(dateTimeWithOffset),
  durationDays: v.optional(integerFrom(1, 2_147_483_647)),
  previousGrantId: v.nullable(lowerCasedUuid),
  reason: trimmedText(1, REASON_MAX_LENGTH),
  requestKey: clientRefSchema,
  expectedAssignmentId: lowerCasedUuid,
});

/**
 * The checks run on the parsed value, so their parameter is the output type of the schema, not its
 * input type.
 */
type AccessGrantRequest = v.InferOutput<typeof accessGrantRequest>;

/** Several messages can come together. */
export const accessGrantInput = v.pipe(
  accessGrantRequest,
  v.forward(v.check(hasAllowedDuration, `access duration must be ${GRANT_DAYS.shortest}-${GRANT_DAYS.longest} calendar days`), ["durationDays"]),
  v.forward(
    v.check((grant) => grant.durationDays === undefined || grant.expiresAt === undefined, "choose days or an exact expiry"),
    ["durationDays"],
  ),
  v.forward(
    v.check((grant) => grant.commandKind !== "initial" || grant.previousGrantId === null, "an initial grant has no predecessor"),
    ["previousGrantId"],
  ),
  v.forward(
    v.check((grant) => grant.commandKind === "initial" || grant.previousGrantId !== null, "an extension or repeat names its predecessor"),
    ["previousGrantId"],
  ),
  v.forward(v.check(endsAfterItsStart, "expiry must be later than the start"), ["expiresAt"]),
);

/** A trial is extended or repeated for any time. */
function hasAllowedDuration({ kind, commandKind, durationDays }: AccessGrantRequest): boolean {
  // An absent duration has nothing to measure. An extended or repeated trial also leaves here, so
  // 30 more days pass for it, while a provisional extension goes on to the limits.
  if (durationDays === undefined || (kind === "trial" && commandKind !== "initial")) return true;
  // Both ends count: an initial trial of 3 or 7 days passes, one of 2 or 8 is refused.
  return durationDays >= GRANT_DAYS.shortest && durationDays <= GRANT_DAYS.longest;
}

/**
 * Without both ends there is nothing to compare, so a start left to the server passes.
 */
function endsAfterItsStart({ startsAt, expiresAt }: AccessGrantRequest): boolean {
  // Compares instants, not text, because the offsets may differ: 10:00+05:30 is 04:30Z and so
  // comes before 05:00Z on the same day, though its text sorts after. An expiry equal to the start
  // is refused.
  return startsAt === null || expiresAt === undefined || Date.parse(expiresAt) > Date.parse(startsAt);
}

export const accessGrantResolveInput = v.strictObject({ memberId: lowerCasedUuid, requestKey: clientRefSchema });

/**
 * The status selects the shape, so a caller must see "found" before it reads the grant.
 */
export const accessGrantResolveOutput = v.variant("status", [
  v.object({ status: v.literal("found"), grant: accessGrantOutput }),
  v.object({ status: v.literal("not_found") }),
]);

/**
 * Listing and granting share a path and differ by method. Each {memberId} in a path has a field of
 * the same name in that call's input, so rename them together.
 */
export const accessGrantsContract = {
  entitlement: declare({
    method: "GET",
    path: "/members/{memberId}/entitlement",
    input: attendanceEntitlementInput,
    output: attendanceEntitlementOutput,
    refuses: ["branch not found", "member not found"],
  }),
  cancel: declare({
    method: "POST",
    path: "/members/{memberId}/access-grants/cancel",
    input: accessGrantCancelInput,
    output: accessGrantCancelOutput,
  }),
  context: declare({
    method: "GET",
    path: "/access/grant-context",
    summary: "Access-grant context: actor, server time and scoped capabilities",
    output: accessGrantContextOutput,
  }),
  list: declare({
    method: "GET",
    path: "/members/{memberId}/access-grants",
    summary: "List a member's immutable access-grant history",
    input: accessGrantListInput,
    output: accessGrantListOutput,
  }),
  grant: declare({
    method: "POST",
    path: "/members/{memberId}/access-grants",
    successStatus: 201,
    summary: "Record a trial or provisional access grant",
    input: accessGrantInput,
    output: accessGrantOutput,
  }),
  resolve: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/access-grants/resolve",
    summary: "Resolve a stored access-grant request key",
    input: accessGrantResolveInput,
    output: accessGrantResolveOutput,
  }),
};
