/*
 * Lists a gym's branches and lets them be created, renamed, emptied of members, closed and
 * reopened. The calls read and write through the records they are handed, and a refusal ends a
 * call before its first write. A branch is closed by status and its record stays, so past data can
 * still name it. Closing depends on other steps: members have to be moved or archived, cash
 * sessions closed and staff grants ended beforehand. The answers for the owner are built by
 * managedBranch, which counts afresh on each call.
 */
import { randomUUID } from "node:crypto";
import { isOwner, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { closeDisplays } from "@/server/records/attendance/gym-displays";
import { cashSessions } from "@/server/records/cash";
import { type Branch, branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { moveMember } from "@/server/records/members/move-member";
import { financeGrants, isActive, staffAssignments, staffGrants } from "@/server/records/team/staff";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

export const branchesFamily = family("branches", {
  list: { run: ({ records }) => activeBranches(records).map(({ id, name }) => ({ id, name })) },

  history: { run: ({ records }) => allBranches(records).map(({ id, name, status }) => ({ id, name, status })) },

  manage: {
    allow: isOwner,
    run: ({ records }) => ({ branches: allBranches(records).map((branch) => managedBranch(records, branch)) }),
  },

  create: {
    allow: isOwner,
    run: ({ records, now }, { name }) => {
      // With null as own id no branch is left out of the comparison.
      refuseTakenName(records, name, null);
      const branch = records.put(branches, {
        id: randomUUID(),
        name,
        status: "active",
        checkinMode: "staff_confirmed",
        checkinModeChange: null,
        createdAt: now,
        deactivatedAt: null,
      });
      return { branch: managedBranch(records, branch) };
    },
  },

  rename: {
    allow: isOwner,
    run: ({ records }, { branchId, name }) => {
      const branch = records.need(branches, branchId, "branch not found");
      // Passing the branch's own id lets a rename change just the case, such as "North" to
      // "NORTH", without clashing with itself.
      refuseTakenName(records, name, branchId);
      return { branch: managedBranch(records, records.put(branches, { ...branch, name })) };
    },
  },

  moveMembers: {
    allow: isOwnerOrAdmin,
    run: ({ records, now, today }, { branchId, targetBranchId }) => {
      if (branchId === targetBranchId) refuse(409, "choose a different branch");
      records.need(branches, branchId, "branch not found");
      // The target must be open, while the source may be closed already: its status is not looked
      // at.
      if (records.need(branches, targetBranchId, "branch not found").status !== "active") refuse(409, "target branch is deactivated");
      // Archived members keep the old branch as their home, and deactivate does not count them
      // either.
      const moving = records.where(members, { homeBranchId: branchId, status: "active" });
      if (moving.length === 0) refuse(409, "no active members on this branch");
      for (const member of moving) moveMember(records, member, { homeBranchId: targetBranchId, now, today });
      return { moved: moving.length, targetBranchId };
    },
  },

  deactivate: {
    allow: isOwner,
    run: ({ records, now }, { branchId }) => {
      const branch = records.need(branches, branchId, "branch not found");
      if (branch.status !== "active") refuse(409, "branch already deactivated");
      // The branch is known to be active here, so a count of one means that it is itself the last.
      // Asked before the status check, this would give the wrong reason for a closed branch.
      if (activeBranches(records).length === 1) refuse(409, "last_active_branch");
      const { activeMemberCount, openCashSessionCount } = managedBranch(records, branch);
      // The order decides which reason is given: a branch with both an open session and active
      // members reports the session.
      if (openCashSessionCount > 0) refuse(409, "branch_has_open_cash_session");
      if (activeMemberCount > 0) refuse(409, "branch_has_active_members");
      if (hasActiveGrants(records, branchId, now)) refuse(409, "branch_has_active_staff_grants");
      // Displays are closed after the last refusal, so a branch that stays open keeps them.
      closeDisplays(records, branchId, { closeReason: "branch_deactivated", closedAt: now });
      return { branch: managedBranch(records, records.put(branches, { ...branch, status: "deactivated", deactivatedAt: now })) };
    },
  },

  reactivate: {
    allow: isOwner,
    run: ({ records }, { branchId }) => {
      const branch = records.need(branches, branchId, "branch not found");
      if (branch.status === "active") refuse(409, "branch is not deactivated");
      // No name check is needed, because a closed branch keeps its name reserved. Displays that
      // were closed with the branch are not reopened here.
      return { branch: managedBranch(records, records.put(branches, { ...branch, status: "active", deactivatedAt: null })) };
    },
  },
});

/** By name, the closed ones last: where the first branch stands chosen, it is an open one. */
export function allBranches(records: Records): Branch[] {
  return records.all(branches).toSorted((a, b) => a.status.localeCompare(b.status) || a.name.localeCompare(b.name, "en"));
}

export function activeBranches(records: Records): Branch[] {
  return allBranches(records).filter(({ status }) => status === "active");
}

function managedBranch(records: Records, { id, name, status, deactivatedAt }: Branch) {
  return {
    id,
    name,
    status,
    deactivatedAt,
    activeMemberCount: records.where(members, { homeBranchId: id, status: "active" }).length,
    openCashSessionCount: records.where(cashSessions, { branchId: id, state: "open" }).length,
  };
}

/** No two branches share a name, whatever its case: a create that is sent twice stops here. */
function refuseTakenName(records: Records, name: string, ownId: string | null): void {
  // Closed branches are compared too, so their names cannot be taken while they are shut.
  const taken = records.all(branches).some((branch) => branch.id !== ownId && branch.name.toLowerCase() === name.toLowerCase());
  if (taken) refuse(409, "branch name already exists");
}

/** Grants of people who left stay on record and stand in nobody's way. */
function hasActiveGrants(records: Records, branchId: string, now: string): boolean {
  // Both kinds of grant are searched, since either one ties a person to the branch.
  const grants = [staffGrants, financeGrants].flatMap((kind) => records.where(kind, { branchId, revokedAt: null }));
  return grants.some(({ assignmentId }) => {
    const assignment = records.get(staffAssignments, assignmentId);
    // A grant whose assignment cannot be found does not hold the branch open.
    return assignment !== undefined && isActive(assignment, now);
  });
}
