/* Lists and limits of supplier finance, for forms and records alike; nothing here builds a record. */

export const SUPPLIER_LIST_LIMIT = 500;

/** In the gym's own books: a gym subscription is one that the gym itself pays for. */
export const SUPPLIER_FINANCE_CATEGORIES = ["salary", "equipment", "maintenance", "gym_subscription", "water", "electricity", "cleaning", "other"] as const;
export type SupplierFinanceCategory = (typeof SUPPLIER_FINANCE_CATEGORIES)[number];

export const SUPPLIER_FINANCE_METHODS = ["cash", "upi", "card_terminal", "bank_transfer"] as const;
export type SupplierFinanceMethod = (typeof SUPPLIER_FINANCE_METHODS)[number];

export const SUPPLIER_FINANCE_EVIDENCE_KINDS = ["bank_record", "merchant_record", "terminal_record"] as const;
export type SupplierFinanceEvidenceKind = (typeof SUPPLIER_FINANCE_EVIDENCE_KINDS)[number];

export const SUPPLIER_BILL_KNOWLEDGE = ["billed", "awaiting_bill"] as const;

export const SUPPLIER_BILL_STATUSES = ["awaiting_bill", "unpaid", "partially_paid", "paid", "disputed", "cancelled"] as const;
export type SupplierBillStatus = (typeof SUPPLIER_BILL_STATUSES)[number];
