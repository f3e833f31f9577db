/**
 * An empty contract without calls, inputs or outputs of its own.
 */
export const teamStaffContract = {};
