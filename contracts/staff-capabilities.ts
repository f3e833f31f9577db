/**
 * Exports a contract with no entries, hence no declared calls.
 */
export const staffCapabilitiesContract = {};
