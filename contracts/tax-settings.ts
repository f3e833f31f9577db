/**
 * An empty contract: it declares no calls and refuses nothing.
 */
export const taxSettingsContract = {};
