/*
 * Lets the owner list, give and revoke finance rights, and lets staff read their own. Giving and
 * revoking go through the shared grant functions, steered by the powers object below. The reading
 * of a person's own rights is also used by the phone sync, both in its answer and in the mark that
 * tells one set of rights from another.
 */
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import { isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { financeGrants, isActive, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import type { Records } from "@/server/store/records";
import { giveGrant, grantAnswer, type Powers, revokeGrant } from "./owner-grants";

/** Any of them can be given to any role. */
const FINANCE_POWERS: Powers<FinanceCapability> = { kind: financeGrants, name: "finance capability", mayHold: () => true };

export const financeCapabilitiesFamily = family("financeCapabilities", {
  list: {
    allow: isOwner,
    // Grants come newest first, revoked ones included. Owners are not offered as receivers, since
    // they hold every right without a grant.
    run: ({ records, now }) => ({
      grants: records
        .all(financeGrants)
        .toReversed()
        .map((grant) => grantAnswer<FinanceCapability>(grant)),
      eligibleAssignments: records
        .all(staffAssignments)
        .filter((assignment) => isActive(assignment, now) && assignment.role !== "owner")
        .map((assignment) => ({ assignmentId: assignment.id, displayName: staffName(records, assignment), role: assignment.role })),
    }),
  },

  mine: { run: ({ records, assignment }) => ownFinanceCapabilities(records, assignment) },

  grant: { allow: isOwner, run: (call, wanted) => ({ grant: giveGrant(call, FINANCE_POWERS, wanted) }) },

  revoke: { allow: isOwner, run: (call, named) => ({ grant: revokeGrant(call, FINANCE_POWERS, named) }) },
});

/** What a person may do with the gym's money, as they and their phone's copy read it. */
export function ownFinanceCapabilities(records: Records, assignment: StaffAssignment) {
  // Only unrevoked grants of this very assignment count. A changed result also changes the sync's
  // caller mark, which makes the phone's open payment reports be sent anew.
  const grants = records.where(financeGrants, { assignmentId: assignment.id, revokedAt: null });
  return {
    role: assignment.role,
    ownerImplicit: assignment.role === "owner",
    grants: grants.map(({ capability, branchId }) => ({ capability: capability as FinanceCapability, branchId })),
  };
}
