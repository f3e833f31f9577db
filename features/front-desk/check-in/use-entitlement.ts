import { isUnanswered, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import type { Entitlement } from "@/features/attendance/decide-visit-sign";
import { useAnswer } from "@/ui/loading/use-async";

type Place = { businessId: string; memberId: string; branchId: string };

/** On what footing the member may enter the chosen branch; asked before the visit is recorded, so that its sign need not wait. Null while nobody can say. */
export function useEntitlement({ businessId, memberId, branchId }: Place): Entitlement | null {
  const ask = async () =>
    branchId && !isLocalOptimisticId(memberId) ? readApiOutcome(async () => gymApi(businessId).accessGrants.entitlement({ memberId, branchId })) : null;
  const entitlement = useAnswer(ask, [businessId, memberId, branchId], isUnanswered);
  return entitlement.status === "ready" && entitlement.data?.ok ? entitlement.data.data : null;
}
