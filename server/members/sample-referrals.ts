/*
 * Walks through the first 300 members and gives some a referral and some an invitation to the
 * application. Both go through the ordinary calls at a past moment, the referral as the owner and
 * the invitation as reception. Acceptance is written straight into the records afterwards.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { members } from "@/server/records/members/member";
import { type MemberInvitation, memberInvitations } from "@/server/records/members/member-invitations";

/** The first member was brought by somebody from outside, some by other members, and some use the members' own application already. */
export function seedReferralsAndInvitations({ as, records, random, now, owner, staff }: SampleGymSeed): void {
  const list = records.all(members).slice(0, 300);
  for (const [index, { id: memberId, createdAt, email, status }] of list.entries()) {
    const { setReferral } = as(owner, createdAt).members;
    if (index === 0) setReferral({ memberId, ...OUTSIDE_REFERRAL });
    else if (random.chance(0.12)) {
      // Drawn from the positions before the member's own, so nobody refers themselves and no
      // circle can arise. Position 1 can draw only position 0.
      const referrerMemberId = list[random.between(0, index - 1)]?.id;
      setReferral({ memberId, referrerMemberId, groupLabel: random.chance(0.2) ? "Company offer" : null });
    }
    // The chance is drawn last, so members without an email address or an active status use up no
    // random number here.
    if (email === null || status !== "active" || !random.chance(0.2)) continue;
    const sentAt = daysAgo(now, random.between(8, 60));
    as(staff.reception, sentAt).members.sendInvitation({ memberId });
    // Only members themselves accept.
    if (random.chance(0.7)) records.put(memberInvitations, { ...(records.get(memberInvitations, memberId) as MemberInvitation), acceptedAt: sentAt });
  }
}

const OUTSIDE_REFERRAL = {
  referrerName: "Dr. Suresh Pai",
  groupLabel: "Back clinic",
  note: "Sends patients after their treatment; tell him how they do.",
};
