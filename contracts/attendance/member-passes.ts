/*
 * Defines the shapes and HTTP declarations for member passes, kept as a ledger of events. Issuing,
 * revoking and replacing each name the last event the caller read, so a change made in between is
 * refused as "pass history changed". The answer pairs the event with a token, which is null unless
 * a new pass was just committed. Listing and resolving return events without tokens, so a lost
 * token cannot be read again.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, coercedIntegerFrom, instant, lowerCasedUuid, text, uuidText } from "@/contracts/fields/fields";

/** The prefix and 32 bytes in URL-safe Base64. */
export const memberPassTokenSchema = v.pipe(v.string(), v.regex(/^tvkp1_[A-Za-z0-9_-]{43}$/, "malformed member pass token"));

/**
 * What was done, as opposed to the state of a pass: an "issue" event can carry the status
 * "revoked" once a later event has ended its pass.
 */
export const memberPassActionSchema = v.picklist(["issue", "revoke", "replace"]);

export const memberPassStatusSchema = v.picklist(["active", "revoked", "replaced"]);

export const memberPassEventOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  action: memberPassActionSchema,
  /** The earlier pass that the event revoked or replaced. */
  previousPassId: v.nullable(uuidText),
  actorAssignmentId: uuidText,
  actorDisplayName: v.nullable(v.string()),
  createdAt: instant,
  /** The status now of the pass that the event brought into being; null where it brought none. */
  status: v.nullable(memberPassStatusSchema),
});

/**
 * The same schema under a second name; a change to the event shape reaches the command answers
 * too.
 */
export const memberPassOutput = memberPassEventOutput;

/**
 * Shared by the ledger and the notices. The limit defaults to 50, and its ceiling of 100 equals
 * the cap on both answers.
 */
const page = {
  limit: v.optional(coercedIntegerFrom(1, 100), 50),
  cursor: v.optional(text(1, 512)),
};

export const memberPassListInput = v.strictObject({ memberId: lowerCasedUuid, ...page });

/**
 * The active pass stands beside the events, so a caller finds it without searching the pages; null
 * means there is none.
 */
export const memberPassListOutput = v.object({
  events: v.pipe(v.array(memberPassEventOutput), v.maxLength(100)),
  active: v.nullable(v.object({ passId: uuidText })),
  nextCursor: v.nullable(v.string()),
  serverNow: instant,
});

/**
 * The expectedEventId must be sent even for a first pass, as null. Leaving it out is refused, so a
 * caller cannot skip the check by oversight.
 */
export const memberPassIssueInput = v.strictObject({
  memberId: lowerCasedUuid,
  /** The newest event that the caller read, null for an empty ledger. */
  expectedEventId: v.nullable(lowerCasedUuid),
  requestKey: clientRefSchema,
  expectedAssignmentId: lowerCasedUuid,
});

/**
 * Here expectedEventId cannot be null, since a pass to revoke or replace implies an earlier event.
 * One shape serves two paths, so the action must agree with the path: the revoke call refuses
 * "replace".
 */
export const memberPassCommandInput = v.strictObject({
  memberId: lowerCasedUuid,
  action: v.picklist(["revoke", "replace"]),
  passId: lowerCasedUuid,
  expectedEventId: lowerCasedUuid,
  requestKey: clientRefSchema,
  expectedAssignmentId: lowerCasedUuid,
});

export const memberPassTokenOutput = v.object({
  event: memberPassOutput,
  /** Present once, in the answer that commits an issue or a replacement. */
  token: v.nullable(memberPassTokenSchema),
});

export const memberPassResolveInput = v.strictObject({ memberId: lowerCasedUuid, requestKey: clientRefSchema });

/**
 * Confirms that a command was stored but has no field for a token. A caller that lost the token
 * has to replace the pass.
 */
export const memberPassResolveOutput = v.variant("status", [
  v.object({ status: v.literal("found"), event: memberPassOutput }),
  v.object({ status: v.literal("not_found") }),
]);

/**
 * Takes paging alone, with no member, because the notices run across members.
 */
export const memberPassNoticesInput = v.strictObject(page);

/**
 * Adds the member's name and number, which the ledger of a single member does not need, and leaves
 * out the pass ids and the status.
 */
export const memberPassNoticeOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  memberNumber: v.string(),
  memberDisplayName: v.string(),
  action: memberPassActionSchema,
  actorAssignmentId: uuidText,
  actorDisplayName: v.nullable(v.string()),
  createdAt: instant,
});

export const memberPassNoticesOutput = v.object({
  notices: v.pipe(v.array(memberPassNoticeOutput), v.maxLength(100)),
  nextCursor: v.nullable(v.string()),
  serverNow: instant,
});

/**
 * A caller lists first, takes the newest event's id and sends it with its command. Issuing is
 * refused while a pass is active; replacing is the way to a new token then.
 */
export const memberPassesContract = {
  list: declare({
    method: "GET",
    path: "/members/{memberId}/passes",
    summary: "List a member's immutable pass event ledger with its active head",
    input: memberPassListInput,
    output: memberPassListOutput,
    refuses: ["member not found"],
  }),
  issue: declare({
    method: "POST",
    path: "/members/{memberId}/passes",
    successStatus: 201,
    summary: "Issue a member pass; the one-time token arrives only on fresh commit",
    input: memberPassIssueInput,
    output: memberPassTokenOutput,
    refuses: ["an active member pass already exists", "member is archived", "member not found", "pass history changed", "staff assignment changed"],
  }),
  revoke: declare({
    method: "POST",
    path: "/members/{memberId}/passes/{passId}/revoke",
    successStatus: 201,
    summary: "Revoke the member active pass; earlier copies stop working",
    input: memberPassCommandInput,
    output: memberPassTokenOutput,
    refuses: ["member pass not found", "pass history changed", "staff assignment changed", "this call revokes passes only"],
  }),
  notices: declare({
    method: "GET",
    path: "/pass-notices",
    summary: "Pass-change notification ledger for owner and admin staff (pending confirmation)",
    input: memberPassNoticesInput,
    output: memberPassNoticesOutput,
  }),
  replace: declare({
    method: "POST",
    path: "/members/{memberId}/passes/{passId}/replace",
    successStatus: 201,
    summary: "Replace the pass; earlier copies stop working and a new token is shown once",
    input: memberPassCommandInput,
    output: memberPassTokenOutput,
  }),
  resolve: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/passes/resolve",
    summary: "Resolve a stored pass command key; never a token",
    input: memberPassResolveInput,
    output: memberPassResolveOutput,
  }),
};
