/**
 * Exports an empty object; no pull call is declared here.
 */
export const staffSyncContract = {};
