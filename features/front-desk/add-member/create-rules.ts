/*
 * Checks what was typed about a new member and turns a failed save into words for the form. A
 * draft is trimmed first, then judged field by field, and comes out either as errors or as the
 * input to send. After a failed send, one function tells whether the member may be kept on the
 * phone, and another maps a clear refusal to a field or to the whole form. Both paths draw on the
 * same field sentences, so a field reads alike whether the phone or the server refused it.
 */
import { type FailureKind, isUnanswered, readFailure } from "@/api/read-failure";
import {
  EMAIL_MAX_LENGTH,
  EMAIL_PATTERN,
  MOBILE_NUMBER_MAX_LENGTH,
  MOBILE_NUMBER_PATTERN,
  NAME_MAX_LENGTH,
  typedName,
  UUID_PATTERN,
} from "@/contracts/fields/typed-texts";
import { MEMBER_NUMBER_MAX_LENGTH } from "@/contracts/members/member-values";
import type { NewMember } from "@/data/outbox/kinds/add-member";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";

/**
 * The home branch has no entry, since its check goes by the pattern alone.
 */
const memberCreateLimits = {
  displayName: NAME_MAX_LENGTH,
  memberNumber: MEMBER_NUMBER_MAX_LENGTH,
  phone: MOBILE_NUMBER_MAX_LENGTH,
  email: EMAIL_MAX_LENGTH,
} as const;

/** Every field that the server takes has its place in the form. */
export type MemberCreateDraft = Record<keyof NewMember, string>;

type MemberCreateField = keyof MemberCreateDraft;

export type MemberCreateInput = NewMember;

export type MemberCreateErrors = Partial<Record<MemberCreateField, string>>;

/**
 * The 120 and the 32 are written out here while the check reads imported limits, so a changed
 * limit needs its sentence changed too.
 */
export const memberCreateFieldCopy: Record<MemberCreateField, string> = {
  displayName: "Enter a member name of up to 120 characters.",
  memberNumber: "Enter a member number of up to 32 characters, or leave it blank.",
  phone: "Enter a valid mobile number, or leave it blank.",
  email: "Enter a valid email address, or leave it blank.",
  homeBranchId: "Choose a home branch, or leave it blank.",
};

/** Every field is checked, so that all errors show at once. What was left blank is left out. */
export function validateMemberCreateDraft(
  draft: MemberCreateDraft,
): { kind: "invalid"; errors: MemberCreateErrors } | { kind: "ready"; input: MemberCreateInput } {
  const displayName = typedName(draft.displayName);
  // Trimming comes before the checks, so a field that holds nothing but spaces counts as blank and
  // not as faulty.
  const optional: Omit<MemberCreateDraft, "displayName"> = {
    memberNumber: draft.memberNumber.trim(),
    phone: draft.phone.trim(),
    email: draft.email.trim().toLowerCase(),
    homeBranchId: draft.homeBranchId.trim(),
  };
  // The member number needs no exception for a blank, as a length of 0 is within its limit. The
  // record type demands a check for each field, so a new field does not compile until it has one.
  const isSound: Record<MemberCreateField, boolean> = {
    displayName: displayName.length >= 1 && displayName.length <= memberCreateLimits.displayName,
    memberNumber: optional.memberNumber.length <= memberCreateLimits.memberNumber,
    phone: !optional.phone || (optional.phone.length <= memberCreateLimits.phone && MOBILE_NUMBER_PATTERN.test(optional.phone)),
    email: !optional.email || (optional.email.length <= memberCreateLimits.email && EMAIL_PATTERN.test(optional.email)),
    homeBranchId: !optional.homeBranchId || UUID_PATTERN.test(optional.homeBranchId),
  };
  const faulty = (Object.keys(isSound) as MemberCreateField[]).filter((field) => !isSound[field]);
  if (faulty.length > 0) return { kind: "invalid", errors: Object.fromEntries(faulty.map((field) => [field, memberCreateFieldCopy[field]])) };
  // Empty texts are filtered out, so a blank phone is a missing key and not an empty value. The
  // name stands outside the filter, as the check above has made sure that it has at least one
  // character.
  return { kind: "ready", input: { displayName, ...Object.fromEntries(Object.entries(optional).filter(([, value]) => value)) } };
}

/**
 * The form's hook passes no current choice and falls back on what was tapped when this gives an
 * empty text.
 */
export const defaultMemberCreateBranch = (branches: readonly { id: string }[], current = "") => defaultBranchChoice(branches, current);

/** Whether nobody can tell if the server has the member: no answer, a server error, or too many requests. */
export function isOfflineSaveableCreate(error: unknown): boolean {
  // Asked before mapMemberCreateFailure during a save: a 503 or a 429 leads to the phone's own
  // copy, a 409 goes on to be mapped to a field.
  return isUnanswered(error);
}

export const memberCreateFailureCopy = {
  unauthorized: "Your session has ended. Sign in again to continue.",
  forbidden: "Your current role cannot add members in this gym.",
  notFound: "The selected gym or branch was not found. Try again.",
  invalid: "Tovrek did not accept these values. Check the fields.",
  server: "The member could not be added. Try again.",
  notQueued: "This phone could not save the member. Try again when online.",
} as const;

/**
 * The record type wants an entry for each kind, also for "conflict", which mapMemberCreateFailure
 * answers before it looks here.
 */
const KINDS: Record<FailureKind, keyof typeof memberCreateFailureCopy> = {
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  "not-found": "notFound",
  invalid: "invalid",
  conflict: "invalid",
  "too-many": "server",
  "no-answer": "server",
  server: "server",
};

export type MemberCreateFailure = { kind: "form" | "unauthorized"; message: string } | { kind: "field"; field: MemberCreateField; message: string };

/** The words by which a refusal names the field at fault, in the order in which they count. */
const FIELD_WORDS: readonly [field: MemberCreateField, words: readonly string[]][] = [
  ["homeBranchId", ["home branch"]],
  ["phone", ["phone", "mobile"]],
  ["email", ["email"]],
  ["memberNumber", ["member number", "member_number"]],
  ["displayName", ["display", "name"]],
];

export function mapMemberCreateFailure(error: unknown): MemberCreateFailure {
  const { kind, reason } = readFailure(error);
  // A conflict is put down to the member number without reading the reason.
  if (kind === "conflict") return { kind: "field", field: "memberNumber", message: "This member number is already in use. Choose another." };
  // The reason is searched for an invalid value only. A 403 whose text happens to contain "name"
  // therefore stays a message for the whole form.
  const words = kind === "invalid" ? reason.toLowerCase() : "";
  // The first row that matches wins. A reason such as "Email or name is wrong" lands at the email,
  // because the broad word "name" is tried last.
  const field = FIELD_WORDS.find(([, named]) => named.some((word) => words.includes(word)))?.[0];
  return field
    ? { kind: "field", field, message: memberCreateFieldCopy[field] }
    : { kind: kind === "unauthorized" ? kind : "form", message: memberCreateFailureCopy[KINDS[kind]] };
}
