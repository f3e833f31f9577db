/*
 * Holds the staged edits of one person's permissions and turns them into an ordered list of steps.
 * The toggle functions return new PendingEdits and leave the old value untouched, so they suit
 * state updates. buildPermissionPlan compares the edits with the assignment and separates calls to
 * send from edits that need none. applyItemsForPlan then appends the changed switches, which are
 * not part of the plan itself.
 */
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import { type StaffCapability, staffRoleMayHoldCapability } from "@/contracts/team/staff-tiers";
import { type GrantScope, hasActiveFinanceGrant, hasActiveTeamGrant, type TeamAssignment } from "@/features/team/model/permission-model";
import { canHoldFinanceCapabilities } from "@/features/team/model/permission-tables";

/**
 * Ticks are staged and nothing is sent. The staged edits then become a plan of single calls against the grants as last read:
 * removals first, so that a power is never held twice, and no call for what is in place already.
 */

export type Power = { kind: "staff"; capability: StaffCapability } | { kind: "finance"; capability: FinanceCapability };

/**
 * A null branchId means all branches.
 */
export type PendingAdd = Power & { branchId: GrantScope };

/**
 * Names the exact grant to remove by its id; capability and scope come along for matching against
 * adds and for the texts.
 */
export type PendingRevoke = PendingAdd & { grantId: string };

export type PendingEdits = {
  staffAdds: readonly PendingAdd[];
  financeAdds: readonly PendingAdd[];
  staffRevokes: readonly PendingRevoke[];
  financeRevokes: readonly PendingRevoke[];
  /** Null while the switch is left as it is. */
  measurement: boolean | null;
  announcement: boolean | null;
};

/** The two switches as the server has them. */
export type SwitchValues = { measurement: boolean; announcement: boolean };

export const emptyPendingEdits: PendingEdits = {
  staffAdds: [],
  financeAdds: [],
  staffRevokes: [],
  financeRevokes: [],
  measurement: null,
  announcement: null,
};

/**
 * Leaves out the kind, so code that mixes staff and finance items must compare the kind as well.
 * Example: "attendance.check_in@all" for a null branch.
 */
export function pendingItemKey({ capability, branchId }: Pick<PendingAdd, "capability" | "branchId">): string {
  return `${capability}@${branchId ?? "all"}`;
}

export function togglePendingStaffAdd(edits: PendingEdits, add: PendingAdd): PendingEdits {
  return { ...edits, staffAdds: toggled(edits.staffAdds, add, pendingItemKey) };
}

export function togglePendingFinanceAdd(edits: PendingEdits, add: PendingAdd): PendingEdits {
  return { ...edits, financeAdds: toggled(edits.financeAdds, add, pendingItemKey) };
}

export function togglePendingRevoke(edits: PendingEdits, revoke: PendingRevoke): PendingEdits {
  // Removals are toggled by grantId rather than by scope, so two grants of the same power at the
  // same scope can be staged separately.
  const list = revoke.kind === "staff" ? "staffRevokes" : "financeRevokes";
  return { ...edits, [list]: toggled(edits[list], revoke, ({ grantId }) => grantId) };
}

/**
 * If the filter dropped something, the item was staged already and the shorter list takes it out;
 * otherwise the item is appended. The order of staging is thus kept, and a key is not staged
 * twice.
 */
function toggled<Item>(items: readonly Item[], item: Item, keyOf: (item: Item) => string): Item[] {
  const rest = items.filter((staged) => keyOf(staged) !== keyOf(item));
  return rest.length < items.length ? rest : [...items, item];
}

/** What is staged, also where the plan then needs no call for it. */
export function pendingEditCount(edits: PendingEdits, current: SwitchValues): number {
  // Takes the raw edits, so an add that the plan finds to be in place still counts. A switch
  // counts once its staged value differs from the current one.
  const { staffAdds, financeAdds, staffRevokes, financeRevokes } = edits;
  return staffAdds.length + financeAdds.length + staffRevokes.length + financeRevokes.length + changedSwitches(edits, current).length;
}

/**
 * Only the removals carry a grantId, and other code tells removals from grants by the presence of
 * that field. Keep it off the grant variants.
 */
export type PlannedCall =
  | { action: "revoke-staff" | "revoke-finance"; grantId: string; capability: string; branchId: GrantScope }
  | { action: "grant-staff"; capability: StaffCapability; branchId: GrantScope }
  | { action: "grant-finance"; capability: FinanceCapability; branchId: GrantScope };

