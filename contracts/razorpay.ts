/**
 * Exports two separate empty contract objects, neither declaring a call.
 */
export const razorpayConfigContract = {};
export const razorpayPaymentsContract = {};
