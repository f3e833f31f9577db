/*
 * Decides who may send a member invitation and turns a failed attempt into a kind with a sentence
 * for the desk. A failure is sorted by its code first; the reason text is consulted for refusals
 * of access and for conflicts.
 */
import { fieldsOf } from "@/api/fields-of";
/**
 * Taken from the keys below, so a new kind begins with its message.
 */
export type InvitationFailureKind = keyof typeof messages;

const messages = {
  linked: "This member is already linked to an account.",
  email: "Add a valid email address to the member record before sending an invitation.",
  archived: "Restore this member before sending an invitation.",
  auth: "Your session or role does not allow sending invitations. Sign in again or contact an owner.",
  workspace_blocked: "This gym workspace is blocked. Contact Tovrek to restore access before sending an invitation.",
  rate: "Too many invitation requests. Wait before trying again.",
  offline: "Sending an invitation needs a connection. Connect and try again.",
  invalid: "This member is not saved on the server yet. Wait for it to sync, then try again.",
  unknown: "Invitation delivery could not be confirmed. A new invitation replaces any earlier link.",
} as const;

export const invitationFailureMessage = (kind: InvitationFailureKind): string => messages[kind];

/**
 * A null role may not send.
 */
export const canSendMemberInvite = (role: string | null) => role === "owner" || role === "admin" || role === "reception";

/** Never "offline": without an answer nobody knows whether the invitation went out. */
export function mapInvitationFailure(error: unknown): InvitationFailureKind {
  const { code: named, status, statusCode, data } = fieldsOf(error);
  // The first string or number wins, in this order: `{ status: 403 }` has no `code`, so 403 is
  // used.
  const code = [named, status, statusCode].find((value) => typeof value === "string" || typeof value === "number");
  const reason = reasonOf(fieldsOf(data));
  if (code === "BAD_REQUEST" || code === 400) return "invalid";
  // A substring test, so that longer names such as `SESSION_UNAUTHORIZED` match too.
  if (code === 401 || String(code).includes("UNAUTHORIZED")) return "auth";
  if (code === "FORBIDDEN" || code === 403) return reason === "workspace_blocked" ? "workspace_blocked" : "auth";
  if (code === "TOO_MANY_REQUESTS" || code === 429) return "rate";
  // From here on it is a conflict, and the wording of its reason is all that tells the cases
  // apart.
  if (code !== "CONFLICT" && code !== 409) return "unknown";
  // Lowered so that "ALREADY LINKED" still matches.
  const told = reason.toLowerCase();
  if (told.includes("already linked")) return "linked";
  if (told.includes("no usable email")) return "email";
  return told.includes("archived") ? "archived" : "unknown";
}

/** Some refusals carry their reason one record deeper. */
function reasonOf({ error, body }: Record<string, unknown>): string {
  // The outer text is tried first; the inner one counts only where the outer is not a string. With
  // neither, the reason is empty and matches no known case.
  const reason = [error, fieldsOf(body).error].find((value) => typeof value === "string");
  return typeof reason === "string" ? reason : "";
}
