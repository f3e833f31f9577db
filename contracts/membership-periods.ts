/**
 * Exports a contract object without any calls in it.
 */
export const membershipPeriodsContract = {};
