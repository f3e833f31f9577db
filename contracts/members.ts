/**
 * Exports two objects without members, one of them a contract.
 */
export const membersContract = {};
export const linkedMembers = {};
