/**
 * Exports two empty contract objects, so neither declares a route.
 */
export const paymentCollectionContract = {};
export const receivingAccountsContract = {};
