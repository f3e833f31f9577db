/**
 * Exports the attendance visits contract as an empty object that declares no calls.
 */
export const attendanceVisitsContract = {};
