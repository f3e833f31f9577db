import { isUnanswered, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import type { Entitlement } from "@/features/attendance/decide-visit-sign";
import { useAnswer } from "@/ui/loading/use-async";

type EntitlementOf = {
  businessId: string;
  memberId: string;
  branchId: string;
  /** Nothing has been sent yet, or nothing came of it. */
  isOpen: boolean;
};

/**
 * On what footing the member enters the chosen branch. It is asked for while the visit is being recorded: its sign need not wait then, and
 * knows of a payment that was made while the form stood open. Null where nobody can say.
 */
export function useEntitlement({ businessId, memberId, branchId, isOpen }: EntitlementOf): Entitlement | "awaited" | null {
  const ask = async () =>
    !isOpen && branchId && !isLocalOptimisticId(memberId)
      ? readApiOutcome(async () => gymApi(businessId).accessGrants.entitlement({ memberId, branchId }))
      : null;
  const entitlement = useAnswer(ask, [businessId, memberId, branchId, isOpen], isUnanswered);
  if (entitlement.status !== "ready" || isUnanswered(entitlement.data)) return "awaited";
  return entitlement.data?.ok ? entitlement.data.data : null;
}
