import { recordKind } from "@/server/store/record-kind";

/** The latest invitation of a member to the members' own application (the id is that of the member). */
export type MemberInvitation = {
  id: string;
  email: string;
  sentAt: string;
  expiresAt: string;
  /** Set once the member has accepted it and is linked to an account. */
  acceptedAt: string | null;
};

export const memberInvitations = recordKind<MemberInvitation>("memberInvitations");
