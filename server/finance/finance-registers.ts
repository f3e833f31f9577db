import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { GymCall } from "@/server/calls/call";
import { CASH_RIGHTS, holdsAnywhere, PAYMENT_RIGHTS, SUPPLIER_RIGHTS, whereHolds } from "@/server/team/finance-rights";

/** Which rights open which register to lists and reports. */
const REGISTER_RIGHTS = {
  invoices: ["membership_invoices.read"],
  payments: PAYMENT_RIGHTS,
  cash: CASH_RIGHTS.filter((right) => right !== "finance.cash_deposit.resolve_discrepancy"),
  suppliers: SUPPLIER_RIGHTS,
  claims: ["finance.claim.read", "finance.claim.reimburse"],
} as const satisfies Record<string, readonly FinanceCapability[]>;

type FinanceRegister = keyof typeof REGISTER_RIGHTS;

export function readsRegister(call: GymCall, register: FinanceRegister): boolean {
  return holdsAnywhere(call, ...REGISTER_RIGHTS[register]);
}

/** The rows of a register at the branches for which the caller may read it. */
export function readable<Row extends { branchId: string }>(call: GymCall, register: FinanceRegister, rows: readonly Row[]): Row[] {
  return rows.filter(whereHolds(call, REGISTER_RIGHTS[register]));
}
