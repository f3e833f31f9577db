/**
 * Provides a contract object that has no calls in it.
 */
export const publicContract = {};
