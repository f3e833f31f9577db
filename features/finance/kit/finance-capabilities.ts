import { type FinanceCapability, financeAreaCapabilities, PAYMENT_QUEUE_CAPABILITIES } from "@/contracts/team/finance-capability-keys";
import type { StaffRole } from "@/features/frame/role-rights";

/** What the finance screens show by role and grants. The server decides what each call may do. */

export type FinanceGrant = {
  capability: FinanceCapability;
  /** Null for all branches. The rules here take a right at one branch for the right. */
  branchId: string | null;
};

export const financeCapabilityLabels: Record<FinanceCapability, string> = {
  "membership_invoices.read": "Read invoice register",
  "membership_invoices.issue": "Issue invoices",
  "membership_invoices.void": "Void invoices",
  "finance.payment.report_pending": "Report pending payments",
  "finance.payment.confirm": "Confirm payments",
  "finance.payment.verify_noncash": "Verify non-cash payments",
  "finance.cash_session.manage": "Manage branch cash sessions",
  "finance.cash_expense.record": "Record cash expenses",
  "finance.cash_expense.correct": "Correct cash-expense recordings",
  "finance.cash_deposit.verify": "Verify bank deposit credit",
  "finance.cash_deposit.resolve_discrepancy": "Resolve deposit discrepancies and losses",
  "finance.supplier.read": "Read supplier records",
  "finance.supplier.bill.record": "Record supplier bills",
  "finance.supplier.bill.adjust": "Adjust supplier bills",
  "finance.supplier.bill.dispute": "Dispute supplier bills",
  "finance.supplier.payout.verify": "Verify supplier payouts",
  "finance.supplier.credit.apply": "Apply supplier credit",
  "finance.supplier.return.verify": "Verify supplier returns",
  "finance.supplier.writeoff": "Write off supplier credit",
  "finance.claim.read": "Read expense claims",
  "finance.claim.record": "Record expense claims for others",
  "finance.claim.reimburse": "Reimburse expense claims",
  "finance.claim.submit_self": "Record own expense claims",
  "finance.receiving_accounts.manage": "Manage receiving accounts",
};

/** Who only settles missing deposits does not see the spending. */
export const SPENDING_CASH_CAPABILITIES = financeAreaCapabilities.Cash.filter((capability) => capability !== "finance.cash_deposit.resolve_discrepancy");

export const SPENDING_SUPPLIER_CAPABILITIES = financeAreaCapabilities.Supplier;

export const SPENDING_CLAIM_CAPABILITIES = ["finance.claim.read", "finance.claim.reimburse"] as const;

const SPENDING_CAPABILITIES: readonly FinanceCapability[] = [
  ...PAYMENT_QUEUE_CAPABILITIES,
  ...SPENDING_CASH_CAPABILITIES,
  ...SPENDING_SUPPLIER_CAPABILITIES,
  ...SPENDING_CLAIM_CAPABILITIES,
];

/** A capability that a newer server knows is shown by its key. */
export function financeCapabilityLabel(capability: string): string {
  return (financeCapabilityLabels as Partial<Record<string, string>>)[capability] ?? capability;
}

export function holdsCapability(role: StaffRole, grants: readonly FinanceGrant[], capability: FinanceCapability): boolean {
  return role === "owner" || grants.some((grant) => grant.capability === capability);
}

export function canSeeSpending(role: StaffRole, grants: readonly FinanceGrant[]): boolean {
  return role === "owner" || grants.some(({ capability }) => SPENDING_CAPABILITIES.includes(capability));
}

/** Actions in a drawer follow the server's flags of that session, not the grants. */
export function sessionCashAuthority(permissions: { manage: boolean; recordExpense: boolean; verifyDeposit: boolean }) {
  return { canManage: permissions.manage, canRecordExpense: permissions.recordExpense, canVerify: permissions.verifyDeposit };
}
