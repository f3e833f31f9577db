import { EMAIL_MAX_LENGTH, EMAIL_PATTERN } from "@/contracts/fields/typed-texts";

export type InvitableRole = "admin" | "reception";

export function invitableRoles(role: string): InvitableRole[] {
  if (role === "owner") return ["admin", "reception"];
  return role === "admin" ? ["reception"] : [];
}

/** The address as the server takes it; null where it would refuse it. */
export function safeInviteEmail(typed: string): string | null {
  const email = typed.trim().toLowerCase();
  return email.length <= EMAIL_MAX_LENGTH && EMAIL_PATTERN.test(email) ? email : null;
}

export type Invited = { email: string; role: string };

/** Null for an answer that does not say who was invited as what. */
export function readInvited(answer: unknown): Invited | null {
  const { status, email, role } = (answer ?? {}) as Record<string, unknown>;
  return status === "invited" && typeof email === "string" && typeof role === "string" ? { email, role } : null;
}

/** Null where no answer came, or one that confirms nothing. */
export function inviteFailureCopy(status: number | null): string {
  switch (status) {
    case 401:
      return "Your session ended. Sign in again to invite.";
    case 403:
      return "Your current role cannot invite that role. The owner invites admins.";
    case 400:
      return "The email or role was not accepted.";
    case 429:
      return "Too many invitations were sent just now. Wait a moment and try again.";
    default:
      return "The invitation email could not be confirmed. If it does not arrive, invite again: a new invitation replaces the old one.";
  }
}
