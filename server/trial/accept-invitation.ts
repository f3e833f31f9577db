/*
 * Turns the first pending invitation for an address into a staff assignment. The search runs
 * through records bound to no gym; once a gym is found, all reading and writing goes through that
 * gym's own records. Both refusals come before the first write, so a refused call leaves nothing
 * half done.
 */
import { randomUUID } from "node:crypto";
import { type Account, accounts } from "@/server/records/accounts";
import { gyms } from "@/server/records/gyms";
import { notifyStaff } from "@/server/records/messages/staff-notification";
import { staffAssignments } from "@/server/records/team/staff";
import { isPending, staffInvitations, worksHere } from "@/server/records/team/staff-invitations";
import { staffName } from "@/server/records/team/staff-names";
import { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import type { Store } from "@/server/store/store";

/** Accepts the invitation that waits for an address, as its link would; somebody new gets an account. */
export function acceptInvitation(store: Store, email: string, now: string): { businessId: string; role: string } {
  const shared = new Records(store, null);
  // Gives one entry for each pending invitation, in the order of the gyms, and keeps the first. An
  // address invited by two gyms therefore joins one of them, and the other invitation is left
  // untouched.
  const [waiting] = shared.all(gyms).flatMap((gym) => {
    const records = shared.of(gym.id);
    return records.where(staffInvitations, { email }).flatMap((invitation) => (isPending(invitation, now) ? [{ gym, records, invitation }] : []));
  });
  if (!waiting) refuse(404, "no invitation waits for this address");
  const { gym, records, invitation } = waiting;
  const account = records.where(accounts, { email })[0] ?? newAccount(email, now);
  if (worksHere(records, email, now)) refuse(409, "they work in this gym already");
  // Also stores a new account, which newAccount only builds. An onboarding time that is already
  // set stays.
  records.put(accounts, { ...account, onboardingCompletedAt: account.onboardingCompletedAt ?? now, updatedAt: now });
  const assignment = records.put(staffAssignments, {
    id: randomUUID(),
    accountId: account.id,
    role: invitation.role,
    startsAt: now,
    endedAt: null,
    endedByAssignmentId: null,
    endReason: null,
    homeBranchId: null,
    mayRecordMeasurements: false,
  });
  records.put(staffInvitations, { ...invitation, acceptedAt: now });
  notifyStaff(records, { kind: "staff_joined", title: "New staff member", body: `${staffName(records, assignment)} joined as ${invitation.role}.` }, now);
  return { businessId: gym.id, role: invitation.role };
}

/**
 * The null onboarding time lets the caller fill in its own when it stores the account.
 */
function newAccount(email: string, now: string): Account {
  return {
    id: randomUUID(),
    email,
    name: null,
    mobileNumber: null,
    emailVerified: true,
    image: null,
    createdAt: now,
    updatedAt: now,
    onboardingCompletedAt: null,
  };
}
