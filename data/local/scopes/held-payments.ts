import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { readKnownScopesStrict, type Scope, scopeTag } from "./scope-store";

/**
 * A payment report whose outcome is unknown is kept under this name, one for each account and gym. It holds a member's name, so
 * it goes with the gym's copy; a key store cannot list its entries, so that they are found by the known scopes alone.
 */
export const HELD_PAYMENT_PREFIX = "tovrek_live_payment";

export const heldPaymentEntry = ({ accountId, businessId }: Scope) => `${HELD_PAYMENT_PREFIX}_${scopeTag(accountId, businessId)}`;

/** Over every gym that this phone knows; fails when it cannot be told. */
export async function countHeldPayments(backend: KeyValueBackend = secureStorage): Promise<number> {
  let count = 0;
  for (const scope of await readKnownScopesStrict(backend)) if ((await backend.getItem(heldPaymentEntry(scope))) !== null) count += 1;
  return count;
}
