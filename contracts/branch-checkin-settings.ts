/**
 * An empty object, so it declares no procedure of its own.
 */
export const branchCheckinSettingsContract = {};
