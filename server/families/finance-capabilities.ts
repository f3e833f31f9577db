/*
 * Lets an owner list, hand out and withdraw finance rights, and lets a person read their own. A
 * grant is a row tied to an assignment, a capability and either one branch or null. Revoking
 * stamps that row instead of deleting it, so the list still shows it, and a later grant of the
 * same right makes a new row. Answers to the owner pass through `grantAnswer`, which works out the
 * status from `revokedAt`.
 */
import type { FinanceCapability } from "@/contracts/finance-capability-keys";
import { isOwner } from "../calls/call";
import { family } from "../calls/family";
import { refuse } from "../calls/refusal";
import { branches } from "../records/gyms";
import type { Records } from "../records/records";
import { financeGrants, type Grant, isActive, type StaffAssignment, staffAssignments } from "../records/staff";
import { staffName } from "../records/staff-names";

export const financeCapabilitiesFamily = family("financeCapabilities", {
  list: {
    allow: isOwner,
    // Grants come back in the reverse of stored order, revoked ones included. Owners are left out
    // of the eligible assignments by the same test that `grant` applies.
    run: ({ records, now }) => ({
      grants: records.all(financeGrants).toReversed().map(grantAnswer),
      eligibleAssignments: records
        .all(staffAssignments)
        .filter((assignment) => isActive(assignment, now) && assignment.role !== "owner")
        .map((assignment) => ({ assignmentId: assignment.id, displayName: staffName(records, assignment), role: assignment.role })),
    }),
  },

  mine: { run: ({ records, assignment }) => ownFinanceCapabilities(records, assignment) },

  grant: {
    allow: isOwner,
    // The checks run from the person to the branch to duplicates, and `refuse` ends the call, so
    // nothing is stored unless all of them pass.
    run: ({ records, assignment: owner, now }, { assignmentId, capability, branchId }) => {
      const assignment = records.get(staffAssignments, assignmentId);
      if (!assignment || assignment.role === "owner" || !isActive(assignment, now)) refuse(404, "active non-owner staff assignment not found");
      // A null branch ties the grant to no single branch, so there is nothing to look up.
      if (branchId !== null && records.need(branches, branchId, "branch not found").status !== "active") refuse(409, "target branch is deactivated");
      // A duplicate must match the branch exactly: a grant for one branch does not block the same
      // capability with a null branch. Revoked rows do not count.
      const held = records.where(financeGrants, { assignmentId, capability, branchId, revokedAt: null });
      if (held.length > 0) refuse(409, "active finance capability grant already exists");
      const grant = records.put(financeGrants, {
        id: crypto.randomUUID(),
        assignmentId,
        capability,
        branchId,
        grantedByAssignmentId: owner.id,
        grantedAt: now,
        revokedByAssignmentId: null,
        revokedAt: null,
      });
      return { grant: grantAnswer(grant) };
    },
  },

  revoke: {
    allow: isOwner,
    run: ({ records, assignment, now }, { grantId }) => {
      const grant = records.need(financeGrants, grantId, "finance capability grant not found");
      // A second revocation would overwrite who withdrew the grant first and when.
      if (grant.revokedAt !== null) refuse(409, "finance capability grant is already revoked");
      return { grant: grantAnswer(records.put(financeGrants, { ...grant, revokedByAssignmentId: assignment.id, revokedAt: now })) };
    },
  },
});

/** What a person may do with the gym's money, as they and their phone's copy read it. */
export function ownFinanceCapabilities(records: Records, assignment: StaffAssignment) {
  // An owner cannot receive grants through this family, so `ownerImplicit` tells the reader not to
  // judge an owner by this list.
  const grants = records.where(financeGrants, { assignmentId: assignment.id, revokedAt: null });
  return {
    role: assignment.role,
    ownerImplicit: assignment.role === "owner",
    grants: grants.map(({ capability, branchId }) => ({ capability: capability as FinanceCapability, branchId })),
  };
}

function grantAnswer(grant: Grant) {
  return { ...grant, capability: grant.capability as FinanceCapability, status: grant.revokedAt === null ? ("active" as const) : ("revoked" as const) };
}
