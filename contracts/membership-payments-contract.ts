/**
 * Exports an empty contract object; it declares no calls.
 */
export const membershipPaymentsContract = {};
