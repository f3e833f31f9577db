/**
 * An empty object, which contributes no procedure and no refusal reason.
 */
export const businessProfileContract = {};
