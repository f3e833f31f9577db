/**
 * Exports the access grants contract as an empty object that declares no calls.
 */
export const accessGrantsContract = {};
