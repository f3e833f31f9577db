/*
 * Declares the calls that list, grant and revoke powers over a gym's money, with valibot schemas
 * for what goes in and comes out. One grant record serves the list, the answer to a grant and the
 * answer to a revocation, while `mine` answers with a shorter one. Strict objects fail on an
 * unknown key; the plain ones drop it from the parsed result.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, nonEmptyText, uuidText } from "@/contracts/fields/fields";
import { FINANCE_CAPABILITY_KEYS } from "./finance-capability-keys";

/**
 * The keys come from the table of areas, so a key added there is accepted here at once. A key that
 * is not in it fails the whole record around it.
 */
export const financeCapabilitySchema = v.picklist(FINANCE_CAPABILITY_KEYS);

/** Null grants the capability at all branches; the field itself must be there. */
const grantScope = v.nullable(uuidText);

/**
 * Leaving out `branchId` fails, so nobody grants every branch by forgetting a field: that takes an
 * explicit null.
 */
export const financeCapabilityGrantInput = v.strictObject({
  assignmentId: uuidText,
  capability: financeCapabilitySchema,
  branchId: grantScope,
});

/**
 * The field bears the name of the placeholder in the path of `revoke`; rename both together.
 */
export const financeCapabilityRevokeInput = v.strictObject({ grantId: uuidText });

/** Grants are never deleted: a revoked one stays as history. */
export const financeCapabilityGrantOutput = v.object({
  id: uuidText,
  assignmentId: uuidText,
  capability: financeCapabilitySchema,
  branchId: grantScope,
  grantedByAssignmentId: uuidText,
  grantedAt: instant,
  revokedByAssignmentId: v.nullable(uuidText),
  revokedAt: v.nullable(instant),
  status: v.picklist(["active", "revoked"]),
});

/**
 * The role is free text, not a picklist, so a role unknown to this code still parses.
 * `displayName` may be empty.
 */
export const financeCapabilityEligibleAssignmentOutput = v.strictObject({ assignmentId: uuidText, displayName: v.string(), role: nonEmptyText });

/** A grant whose assignment is not eligible belongs to somebody who has left. */
export const financeCapabilityListOutput = v.object({
  grants: v.array(financeCapabilityGrantOutput),
  eligibleAssignments: v.array(financeCapabilityEligibleAssignmentOutput),
});

/**
 * The new grant comes back as a full record, with its id, which a later revocation needs.
 */
export const financeCapabilityCreateOutput = v.object({ grant: financeCapabilityGrantOutput });

export const financeCapabilityRevokeOutput = v.object({ grant: financeCapabilityGrantOutput });

/**
 * Carries no grant id, so a grant read from here cannot be revoked by it.
 */
export const financeCapabilityOwnGrantOutput = v.strictObject({ capability: financeCapabilitySchema, branchId: grantScope });

/**
 * Read `ownerImplicit` before `grants`: for an owner, an empty list does not mean that a power is
 * lacking.
 */
export const financeCapabilityMineOutput = v.object({
  role: nonEmptyText,
  /** The owner holds every capability at every branch without grants. */
  ownerImplicit: v.boolean(),
  grants: v.array(financeCapabilityOwnGrantOutput),
});

/**
 * The refusals are matched by their exact words, and several also stand in `TeamRefusal`, so a
 * changed wording must change there too.
 */
export const financeCapabilitiesContract = {
  list: declare({
    method: "GET",
    path: "/finance-capabilities",
    summary: "List finance capability grants and eligible assignments (owner only)",
    output: financeCapabilityListOutput,
  }),
  mine: declare({
    method: "GET",
    path: "/finance-capabilities/mine",
    summary: "List the caller's own active finance capabilities for the selected business",
    output: financeCapabilityMineOutput,
  }),
  grant: declare({
    method: "POST",
    path: "/finance-capabilities",
    successStatus: 201,
    summary: "Grant an invoice capability (owner only)",
    input: financeCapabilityGrantInput,
    output: financeCapabilityCreateOutput,
    refuses: [
      "active finance capability grant already exists",
      "active non-owner staff assignment not found",
      "branch not found",
      "target branch is deactivated",
      "this staff tier cannot hold the requested capability",
    ],
  }),
  revoke: declare({
    method: "DELETE",
    path: "/finance-capabilities/{grantId}",
    summary: "Revoke an invoice capability grant (owner only)",
    input: financeCapabilityRevokeInput,
    output: financeCapabilityRevokeOutput,
    refuses: ["finance capability grant is already revoked", "finance capability grant not found"],
  }),
};
