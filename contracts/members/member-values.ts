/** A membership that ends today or within this many days counts as expiring soon. */
export const EXPIRING_SOON_DAYS = 7;

export const MEMBER_STATUSES = ["active", "archived"] as const;

export type MemberStatus = (typeof MEMBER_STATUSES)[number];

export const MEMBERSHIP_STATES = ["current", "scheduled", "ended", "none"] as const;

export type MembershipState = (typeof MEMBERSHIP_STATES)[number];

export const MEMBERSHIP_FILTERS = ["current", "expiring_soon", "scheduled", "ended", "none"] as const;

export type MembershipFilter = (typeof MEMBERSHIP_FILTERS)[number];

export const MEMBER_NUMBER_MAX_LENGTH = 32;

export const memberSearchMaxLength = 64;

export const MEMBER_NOTE_MAX_LENGTH = 4000;
