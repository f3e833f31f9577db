/*
 * Decides who may read the registers behind the finance reports. `readsRegister` answers whether a
 * register is open to the caller at all, and `readable` then narrows its rows branch by branch.
 * Holding one of the listed rights is enough in both.
 */
import type { FinanceCapability } from "@/contracts/finance-capability-keys";
import type { GymCall } from "../calls/call";
import { holdsAnywhere } from "./payment-rights";

/** Which rights open which register to the finance reports. */
const REGISTER_RIGHTS = {
  invoices: ["membership_invoices.read"],
  payments: ["finance.payment.confirm", "finance.payment.report_pending", "finance.payment.verify_noncash"],
  cash: ["finance.cash_session.manage", "finance.cash_expense.record", "finance.cash_expense.correct", "finance.cash_deposit.verify"],
  suppliers: [
    "finance.supplier.read",
    "finance.supplier.bill.record",
    "finance.supplier.bill.adjust",
    "finance.supplier.bill.dispute",
    "finance.supplier.payout.verify",
    "finance.supplier.credit.apply",
    "finance.supplier.return.verify",
    "finance.supplier.writeoff",
  ],
  claims: ["finance.claim.read", "finance.claim.reimburse"],
} as const satisfies Record<string, readonly FinanceCapability[]>;

/**
 * Follows the keys of the table, so a new register needs an entry there and nothing here.
 */
export type FinanceRegister = keyof typeof REGISTER_RIGHTS;

export function readsRegister(call: GymCall, register: FinanceRegister): boolean {
  // A right at a single branch suffices, so a caller can pass here and still get no rows from
  // `readable`.
  return REGISTER_RIGHTS[register].some((right) => holdsAnywhere(call, right));
}

/** The rows of a register at the branches for which the caller may read it. */
export function readable<Row extends { branchId: string }>(call: GymCall, register: FinanceRegister, rows: readonly Row[]): Row[] {
  // Remembers the answer per branch, for this one call, so many rows of one branch test the rights
  // once.
  const branches = new Map<string, boolean>();
  const mayRead = (branchId: string) => {
    const known = branches.get(branchId);
    // Compares with undefined because a remembered false is an answer too.
    if (known !== undefined) return known;
    const allowed = REGISTER_RIGHTS[register].some((right) => call.holds(right, branchId));
    branches.set(branchId, allowed);
    return allowed;
  };
  return rows.filter(({ branchId }) => mayRead(branchId));
}
