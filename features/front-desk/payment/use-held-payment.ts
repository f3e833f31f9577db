import { useEffect } from "react";
import type { Scope } from "@/data/local/scopes/scope-store";
import { subscribeOutboxChanges } from "@/data/outbox/outbox-changes";
import { useAsync } from "@/ui/loading/use-async";
import { paymentAttemptStore } from "./payment-attempt-store";

/** The gym's payment report whose outcome is unknown; undefined until it is known whether there is one. */
export function useHeldPayment({ accountId, businessId }: Scope) {
  const held = useAsync(() => paymentAttemptStore.forGym(accountId, businessId).read(), [accountId, businessId]);
  const { reload } = held;
  useEffect(() => subscribeOutboxChanges(reload), [reload]);
  return held.status === "ready" ? held.data : undefined;
}
