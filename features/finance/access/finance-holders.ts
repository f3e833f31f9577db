import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import { financeCapabilityLabel } from "@/features/finance/kit/finance-capabilities";

type Grant = { id: string; assignmentId: string; capability: FinanceCapability; branchId: string | null; status?: "active" | "revoked" };

type Answer = {
  /** Revoked grants stay in the list as history. */
  grants: readonly Grant[];
  eligibleAssignments: readonly { assignmentId: string; displayName: string; role: string }[];
};

export type FinanceHolder = { id: string; title: string; meta: string };

/** Who may act on money now, in the server's order; a grant of somebody who has left names nobody. */
export function listFinanceHolders({ grants, eligibleAssignments }: Answer): FinanceHolder[] {
  return grants
    .filter(({ status }) => status !== "revoked")
    .map(({ id, assignmentId, capability, branchId }) => {
      const holder = eligibleAssignments.find((assignment) => assignment.assignmentId === assignmentId);
      const name = holder ? `${holder.displayName} (${holder.role})` : "Inactive assignment";
      return { id, title: financeCapabilityLabel(capability), meta: `${name} · ${branchId ? "one branch" : "all branches"}` };
    });
}
