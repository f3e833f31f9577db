/*
 * Shows and changes the check-in mode of the active branches. Each change gets an id, and whoever
 * wants to change a mode has to send the id of the last change they saw; if it is no longer the
 * current one, the call is refused, so nobody overwrites a change unseen. `set` does this for one
 * branch and `applyAll` for all active ones together.
 */
import { randomUUID } from "node:crypto";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { type Branch, branches } from "@/server/records/gyms";
import { staffName } from "@/server/records/team/staff-names";
import { refuse } from "@/server/store/refusal";
import { activeBranches } from "./branches";

/**
 * Asked with a branch id for one branch, and with null for the right to change all of them at
 * once.
 */
const MANAGE = "branch.checkin_settings.manage";

export const branchCheckinSettingsFamily = family("branchCheckinSettings", {
  list: {
    run: (call) => ({
      branches: activeBranches(call.records).map((branch) => setting(call, branch)),
      canApplyAll: call.can(MANAGE, null),
    }),
  },

  set: {
    allow: ({ can }, { branchId }) => can(MANAGE, branchId),
    key: { field: "requestKey" },
    run: (call, { branchId, mode, expectedChangeId }) => {
      const branch = call.records.need(branches, branchId, "branch not found");
      if (branch.status !== "active") refuse(409, "branch is deactivated");
      // Null is a valid expectation too: it says that the caller saw a branch whose mode was never
      // changed.
      if (changeOf(branch) !== expectedChangeId) refuse(409, "the check-in mode was changed by somebody else");
      return { setting: setting(call, withMode(call, branch, mode)) };
    },
  },

  applyAll: {
    allow: ({ can }) => can(MANAGE, null),
    key: { field: "requestKey" },
    run: (call, { mode, branches: expected }) => {
      const current = activeBranches(call.records);
      const read = new Map(expected.map(({ branchId, expectedChangeId }) => [branchId, expectedChangeId]));
      // The sizes catch a branch that was listed but is no longer active. One that is active but
      // not listed gives `undefined`, which differs from null as well.
      const isCurrent = read.size === current.length && current.every((branch) => read.get(branch.id) === changeOf(branch));
      if (!isCurrent) refuse(409, "the branches or their check-in modes have changed");
      // Writing starts only after all branches were compared, so a single stale one leaves the
      // others as they were.
      const changed = current.map((branch) => setting(call, withMode(call, branch, mode)));
      return { applied: changed.length, branches: changed };
    },
  },
});

function changeOf({ checkinModeChange }: Branch): string | null {
  return checkinModeChange?.id ?? null;
}

function withMode({ records, assignment, now }: GymCall, branch: Branch, checkinMode: Branch["checkinMode"]): Branch {
  // A new id is made even if the mode stays the same, which makes the id that others have read out
  // of date.
  const checkinModeChange = { id: randomUUID(), changedAt: now, changedByDisplayName: staffName(records, assignment) };
  return records.put(branches, { ...branch, checkinMode, checkinModeChange });
}

function setting({ can }: GymCall, { id, name, checkinMode, checkinModeChange }: Branch) {
  return {
    branchId: id,
    branchName: name,
    mode: checkinMode,
    currentChangeId: checkinModeChange?.id ?? null,
    changedAt: checkinModeChange?.changedAt ?? null,
    changedByDisplayName: checkinModeChange?.changedByDisplayName ?? null,
    canManage: can(MANAGE, id),
  };
}
