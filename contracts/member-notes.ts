/**
 * Exports two objects without members, one of them a contract.
 */
export const memberNotesContract = {};
export const memberVisibleNotes = {};
