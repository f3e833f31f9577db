/*
 * Cleans and checks what is typed at sign-in; codes are reduced to ASCII digits before being cut,
 * so separators do not use up places.
 */
import { EMAIL_PATTERN } from "@/contracts/fields/typed-texts";

export const STAFF_CODE_LENGTH = 6;

/** The digits of a typed or pasted code. */
export function normalizeStaffCode(text: string): string {
  return text.replace(/[^0-9]/g, "").slice(0, STAFF_CODE_LENGTH);
}

export function isCompleteStaffCode(text: string): boolean {
  return /^[0-9]{6}$/.test(text) && text.length === STAFF_CODE_LENGTH;
}

export function isEmailAddress(text: string): boolean {
  return EMAIL_PATTERN.test(text);
}
