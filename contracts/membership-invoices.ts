/**
 * Exports an empty contract object, which declares no calls.
 */
export const membershipInvoicesContract = {};
