/** Why the service refuses calls about payments, invoices and balances; the phone tells them apart by these very words. */
export type PaymentsRefusal =
  | "Money cannot be dated in the future."
  | "archived members cannot receive new invoices"
  | "ended membership periods require an authorized exception reason"
  | "member must have a home branch before invoicing"
  | "membership plan is not currently offered"
  | "membership plan must have a positive price to invoice";
