/**
 * Exports a contract object without any supplier finance calls.
 */
export const supplierFinanceContract = {};
