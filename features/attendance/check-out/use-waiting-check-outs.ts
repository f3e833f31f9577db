import { localOptimisticId } from "@/data/outbox/local-rows";
import { useOutboxList } from "@/data/outbox/use-outbox";

/** Tells of a visit whether its check-out waits on this phone: a second one would only be refused. */
export function useWaitingCheckOuts(accountId: string, businessId: string): (visit: { id: string; requestKey?: string }) => boolean {
  const { items } = useOutboxList(accountId, businessId);
  const waiting = new Set(items.filter(({ kind, state }) => kind === "checkOut" && state !== "needsAttention").map(({ payload }) => payload.visitId));
  // The server may have the visit already, while this phone has yet to hear of it.
  return ({ id, requestKey }) => waiting.has(id) || (requestKey !== undefined && waiting.has(localOptimisticId(requestKey)));
}
