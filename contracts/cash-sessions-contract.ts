/**
 * An empty object, with neither procedures nor nested branches in it.
 */
export const cashSessionsContract = {};
