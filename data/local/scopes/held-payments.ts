import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { type Scope, scopeTag } from "./scope-store";

/**
 * A payment report whose outcome is unknown is kept under this name, one for each account and gym. It counts as an unsent save, so that
 * the gym's copy stays for it. It holds a member's name, so that it goes when the copy does.
 */
export const HELD_PAYMENT_PREFIX = "tovrek_live_payment";

export const heldPaymentEntry = ({ accountId, businessId }: Scope) => `${HELD_PAYMENT_PREFIX}_${scopeTag(accountId, businessId)}`;

/** One or none; fails when it cannot be told. */
export async function countHeldPayment(scope: Scope, backend: KeyValueBackend = secureStorage): Promise<number> {
  return (await backend.getItem(heldPaymentEntry(scope))) === null ? 0 : 1;
}
