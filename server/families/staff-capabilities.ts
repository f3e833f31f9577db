/*
 * Lets an owner give staff capabilities to other staff and take them back. A grant joins an
 * assignment, a capability and a branch or null, and `revoke` marks the row instead of removing
 * it. Both procedures answer through `grantAnswer`, which reads the status off `revokedAt`.
 */
import { randomUUID } from "node:crypto";
import { type StaffCapability, staffRoleMayHoldCapability } from "@/contracts/staff-tiers";
import { isOwner } from "../calls/call";
import { family } from "../calls/family";
import { refuse } from "../calls/refusal";
import { branches } from "../records/gyms";
import { type Grant, isActive, staffAssignments, staffGrants } from "../records/staff";

export const staffCapabilitiesFamily = family("staffCapabilities", {
  grant: {
    allow: isOwner,
    run: ({ records, assignment: owner, now }, { assignmentId, capability, branchId }) => {
      const assignment = records.get(staffAssignments, assignmentId);
      // Unknown, owner and inactive assignments share one answer. The later checks rely on the
      // assignment existing.
      if (!assignment || assignment.role === "owner" || !isActive(assignment, now)) refuse(404, "active non-owner staff assignment not found");
      if (branchId !== null && records.need(branches, branchId, "branch not found").status !== "active") refuse(409, "target branch is deactivated");
      // Unlike finance grants, these also depend on the role: the contract decides which tier may
      // hold what.
      if (!staffRoleMayHoldCapability(assignment.role, capability)) refuse(409, "this staff tier cannot hold the requested capability");
      // Only an unrevoked row with the very same branch counts as held, so a withdrawn capability
      // can be granted again under a new id.
      const held = records.where(staffGrants, { assignmentId, capability, branchId, revokedAt: null });
      if (held.length > 0) refuse(409, "active staff capability grant already exists");
      const grant = records.put(staffGrants, {
        id: randomUUID(),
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
      const grant = records.need(staffGrants, grantId, "staff capability grant not found");
      // Keeps the first revocation's person and time from being overwritten.
      if (grant.revokedAt !== null) refuse(409, "staff capability grant is already revoked");
      return { grant: grantAnswer(records.put(staffGrants, { ...grant, revokedByAssignmentId: assignment.id, revokedAt: now })) };
    },
  },
});

/**
 * The status is derived on each answer and not stored, so it cannot disagree with `revokedAt`.
 */
function grantAnswer(grant: Grant) {
  return { ...grant, capability: grant.capability as StaffCapability, status: grant.revokedAt === null ? ("active" as const) : ("revoked" as const) };
}
