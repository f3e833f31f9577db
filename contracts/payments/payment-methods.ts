/** How a member can pay the gym, in the order in which the forms offer the ways. */
export const REPORTED_PAYMENT_METHODS = ["cash", "upi", "card_terminal", "bank_transfer"] as const;

/** "razorpay" marks money taken through the online gateway; nobody can report it by hand. */
export const RECORDED_PAYMENT_METHODS = [...REPORTED_PAYMENT_METHODS, "razorpay"] as const;

export const PAYMENT_ENDPOINT_KINDS = ["bank_account", "upi_merchant", "card_terminal"] as const;

export type ReportedPaymentMethod = (typeof REPORTED_PAYMENT_METHODS)[number];
export type RecordedPaymentMethod = (typeof RECORDED_PAYMENT_METHODS)[number];
export type PaymentEndpointKind = (typeof PAYMENT_ENDPOINT_KINDS)[number];
