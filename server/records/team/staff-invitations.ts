import { recordKind } from "@/server/store/record-kind";

/** An invitation to work in the gym. A new one for the same address replaces the one that waits. */
type StaffInvitation = {
  id: string;
  email: string;
  role: "admin" | "reception";
  invitedByAssignmentId: string;
  createdAt: string;
  expiresAt: string;
  acceptedAt: string | null;
};

export const staffInvitations = recordKind<StaffInvitation>("staffInvitations", { indexes: ["email"] });

export function isPending({ acceptedAt, expiresAt }: StaffInvitation, now: string): boolean {
  return acceptedAt === null && now < expiresAt;
}
