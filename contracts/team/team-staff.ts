/*
 * Declares the calls on a gym's staff: pending invitations, the roster, the end of an assignment
 * and the move to another home branch. The roster nests the staff and finance grants in each
 * assignment, built from one shared shape with the capability lists of their own files. A move
 * sends a request key and the branch last seen, and its answer tells which grants were moved and
 * whether it was replayed.
 */
import * as v from "valibot";
import { invitableRoleSchema } from "@/contracts/account/account";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, emailSchema, instant, lowerCasedUuid, nonEmptyText, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { financeCapabilitySchema } from "./finance-capabilities";
import { staffCapabilitySchema } from "./staff-capabilities";

/** The roster carries an ended assignment for so long. */
export const TEAM_STAFF_ENDED_WINDOW_DAYS = 90;

export const teamStaffAssignmentStatusSchema = v.picklist(["active", "ended"]);

/**
 * Null stands for no name; an empty text fails, so screens need to handle null alone.
 */
const nullableName = v.nullable(nonEmptyText);
const nullableId = v.nullable(uuidText);

/**
 * Takes the capability's schema as a parameter, so both kinds of grant share their fields while
 * each keeps its own type of key. It has no status or revocation fields, as the roster shows
 * grants in force only.
 */
const grantInForce = <Capability extends v.GenericSchema>(capability: Capability) =>
  v.strictObject({ id: uuidText, capability, branchId: nullableId, branchName: nullableName, grantedAt: instant });

export const teamStaffStaffGrantOutput = grantInForce(staffCapabilitySchema);

export const teamStaffFinanceGrantOutput = grantInForce(financeCapabilitySchema);

/**
 * Strict inside a plain list: an unknown key in one assignment fails the whole roster. Here
 * `displayName` must not be empty, unlike in the lists of eligible assignments. `endReason` has
 * its own limit of 500, apart from `REASON_MAX_LENGTH` for reasons sent.
 */
export const teamStaffAssignmentOutput = v.strictObject({
  assignmentId: uuidText,
  displayName: nonEmptyText,
  role: nonEmptyText,
  status: teamStaffAssignmentStatusSchema,
  startsAt: instant,
  endsAt: v.nullable(instant),
  endReason: v.nullable(text(1, 500)),
  homeBranchId: nullableId,
  homeBranchName: nullableName,
  staffCapabilities: v.array(teamStaffStaffGrantOutput),
  financeGrants: v.array(teamStaffFinanceGrantOutput),
});

export const teamStaffListOutput = v.object({ assignments: v.array(teamStaffAssignmentOutput) });

/**
 * Roles are held to those that can be invited, so an invitation with any other role fails the
 * whole answer.
 */
export const staffInvitationsOutput = v.strictObject({
  invitations: v.array(v.strictObject({ id: uuidText, email: emailSchema, role: invitableRoleSchema, createdAt: instant, expiresAt: instant })),
});

/**
 * The reason may be left out, but one that is sent must have at least one character after
 * trimming.
 */
export const teamStaffEndAssignmentInput = v.strictObject({ assignmentId: uuidText, reason: v.optional(trimmedText(1, REASON_MAX_LENGTH)) });

/**
 * The literal leaves no other outcome: an assignment that did not end must come as a refusal.
 */
export const teamStaffEndAssignmentOutput = v.strictObject({ assignmentId: uuidText, status: v.literal("ended"), endsAt: instant });

/**
 * Ids are lower-cased so that the same id in another case compares equal as text. Null and absent
 * differ for the expected branch, so callers must not turn one into the other.
 */
export const teamStaffMoveBranchInput = v.strictObject({
  assignmentId: lowerCasedUuid,
  toBranchId: lowerCasedUuid,
  /** The home branch that the caller last saw: null for none, absent for no check. */
  expectedFromBranchId: v.nullish(lowerCasedUuid),
  requestKey: clientRefSchema,
  reason: trimmedText(1, REASON_MAX_LENGTH),
});

/**
 * The capability is plain text here, so one shape serves both staff and finance grants.
 * `newGrantId` may be null, so do not count on a successor for each grant.
 */
const movedGrant = v.strictObject({ grantId: uuidText, capability: nonEmptyText, newGrantId: nullableId });

/**
 * `fromBranchId` is null for somebody who had no home branch, while `toBranchId` is always set.
 */
export const teamStaffMoveBranchOutput = v.strictObject({
  assignmentId: uuidText,
  fromBranchId: nullableId,
  toBranchId: uuidText,
  reason: nonEmptyText,
  requestKey: nonEmptyText,
  staffGrantsMoved: v.array(movedGrant),
  financeGrantsMoved: v.array(movedGrant),
  createdAt: instant,
  replayed: v.boolean(),
});

/**
 * The refusals mix sentences and snake_case codes; both are matched as they stand, so do not even
 * out their style.
 */
export const teamStaffContract = {
  pendingInvitations: declare({
    method: "GET",
    path: "/staff-invitations",
    summary: "List pending staff invitations (owner only)",
    output: staffInvitationsOutput,
  }),
  list: declare({
    method: "GET",
    path: "/team/staff",
    summary: "List staff assignments with active scoped grants (owner only)",
    output: teamStaffListOutput,
  }),
  endAssignment: declare({
    method: "POST",
    path: "/team/staff/{assignmentId}/end",
    summary: "End a staff assignment, refused while cash work is open (owner only)",
    input: teamStaffEndAssignmentInput,
    output: teamStaffEndAssignmentOutput,
    refuses: [
      "assignment already ended",
      "assignment_has_open_cash_session",
      "assignment_has_pending_handover",
      "owner assignment cannot end",
      "staff assignment not found",
    ],
  }),
  moveBranch: declare({
    method: "POST",
    path: "/team/staff/{assignmentId}/move-branch",
    summary: "Move a staff home branch, re-scoping branch grants atomically (owner only)",
    input: teamStaffMoveBranchInput,
    output: teamStaffMoveBranchOutput,
    refuses: [
      "branch not found",
      "staff assignment has ended",
      "staff assignment not found",
      "staff branch move changed; reload the staff member",
      "staff member is already at this branch",
      "target branch is deactivated",
    ],
  }),
};
