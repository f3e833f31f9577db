/**
 * Exports an empty contract object that declares no calls.
 */
export const membershipPaymentFollowUpsContract = {};
