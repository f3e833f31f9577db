import type { TeamAssignment } from "@/features/team/model/permission-model";
import { type PendingAdd, type PendingEdits, pendingItemKey, togglePendingFinanceAdd, togglePendingRevoke, togglePendingStaffAdd } from "./permission-plan";

/** Whether the power will be held at exactly that scope once the staged edits are applied. */
export function isTicked(assignment: TeamAssignment, edits: PendingEdits, power: PendingAdd): boolean {
  const [adds, revokes] = power.kind === "staff" ? [edits.staffAdds, edits.staffRevokes] : [edits.financeAdds, edits.financeRevokes];
  const held = heldGrantId(assignment, power);
  if (held !== undefined && !revokes.some(({ grantId }) => grantId === held)) return true;
  return adds.some((add) => pendingItemKey(add) === pendingItemKey(power));
}

/** Stages or unstages the removal of what is held, else the grant of what is not. */
export function toggleTick(assignment: TeamAssignment, edits: PendingEdits, power: PendingAdd): PendingEdits {
  const grantId = heldGrantId(assignment, power);
  if (grantId !== undefined) return togglePendingRevoke(edits, { ...power, grantId });
  return power.kind === "staff" ? togglePendingStaffAdd(edits, power) : togglePendingFinanceAdd(edits, power);
}

function heldGrantId({ staffCapabilities, financeGrants }: TeamAssignment, { kind, capability, branchId }: PendingAdd): string | undefined {
  const held = kind === "staff" ? staffCapabilities : financeGrants;
  return held.find((grant) => grant.capability === capability && grant.branchId === branchId)?.id;
}
