import { useOutboxList } from "@/data/outbox/use-outbox";

/** The visits whose check-out waits on this phone: a second one would only be refused. */
export function useWaitingCheckOuts(accountId: string, businessId: string): ReadonlySet<unknown> {
  const { items } = useOutboxList(accountId, businessId);
  return new Set(items.filter(({ kind, state }) => kind === "checkOut" && state !== "needsAttention").map(({ payload }) => payload.visitId));
}
