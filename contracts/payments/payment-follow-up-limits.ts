export const FOLLOW_UP_NOTE_MAX = 1000;

/** The most follow-ups that one report's timeline carries. */
export const FOLLOW_UP_TIMELINE_LIMIT = 50;

/** The most reports that the follow-up queue carries. */
export const FOLLOW_UP_QUEUE_LIMIT = 100;