export type PermissionPlan = {
  /** In the order in which they are sent. */
  calls: PlannedCall[];
  alreadyHeld: PendingAdd[];
  cancelledPairs: PendingAdd[];
  staleRevokes: PendingRevoke[];
};

/**
 * Drops staff adds above the role's tier. They do not show up in any list of the plan.
 */
export function tierFilteredStaffAdds(role: string, adds: readonly PendingAdd[]): PendingAdd[] {
  return adds.filter(({ capability }) => staffRoleMayHoldCapability(role, capability));
}

export function buildPermissionPlan(assignment: TeamAssignment, edits: PendingEdits): PermissionPlan {
  // Kept apart by kind, so a staff removal is looked up among staff grants and a finance removal
  // among finance grants.
  const heldIds = { staff: idsOf(assignment.staffCapabilities), finance: idsOf(assignment.financeGrants) };
  const revokes = [...edits.staffRevokes, ...edits.financeRevokes];
  const staleRevokes = revokes.filter(({ kind, grantId }) => !heldIds[kind].has(grantId));
  // A fresh array, which the loop below may shorten without touching the staged edits.
  const liveRevokes = revokes.filter(({ kind, grantId }) => heldIds[kind].has(grantId));
  // Finance powers hang on the role as a whole, so either all finance adds pass or none does.
  const financeAdds = canHoldFinanceCapabilities(assignment.role) ? edits.financeAdds : [];

  const grants: PlannedCall[] = [];
  const alreadyHeld: PendingAdd[] = [];
  const cancelledPairs: PendingAdd[] = [];
  for (const add of [...tierFilteredStaffAdds(assignment.role, edits.staffAdds), ...financeAdds]) {
    // Must come before the isHeld check. A grant about to be removed still counts as held in the
    // assignment, so the other order would report the add as already in place while its removal
    // still went out, and the person would lose the power.
    const cancelled = liveRevokes.findIndex((revoke) => revoke.kind === add.kind && pendingItemKey(revoke) === pendingItemKey(add));
    if (cancelled >= 0) {
      // One add takes back one removal, not every one of that scope.
      liveRevokes.splice(cancelled, 1);
      cancelledPairs.push(add);
    } else if (isHeld(assignment, add)) {
      alreadyHeld.push(add);
    } else {
      grants.push(grantCall(add));
    }
  }
  // The removals left over come first, staff before finance as they were joined above; the grants
  // follow in the same order of kinds.
  return { calls: [...liveRevokes.map(revokeCall), ...grants], alreadyHeld, cancelledPairs, staleRevokes };
}

const idsOf = (grants: readonly { id: string }[]) => new Set(grants.map(({ id }) => id));

function isHeld(assignment: TeamAssignment, { kind, capability, branchId }: PendingAdd): boolean {
  return (kind === "staff" ? hasActiveTeamGrant : hasActiveFinanceGrant)(assignment, capability, branchId);
}

function revokeCall({ kind, grantId, capability, branchId }: PendingRevoke): PlannedCall {
  return { action: kind === "staff" ? "revoke-staff" : "revoke-finance", grantId, capability, branchId };
}

/**
 * The check on add.kind lets TypeScript narrow the capability to the type that each action
 * requires.
 */
function grantCall(add: PendingAdd): PlannedCall {
  const { branchId } = add;
  return add.kind === "staff"
    ? { action: "grant-staff", capability: add.capability, branchId }
    : { action: "grant-finance", capability: add.capability, branchId };
}

export type ApplyItem = { kind: "call"; call: PlannedCall } | SwitchChange;
type SwitchChange = { kind: keyof SwitchValues; value: boolean };

/** The steps of a run in the order in which they are sent, the switches last. */
export function applyItemsForPlan({ calls }: PermissionPlan, edits: PendingEdits, current: SwitchValues): ApplyItem[] {
  return [...calls.map((call) => ({ kind: "call" as const, call })), ...changedSwitches(edits, current)];
}

export function changedSwitches(edits: PendingEdits, current: SwitchValues): SwitchChange[] {
  // The fixed list sets the order of the switches. A switch gives a step if it is staged and
  // differs from current: staged true against a current true gives none.
  return (["measurement", "announcement"] as const).flatMap((kind) => {
    const value = edits[kind];
    return value === null || value === current[kind] ? [] : [{ kind, value }];
  });
}
