// In characters after trimming.
export const ANNOUNCEMENT_TITLE_MAX = 120;
export const ANNOUNCEMENT_BODY_MAX = 2000;

/** How far ahead an announcement can look for memberships that end. */
export const ANNOUNCEMENT_EXPIRING_DAYS_MAX = 90;
