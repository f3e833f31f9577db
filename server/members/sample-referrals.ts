import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { memberInvitations } from "@/server/records/members/member-invitations";
import { memberReferrals } from "@/server/records/members/member-referrals";
import { members } from "@/server/records/members/members";

/** The first member was brought by somebody from outside, some by other members, and some use the members' own application already. */
export function seedReferralsAndInvitations({ records, random, now }: SampleGymSeed): void {
  const list = records.all(members).slice(0, 300);
  const [first] = list;
  if (first) records.put(memberReferrals, { id: first.id, ...OUTSIDE_REFERRAL, createdAt: first.createdAt });
  for (const [index, { id, createdAt, email, status }] of list.entries()) {
    if (index > 0 && random.chance(0.12)) {
      const referrerMemberId = list[random.between(0, index - 1)]?.id ?? null;
      const groupLabel = random.chance(0.2) ? "Company offer" : null;
      records.put(memberReferrals, { id, referrerMemberId, referrerName: null, groupLabel, note: null, createdAt });
    }
    if (email !== null && status === "active" && random.chance(0.2)) {
      const sentAt = daysAgo(now, random.between(8, 60));
      records.put(memberInvitations, { id, email, sentAt, expiresAt: daysAgo(sentAt, -7), acceptedAt: random.chance(0.7) ? sentAt : null });
    }
  }
}

const OUTSIDE_REFERRAL = {
  referrerMemberId: null,
  referrerName: "Dr. Suresh Pai",
  groupLabel: "Back clinic",
  note: "Sends patients after their treatment; tell him how they do.",
};
