/*
 * Describes member records as they cross the API: creating, reading, listing, searching, changing
 * and archiving them, their referral, and the invitation that links a member to an account. Small
 * field schemas are built into input and output objects, often by spreading the entries of
 * another, so a change to a shared one reaches several routes. membersContract then ties the
 * objects to paths and named refusals. The last part holds what the members' own application
 * reads, with separate strict schemas.
 */
import * as v from "valibot";
import { attendanceEntitlementOutput } from "@/contracts/attendance/access-grants";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  coercedIntegerFrom,
  emailSchema,
  instant,
  isoDateSchema,
  lowerCasedUuid,
  mobileNumberSchema,
  nameText,
  nonEmptyText,
  nonNegativeInteger,
  text,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { NAME_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { MEMBER_NUMBER_MAX_LENGTH, MEMBER_STATUSES, MEMBERSHIP_FILTERS, MEMBERSHIP_STATES, memberSearchMaxLength } from "./member-values";
import { planKindSchema } from "./membership-plans";

/** The gym's own number for a member; any text, not only digits. */
export const memberNumberSchema = trimmedText(1, MEMBER_NUMBER_MAX_LENGTH);

export const memberDisplayNameSchema = nameText(NAME_MAX_LENGTH);

export const memberStatusSchema = v.picklist(MEMBER_STATUSES);

/**
 * "expiring_soon" can be asked for as a filter but is not a state: an answer shows it through the
 * expiringSoon flag beside the state.
 */
export const membershipFilterSchema = v.picklist(MEMBERSHIP_FILTERS);

export const memberIdInput = v.strictObject({ memberId: uuidText });

/**
 * Optional fields may be left out but not sent as null, unlike phone and email in an update. The
 * member number may be absent too, yet memberOutput needs a string, so one has to be assigned
 * before the answer is built.
 */
export const createMemberInput = v.strictObject({
  displayName: memberDisplayNameSchema,
  memberNumber: v.optional(memberNumberSchema),
  phone: v.optional(mobileNumberSchema),
  email: v.optional(emailSchema),
  homeBranchId: v.optional(uuidText),
  requestKey: v.optional(clientRefSchema),
});

/** Null clears a field and counts as a change; an absent field stays as it is. */
export const updateMemberInput = v.pipe(
  v.strictObject({
    memberId: uuidText,
    displayName: v.optional(memberDisplayNameSchema),
    phone: v.optional(v.nullable(mobileNumberSchema)),
    email: v.optional(v.nullable(emailSchema)),
  }),
  v.check(
    ({ displayName, phone, email }) => displayName !== undefined || phone !== undefined || email !== undefined,
    "Provide at least one profile field to change.",
  ),
);

/**
 * Null clears the home branch, but the key itself must be present: a request with just the
 * memberId is refused, so a forgotten field cannot clear anything.
 */
export const changeHomeBranchInput = v.strictObject({ ...memberIdInput.entries, homeBranchId: v.nullable(uuidText) });

/**
 * Shared by list and search so that both narrow in the same way. A filter left out stays
 * undefined; no default status is filled in here.
 */
const filterFields = {
  homeBranchId: v.optional(uuidText),
  status: v.optional(memberStatusSchema),
  membership: v.optional(membershipFilterSchema),
};

/**
 * The limit may arrive as text, as it does in a query string: "40" becomes 40, a missing limit
 * becomes 25, and 0 or 101 is refused. A cursor handed out by the list must fit in 256 characters,
 * or it cannot be sent back.
 */
export const listMembersInput = v.strictObject({
  cursor: v.optional(text(1, 256)),
  limit: v.optional(coercedIntegerFrom(1, 100), 25),
  ...filterFields,
});

/**
 * Takes no cursor or limit, and being strict it refuses them, so a search cannot be paged.
 */
export const searchMembersInput = v.strictObject({ query: trimmedText(1, memberSearchMaxLength), ...filterFields });

/**
 * Number, name, phone and email are plain strings here, without the input rules, so a stored value
 * that those rules would refuse can still be read.
 */
export const memberOutput = v.object({
  id: uuidText,
  memberNumber: v.string(),
  displayName: v.string(),
  phone: v.nullable(v.string()),
  email: v.nullable(v.string()),
  homeBranchId: v.nullable(uuidText),
  status: memberStatusSchema,
  createdAt: instant,
  updatedAt: instant,
});

/** The member's membership at the gym's business date, with the period that the state speaks of. */
export const membershipSummarySchema = v.object({
  state: v.picklist(MEMBERSHIP_STATES),
  expiringSoon: v.boolean(),
  planKind: v.nullable(planKindSchema),
  startDate: v.nullable(isoDateSchema),
  lastValidDate: v.nullable(isoDateSchema),
});

/**
 * The member's fields stay at the top level and the membership is nested beside them.
 * Single-member answers use memberOutput and so come without a membership.
 */
export const memberListItemOutput = v.object({ ...memberOutput.entries, membership: membershipSummarySchema });

/**
 * The cap of 100 equals the largest limit of listMembersInput; raise them together, or a full page
 * fails this schema. A null nextCursor must not be sent back, because the input takes a string or
 * nothing.
 */
export const listMembersOutput = v.object({
  members: v.pipe(v.array(memberListItemOutput), v.maxLength(100)),
  nextCursor: v.nullable(v.string()),
});

export const searchMembersOutput = v.object({ members: v.pipe(v.array(memberListItemOutput), v.maxLength(25)) });

/**
 * A referrer who is a member appears in referrerMemberId and referrerMemberName, a typed one in
 * referrerName. The credit can be read here but has no field in setMemberReferralInput, which
 * refuses unknown keys.
 */
export const memberReferralOutput = v.object({
  memberId: uuidText,
  referrerMemberId: v.nullable(uuidText),
  referrerMemberName: v.nullable(v.string()),
  /** The name as typed, of a referrer who is no member. */
  referrerName: v.nullable(text(0, 120)),
  groupLabel: v.nullable(text(0, 80)),
  referralCreditMinor: v.nullable(nonNegativeInteger),
  note: v.nullable(text(0, 500)),
  createdAt: instant,
});

export const getMemberReferralInput = v.strictObject({ memberId: lowerCasedUuid });

/**
 * Null stands for a member without a referral; an unknown member is a refusal instead.
 */
export const getMemberReferralOutput = v.object({ referral: v.nullable(memberReferralOutput) });

/**
 * Absent and null count alike in the check, so it fails just when both referrers hold a value. An
 * id with a null name passes, and so does a request with neither. The issue is forwarded to
 * referrerName so that a form can show it at that field. The two ids are not compared here; a
 * member who refers themselves is refused by the route.
 */
export const setMemberReferralInput = v.pipe(
  v.strictObject({
    memberId: lowerCasedUuid,
    referrerMemberId: v.optional(v.nullable(lowerCasedUuid)),
    referrerName: v.optional(v.nullable(trimmedText(1, 120))),
    groupLabel: v.optional(v.nullable(trimmedText(1, 80))),
    note: v.optional(v.nullable(trimmedText(1, 500))),
  }),
  v.forward(
    v.check(
      ({ referrerMemberId, referrerName }) => (referrerMemberId ?? null) === null || (referrerName ?? null) === null,
      "Choose one referrer: an existing member or a typed name, not both.",
    ),
    ["referrerName"],
  ),
);

/**
 * Unlike the read, this is not nullable: a referral object comes back even when the request named
 * no referrer.
 */
export const setMemberReferralOutput = v.object({ referral: memberReferralOutput });

export const memberInvitationIssueOutput = v.strictObject({
  status: v.literal("invited"),
  memberId: uuidText,
  expiresAt: instant,
  replacedPrevious: v.boolean(),
});

/**
 * The home branch has a route of its own, and updateMemberInput refuses that field. Search is a
 * POST that carries its query as input, so changesNothingShown marks it as a call that alters
 * nothing on view. Archive and restore share one input and output, and the status in the answer
 * tells them apart.
 */
export const membersContract = {
  create: declare({
    method: "POST",
    path: "/members",
    summary: "Create a member record",
    successStatus: 201,
    input: createMemberInput,
    output: memberOutput,
    refuses: ["member number is already taken", "the home branch is not an active branch"],
  }),
  get: declare({
    method: "GET",
    path: "/members/{memberId}",
    summary: "Read one member by exact id",
    input: memberIdInput,
    output: memberOutput,
    refuses: ["member not found"],
  }),
  list: declare({
    method: "GET",
    path: "/members",
    summary: "List members with a bounded cursor page",
    input: listMembersInput,
    output: listMembersOutput,
    refuses: ["the list has changed; load it again"],
  }),
  search: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/search",
    summary: "Search by exact member number or name or phone prefix",
    input: searchMembersInput,
    output: searchMembersOutput,
  }),
  update: declare({
    method: "PATCH",
    path: "/members/{memberId}",
    summary: "Change profile fields of one member",
    input: updateMemberInput,
    output: memberOutput,
    refuses: ["member not found"],
  }),
  changeHomeBranch: declare({
    method: "POST",
    path: "/members/{memberId}/home-branch",
    summary: "Change or clear the home branch of one member",
    input: changeHomeBranchInput,
    output: memberOutput,
    refuses: ["branch not found", "member not found", "the branch is deactivated"],
  }),
  archive: declare({
    method: "POST",
    path: "/members/{memberId}/archive",
    summary: "Archive one member (reversible, not erasure)",
    input: memberIdInput,
    output: memberOutput,
    refuses: ["member not found"],
  }),
  restore: declare({
    method: "POST",
    path: "/members/{memberId}/restore",
    summary: "Restore one archived member",
    input: memberIdInput,
    output: memberOutput,
    refuses: ["member not found"],
  }),
  referral: declare({
    method: "GET",
    path: "/members/{memberId}/referral",
    summary: "Read the referral on one member, or null",
    input: getMemberReferralInput,
    output: getMemberReferralOutput,
    refuses: ["member not found"],
  }),
  setReferral: declare({
    method: "PUT",
    path: "/members/{memberId}/referral",
    summary: "Create or replace the referral on one member (owner/admin)",
    input: setMemberReferralInput,
    output: setMemberReferralOutput,
    refuses: ["a member cannot refer themselves", "member not found", "referring member not found"],
  }),
  sendInvitation: declare({
    method: "POST",
    path: "/members/{memberId}/invitations",
    summary: "Send the member-app invitation for one member (owner, admin or reception)",
    input: memberIdInput,
    output: memberInvitationIssueOutput,
    refuses: ["member not found", "the member has no usable email address", "the member is already linked to an account", "the member is archived"],
  }),
};

