/**
 * Exports an empty contract object, so it declares no calls.
 */
export const authContract = {};
