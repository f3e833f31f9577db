import { withScopeReader } from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";
import { resolveServerRef } from "@/data/outbox/outbox";

type FormMember = { accountId: string; businessId: string; memberId: string };

/** A member who was added on this phone may have been sent since the form opened; the server knows them by its own id only. */
export async function memberIdOnServer({ accountId, businessId, memberId }: FormMember): Promise<string> {
  if (!isLocalOptimisticId(memberId)) return memberId;
  const sentAs = await withScopeReader(accountId, businessId, (store) => resolveServerRef(store, outboxIdOf(memberId)));
  return sentAs ?? memberId;
}
