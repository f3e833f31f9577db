/**
 * Exports an empty contract object: no calls are declared.
 */
export const openingBalancesContract = {};
