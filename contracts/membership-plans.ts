/**
 * Exports two empty contracts, named like the filled ones in
 * `contracts/members/membership-plans.ts`.
 */
export const memberTrialSettingsContract = {};
export const membershipPlansContract = {};
