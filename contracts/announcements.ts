/**
 * Exports the announcement and member notification contracts as empty objects that declare no
 * calls.
 */
export const announcementsContract = {};
export const memberNotificationsContract = {};
