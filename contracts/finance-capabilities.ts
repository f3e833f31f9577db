/**
 * Exports a contract object with no procedures in it.
 */
export const financeCapabilitiesContract = {};
