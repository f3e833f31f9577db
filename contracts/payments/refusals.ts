/** Why the service refuses calls about payments, invoices and balances; the phone tells them apart by these very words. */
export type PaymentsRefusal =
  | "archived members cannot receive new invoices"
  | "ended membership periods require an authorized exception reason"
  | "member must have a home branch before invoicing"
  | "membership plan is not currently offered"
  | "membership plan must have a positive price to invoice"
  | `the gym works in ${string}`
  | `a gym holds at most ${number} tax rates`;