// Records of the members' own application.

export const memberInvitationTokenInput = v.strictObject({ token: trimmedText(1, 512) });

/**
 * The claim answer spreads these entries, so a field added here appears in both. The ids belong to
 * the claim alone; this strict object refuses them.
 */
export const memberInvitationPreviewOutput = v.strictObject({
  businessName: nonEmptyText,
  memberNumber: nonEmptyText,
  memberDisplayName: nonEmptyText,
  alreadyLinked: v.boolean(),
});

export const memberInvitationClaimOutput = v.strictObject({
  ...memberInvitationPreviewOutput.entries,
  linkId: uuidText,
  businessId: uuidText,
  memberId: uuidText,
});

/**
 * These bounds are instants, while membershipSummarySchema gives calendar dates; the two cannot be
 * compared without the gym's timezone.
 */
export const linkedMemberCurrentPeriodSchema = v.strictObject({ planName: nonEmptyText, startsAt: instant, endsAt: instant });

/**
 * A null departedAt means that no departure is known for the visit.
 */
export const linkedMemberVisitSchema = v.strictObject({ arrivedAt: instant, departedAt: v.nullable(instant) });

/**
 * "unknown" is the one state that passes, so another state has to be added here before a server
 * can send it.
 */
export const linkedMemberBranchAccessSchema = v.strictObject({ state: v.literal("unknown"), homeBranchName: v.nullable(nonEmptyText) });

