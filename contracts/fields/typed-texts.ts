// What a typed text may be. Records check it; forms read it here, which load no validator for it.

/** The longest name of a person, a gym or a branch. */
export const NAME_MAX_LENGTH = 120;

/** The longest reason for correcting, moving, granting or ending something. */
export const REASON_MAX_LENGTH = 500;

const NOTHING_VISIBLE = /^[\s\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}\u2800]*$/u;

/** What every form and record takes a typed name for: without the blanks around it, and empty when nothing of it can be seen. */
export function typedName(text: string): string {
  return NOTHING_VISIBLE.test(text) ? "" : text.trim();
}

export const EMAIL_MAX_LENGTH = 254;

export const EMAIL_PATTERN = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

export const MOBILE_NUMBER_MAX_LENGTH = 20;

export const MOBILE_NUMBER_PATTERN = /^\+?\d[\d ()-]{5,18}$/;

/** Any 8-4-4-4-12 hexadecimal text, in either case. */
export const UUID_PATTERN = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

/** The form of a business date; whether the calendar has such a day is another question. */
export const DATE_PATTERN = /^\d{4}-\d{2}-\d{2}$/;
