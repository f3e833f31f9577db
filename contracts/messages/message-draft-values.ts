/**
 * Sets the length limits of message drafts and lists their purposes and languages, from which both
 * the types and the schemas are derived.
 */
export const MESSAGE_DRAFT_MAX_LENGTH = 700;
export const MESSAGE_DRAFT_NOTE_MAX_LENGTH = 280;

export const MESSAGE_DRAFT_PURPOSES = ["renewal_reminder", "payment_due", "welcome", "birthday", "missed_you", "plan_expired", "offer", "custom"] as const;

export const MESSAGE_DRAFT_LANGUAGES = ["en", "hi", "hinglish"] as const;

export type MessageDraftPurpose = (typeof MESSAGE_DRAFT_PURPOSES)[number];
export type MessageDraftLanguage = (typeof MESSAGE_DRAFT_LANGUAGES)[number];