export const linkedMemberUnavailableSchema = v.strictObject({ gymName: nonEmptyText, availability: v.literal("unavailable") });

/**
 * Entitlements may be missing altogether, which differs from an empty list, so a reader must
 * handle both.
 */
export const linkedMemberAvailableSchema = v.strictObject({
  gymName: nonEmptyText,
  availability: v.literal("available"),
  timezone: text(1, 64),
  businessDate: isoDateSchema,
  memberNumber: nonEmptyText,
  memberStatus: memberStatusSchema,
  currentPeriod: v.nullable(linkedMemberCurrentPeriodSchema),
  recentVisits: v.pipe(v.array(linkedMemberVisitSchema), v.maxLength(50)),
  branchAccess: linkedMemberBranchAccessSchema,
  entitlements: v.optional(v.array(v.strictObject({ ...attendanceEntitlementOutput.entries, branchName: nonEmptyText }))),
});

/**
 * The availability value selects the schema before the other fields are checked. A gym sent as
 * "unavailable" with a memberNumber is refused, so test availability before reading more than
 * gymName.
 */
export const linkedMemberGymSchema = v.variant("availability", [linkedMemberAvailableSchema, linkedMemberUnavailableSchema]);

export const linkedMembersOutput = v.strictObject({ links: v.array(linkedMemberGymSchema) });

export const linkedMembers = declare({
  method: "GET",
  path: "/me/linked-members",
  summary: "Signed-in member's own linked gyms",
  output: linkedMembersOutput,
});
