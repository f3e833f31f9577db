/** The powers over a gym's money by area, in the order in which screens list them. Forms read them here without loading the records. */
export const financeAreaCapabilities = {
  Invoices: ["membership_invoices.read", "membership_invoices.issue", "membership_invoices.void"],
  Payments: ["finance.payment.report_pending", "finance.payment.confirm", "finance.payment.verify_noncash"],
  Cash: [
    "finance.cash_session.manage",
    "finance.cash_expense.record",
    "finance.cash_expense.correct",
    "finance.cash_deposit.verify",
    "finance.cash_deposit.resolve_discrepancy",
  ],
  Supplier: [
    "finance.supplier.read",
    "finance.supplier.bill.record",
    "finance.supplier.bill.adjust",
    "finance.supplier.bill.dispute",
    "finance.supplier.payout.verify",
    "finance.supplier.credit.apply",
    "finance.supplier.return.verify",
    "finance.supplier.writeoff",
  ],
  Claims: ["finance.claim.read", "finance.claim.record", "finance.claim.reimburse", "finance.claim.submit_self"],
  "Receiving accounts": ["finance.receiving_accounts.manage"],
} as const;

/** Opens the register of invoices. */
export const INVOICE_READ_CAPABILITY = "membership_invoices.read";

/** Any of these opens the queue of reported payments. */
export const PAYMENT_QUEUE_CAPABILITIES = financeAreaCapabilities.Payments;

export type FinancePermissionArea = keyof typeof financeAreaCapabilities;

export type FinanceCapability = (typeof financeAreaCapabilities)[FinancePermissionArea][number];

export const FINANCE_CAPABILITY_KEYS: readonly FinanceCapability[] = Object.values(financeAreaCapabilities).flat();
