/*
 * Declares the calls by which an owner grants, revokes and lists the capabilities of staff outside
 * finance. The capabilities and tiers come from the lists in `staff-tiers`, which also decide what
 * a role may hold. A grant answers with a record whose id is what a revocation takes, and both
 * answers use the record of the list.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, nonEmptyText, uuidText } from "@/contracts/fields/fields";
import { STAFF_CAPABILITIES, STAFF_CAPABILITY_TIERS } from "./staff-tiers";

/**
 * Finance keys are not in this list, so a grant of "finance.payment.confirm" fails here.
 */
export const staffCapabilitySchema = v.picklist(STAFF_CAPABILITIES);

/**
 * Takes the tier names, not roles: "reception" fails, while its tier "attendance_staff" passes.
 */
export const staffCapabilityTierSchema = v.picklist(STAFF_CAPABILITY_TIERS);

/**
 * The schema does not check whether the assignment's tier allows the capability; that has a
 * refusal of its own in `grant`.
 */
export const staffCapabilityGrantInput = v.strictObject({
  assignmentId: uuidText,
  capability: staffCapabilitySchema,
  /** Null grants at every branch of the gym. */
  branchId: v.nullable(uuidText),
});

export const staffCapabilityRevokeInput = v.strictObject({ grantId: uuidText });

/**
 * Each field is checked alone: the schema does not compare `status` with `revokedAt` or
 * `revokedByAssignmentId`.
 */
export const staffCapabilityGrantOutput = v.object({
  id: uuidText,
  assignmentId: uuidText,
  capability: staffCapabilitySchema,
  branchId: v.nullable(uuidText),
  grantedByAssignmentId: uuidText,
  grantedAt: instant,
  revokedByAssignmentId: v.nullable(uuidText),
  revokedAt: v.nullable(instant),
  status: v.picklist(["active", "revoked"]),
});

export const staffCapabilityCreateOutput = v.object({ grant: staffCapabilityGrantOutput });

export const staffCapabilityRevokeOutput = v.object({ grant: staffCapabilityGrantOutput });

/**
 * Strict, so one unknown key in one assignment fails the whole list.
 */
export const staffCapabilityEligibleAssignmentOutput = v.strictObject({ assignmentId: uuidText, displayName: v.string(), role: nonEmptyText });

/**
 * The two lists are separate and joined by `assignmentId`; the schema does not require that each
 * grant finds its assignment.
 */
export const staffCapabilityListOutput = v.object({
  grants: v.array(staffCapabilityGrantOutput),
  eligibleAssignments: v.array(staffCapabilityEligibleAssignmentOutput),
});

/**
 * "active staff capability grant already exists" fits the pattern `active ${string} grant already
 * exists` in `TeamRefusal`; keep to that form when rewording.
 */
export const staffCapabilitiesContract = {
  grant: declare({
    method: "POST",
    path: "/staff-capabilities",
    successStatus: 201,
    summary: "Grant a staff capability (owner only)",
    input: staffCapabilityGrantInput,
    output: staffCapabilityCreateOutput,
    refuses: [
      "active staff capability grant already exists",
      "active non-owner staff assignment not found",
      "branch not found",
      "target branch is deactivated",
      "this staff tier cannot hold the requested capability",
    ],
  }),
  revoke: declare({
    method: "DELETE",
    path: "/staff-capabilities/{grantId}",
    summary: "Revoke a staff capability grant (owner only)",
    input: staffCapabilityRevokeInput,
    output: staffCapabilityRevokeOutput,
    refuses: ["staff capability grant is already revoked", "staff capability grant not found"],
  }),
  list: declare({
    method: "GET",
    path: "/staff-capabilities",
    summary: "List staff capability grants and eligible assignments (owner only)",
    output: staffCapabilityListOutput,
  }),
};
