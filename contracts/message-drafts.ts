/**
 * Exports an empty contract, named like the filled one in `contracts/messages/message-drafts.ts`.
 */
export const messageDraftsContract = {};
