import { type FinanceCapability, financeAreaCapabilities } from "@/contracts/team/finance-capability-keys";
import type { GymCall } from "@/server/calls/call";
import { branches } from "@/server/records/gyms";

export const { Cash: CASH_RIGHTS, Payments: PAYMENT_RIGHTS, Supplier: SUPPLIER_RIGHTS, Claims: CLAIM_RIGHTS } = financeAreaCapabilities;

/** Whether the caller holds one of the rights at that branch. */
export function holdsOneOf({ holds }: Pick<GymCall, "holds">, rights: readonly FinanceCapability[], branchId: string): boolean {
  return rights.some((right) => holds(right, branchId));
}

/** Whether the caller holds one of the rights at one branch at least. */
export function holdsAnywhere({ holds, records }: Pick<GymCall, "holds" | "records">, ...rights: readonly FinanceCapability[]): boolean {
  return rights.some((right) => holds(right, null) || records.all(branches).some(({ id }) => holds(right, id)));
}
