/* Lists and limits of the cash drawer, for forms and records alike; nothing here builds a record. */

export const CASH_SESSION_LIST_LIMIT = 100;
export const CASH_SESSION_MOVEMENT_LIMIT = 200;
export const CASH_SESSION_HANDOVER_LIMIT = 50;
export const CASH_DEPOSIT_LIST_LIMIT = 100;

export const CASH_MOVEMENT_KINDS = ["expense", "expense_return", "deposit_removal", "deposit_return", "manual_inflow", "manual_outflow"] as const;
export type CashMovementKind = (typeof CASH_MOVEMENT_KINDS)[number];

export type CashDirection = "inflow" | "outflow";

/** The kind alone decides whether cash enters or leaves the drawer. */
export const CASH_MOVEMENT_DIRECTIONS: Record<CashMovementKind, CashDirection> = {
  expense: "outflow",
  expense_return: "inflow",
  deposit_removal: "outflow",
  deposit_return: "inflow",
  manual_inflow: "inflow",
  manual_outflow: "outflow",
};

/** Cash on its way to the bank or back pays nobody. */
export const PAYING_MOVEMENT_KINDS: readonly CashMovementKind[] = ["expense", "expense_return", "manual_inflow", "manual_outflow"];

/** What each return gives back. */
export const RETURNED_MOVEMENT_KINDS: Partial<Record<CashMovementKind, CashMovementKind>> = { expense_return: "expense", deposit_return: "deposit_removal" };

export const CASH_COUNT_PURPOSES = ["baseline", "closing", "handover"] as const;

export const CASH_CHANGE_DIRECTIONS = ["addition", "removal"] as const;

export const CASH_DEPOSIT_EVIDENCE_KINDS = ["citation", "uploaded_record"] as const;

export const CASH_DEPOSIT_STATES = [
  "awaiting_verification",
  "partially_verified",
  "partly_returned_verified",
  "verified",
  "returned",
  "corrected",
  "discrepancy_recorded",
] as const;
export type CashDepositState = (typeof CASH_DEPOSIT_STATES)[number];

export const CASH_RECLASSIFICATION_KINDS = ["verified_deposit", "physical_return"] as const;

export const CASH_RECLASSIFICATION_STATUSES = ["pending", "approved", "rejected"] as const;
