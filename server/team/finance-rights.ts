import { FINANCE_CAPABILITY_KEYS, type FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { GymCall } from "@/server/calls/call";
import { branches } from "@/server/records/gyms";

const startingWith = (prefix: string) => FINANCE_CAPABILITY_KEYS.filter((key) => key.startsWith(prefix));

export const CASH_RIGHTS = startingWith("finance.cash_");
export const PAYMENT_RIGHTS = startingWith("finance.payment.");
export const SUPPLIER_RIGHTS = startingWith("finance.supplier.");
export const CLAIM_RIGHTS = startingWith("finance.claim.");

/** Whether the caller holds one of the rights at that branch. */
export function holdsOneOf({ holds }: Pick<GymCall, "holds">, rights: readonly FinanceCapability[], branchId: string): boolean {
  return rights.some((right) => holds(right, branchId));
}

/** Whether the caller holds one of the rights at one branch at least. */
export function holdsAnywhere({ holds, records }: Pick<GymCall, "holds" | "records">, ...rights: readonly FinanceCapability[]): boolean {
  return rights.some((right) => holds(right, null) || records.all(branches).some(({ id }) => holds(right, id)));
}
