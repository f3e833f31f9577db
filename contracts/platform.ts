/**
 * Holds a contract without entries; importing it adds no calls.
 */
export const platformContract = {};
