import { accounts } from "@/server/records/accounts";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { isActive, staffAssignments } from "./staff";

const INVITATION_DAYS = 7;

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

/** Invites somebody to the staff. Whatever was sent to that address before and never accepted is void. */
export function inviteStaff(records: Records, { now, ...invited }: Pick<StaffInvitation, "email" | "role" | "invitedByAssignmentId"> & { now: string }): void {
  for (const earlier of records.where(staffInvitations, { email: invited.email, acceptedAt: null })) records.remove(staffInvitations, earlier.id);
  const expiresAt = new Date(Date.parse(now) + INVITATION_DAYS * 86_400_000).toISOString();
  records.put(staffInvitations, { id: crypto.randomUUID(), ...invited, createdAt: now, expiresAt, acceptedAt: null });
}

/** Nobody joins twice: an invitation of somebody who works in the gym could not be accepted. */
export function worksHere(records: Records, email: string, now: string): boolean {
  const own = records.where(accounts, { email }).flatMap(({ id }) => records.where(staffAssignments, { accountId: id }));
  return own.some((assignment) => isActive(assignment, now));
}
