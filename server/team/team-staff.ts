/*
 * Answers the owner's calls about the team: invitations that wait, the roster, the end of an
 * assignment and the move to another home branch. The two writes make their checks first and
 * refuse with a reason before anything is put. Nothing is removed: an end or a revocation is a
 * stamp on the record. A move carries the grants of both kinds along through moveGrants, while an
 * end leaves the grants as they are.
 */
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { StaffCapability } from "@/contracts/team/staff-tiers";
import { TEAM_STAFF_ENDED_WINDOW_DAYS } from "@/contracts/team/team-staff";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { cashHandovers, cashSessions, drawerHolder } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { financeGrants, type Grant, type StaffAssignment, staffAssignments, staffGrants } from "@/server/records/team/staff";
import { isPending, staffInvitations } from "@/server/records/team/staff-invitations";
import { staffName } from "@/server/records/team/staff-names";
import type { RecordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

const DAY = 86_400_000;

export const teamStaffFamily = family("teamStaff", {
  pendingInvitations: {
    allow: isOwner,
    // Turned round so that the invitation stored last comes first. The inviter is left out of the
    // answer.
    run: ({ records, now }) => ({
      invitations: records
        .all(staffInvitations)
        .filter((invitation) => isPending(invitation, now))
        .toReversed()
        .map(({ id, email, role, createdAt, expiresAt }) => ({ id, email, role, createdAt, expiresAt })),
    }),
  },

  list: {
    allow: isOwner,
    run: ({ records, now }) => {
      // Times are compared as text, which works because ISO strings in UTC of one format sort by
      // time. With a window of 90 days and now at 2026-04-01T00:00:00.000Z this gives
      // 2026-01-01T00:00:00.000Z, and an end at that very moment is still listed.
      const oldestEnd = new Date(Date.parse(now) - TEAM_STAFF_ENDED_WINDOW_DAYS * DAY).toISOString();
      const listed = records.all(staffAssignments).filter(({ endedAt }) => endedAt === null || endedAt >= oldestEnd);
      return { assignments: listed.map((assignment) => rosterEntry(records, assignment)) };
    },
  },

  endAssignment: {
    allow: isOwner,
    run: ({ records, assignment: owner, now }, { assignmentId, reason }) => {
      const assignment = records.need(staffAssignments, assignmentId, "staff assignment not found");
      if (assignment.role === "owner") refuse(409, "owner assignment cannot end");
      if (assignment.endedAt !== null) refuse(409, "assignment already ended");
      const openSessions = records.where(cashSessions, { state: "open" });
      // Without this check and the next one, an open drawer or an unfinished handover could be
      // left with somebody who has no access any more.
      if (openSessions.some((session) => drawerHolder(records, session) === assignmentId)) refuse(409, "assignment_has_open_cash_session");
      const pending = records.where(cashHandovers, { status: "incomplete" });
      // Either side of a handover counts, the one who gives and the one who takes.
      if (pending.some((handover) => [handover.outgoingAssignmentId, handover.incomingAssignmentId].includes(assignmentId)))
        refuse(409, "assignment_has_pending_handover");
      // The end is the time of the call, never a later one. A reason that was not given is stored
      // as null.
      records.put(staffAssignments, { ...assignment, endedAt: now, endedByAssignmentId: owner.id, endReason: reason ?? null });
      return { assignmentId, status: "ended", endsAt: now };
    },
  },

  moveBranch: {
    allow: isOwner,
    key: { field: "requestKey", space: "teamStaff.moveBranch" },
    // A repeat with the same requestKey gets the first answer back, marked as replayed. It does
    // not come to the checks below, which would refuse it because the move is already done.
    run: (call, { assignmentId, toBranchId, expectedFromBranchId, requestKey, reason }) => {
      const { records, now } = call;
      const assignment = records.need(staffAssignments, assignmentId, "staff assignment not found");
      if (assignment.endedAt !== null) refuse(409, "staff assignment has ended");
      const target = records.need(branches, toBranchId, "branch not found");
      // Kept from before the write: moveGrants needs the old branch to find what has to move.
      const fromBranchId = assignment.homeBranchId;
      if (target.status !== "active") refuse(409, "target branch is deactivated");
      if (fromBranchId === toBranchId) refuse(409, "staff member is already at this branch");
      // Guards against a move decided on an outdated roster. Left out, the expectation is not
      // checked; null is an expectation too, namely that there is no home branch.
      if (expectedFromBranchId !== undefined && expectedFromBranchId !== fromBranchId) refuse(409, "staff branch move changed; reload the staff member");
      records.put(staffAssignments, { ...assignment, homeBranchId: toBranchId });
      return {
        assignmentId,
        fromBranchId,
        toBranchId,
        reason,
        requestKey,
        staffGrantsMoved: moveGrants(call, staffGrants, { assignmentId, fromBranchId, toBranchId }),
        financeGrantsMoved: moveGrants(call, financeGrants, { assignmentId, fromBranchId, toBranchId }),
        createdAt: now,
        replayed: false,
      };
    },
  },
});

function rosterEntry(records: Records, assignment: StaffAssignment) {
  const branchName = (branchId: string | null) => records.get(branches, branchId)?.name ?? null;
  // Looks at the revocation alone, so the entry of somebody who has left can still show grants.
  const activeGrants = (kind: RecordKind<Grant>) => records.where(kind, { assignmentId: assignment.id, revokedAt: null });
  const scope = ({ id, branchId, grantedAt }: Grant) => ({ id, branchId, branchName: branchName(branchId), grantedAt });
  return {
    assignmentId: assignment.id,
    displayName: staffName(records, assignment),
    role: assignment.role,
    status: assignment.endedAt === null ? ("active" as const) : ("ended" as const),
    startsAt: assignment.startsAt,
    endsAt: assignment.endedAt,
    endReason: assignment.endReason,
    homeBranchId: assignment.homeBranchId,
    homeBranchName: branchName(assignment.homeBranchId),
    staffCapabilities: activeGrants(staffGrants).map((grant) => ({ ...scope(grant), capability: grant.capability as StaffCapability })),
    financeGrants: activeGrants(financeGrants).map((grant) => ({ ...scope(grant), capability: grant.capability as FinanceCapability })),
  };
}

type Move = { assignmentId: string; fromBranchId: string | null; toBranchId: string };

/** Grants at the old home branch end and are made anew at the new one, unless they are held there already. */
function moveGrants({ records, assignment: owner, now }: GymCall, kind: RecordKind<Grant>, { assignmentId, fromBranchId, toBranchId }: Move) {
  // Without an old home branch there is nothing to move. Searching on with null would find the
  // grants for all branches and tie them to the new one.
  if (fromBranchId === null) return [];
  return records.where(kind, { assignmentId, branchId: fromBranchId, revokedAt: null }).map((grant) => {
    // Revoked in either case, whether or not a new grant follows.
    records.put(kind, { ...grant, revokedByAssignmentId: owner.id, revokedAt: now });
    // Keeps a capability from being active twice at the new branch, as giveGrant does by refusing.
    // The null id then tells that the grant already held there stands in for this one.
    const held = records.where(kind, { assignmentId, capability: grant.capability, branchId: toBranchId, revokedAt: null });
    if (held.length > 0) return { grantId: grant.id, capability: grant.capability, newGrantId: null };
    // Spreads the grant as it was read, before the revocation above, so revokedAt is still null
    // and the new grant is active. Id, branch, giver and time are replaced; the capability stays.
    const moved = records.put(kind, { ...grant, id: crypto.randomUUID(), branchId: toBranchId, grantedByAssignmentId: owner.id, grantedAt: now });
    return { grantId: grant.id, capability: grant.capability, newGrantId: moved.id };
  });
}
