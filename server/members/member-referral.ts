/*
 * Merges a partial change into the one referral a member can have, then stores the result or
 * removes it when nothing is left. The answer adds the name of the referring member, looked up at
 * that moment.
 */
import type { InferOutput } from "valibot";
import type { setMemberReferralInput } from "@/contracts/members/members";
import type { GymCall } from "@/server/calls/call";
import { members } from "@/server/records/members/member";
import { type MemberReferral, memberReferrals } from "@/server/records/members/member-referrals";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

type ReferralChange = InferOutput<typeof setMemberReferralInput>;

/** A field that is left out keeps its value and null clears it; clearing the referrer and nothing else removes the referral. */
export function changeReferral({ records, now }: Pick<GymCall, "records" | "now">, { memberId, ...change }: ReferralChange): MemberReferral {
  records.need(members, memberId, "member not found");
  if (change.referrerMemberId) records.need(members, change.referrerMemberId, "referring member not found");
  if (change.referrerMemberId === memberId) refuse(400, "a member cannot refer themselves");

  const nothing = { id: memberId, referrerMemberId: null, referrerName: null, groupLabel: null, note: null, createdAt: now };
  // The member id is already split off, so a single key means that the referrer came alone. With a
  // null referrer and a note there are two keys, and the stored fields are kept.
  const removes = change.referrerMemberId === null && Object.keys(change).length === 1;
  const referral = { ...(removes ? nothing : (records.get(memberReferrals, memberId) ?? nothing)), ...change };
  // A referrer is either a member or a typed name, so setting one drops the stored other.
  if (change.referrerMemberId) referral.referrerName = null;
  if (change.referrerName) referral.referrerMemberId = null;
  if (isEmpty(referral)) records.remove(memberReferrals, memberId);
  else records.put(memberReferrals, referral);
  // Returned after a removal too, so the caller can answer with the nulls.
  return referral;
}

export function referralAnswer(records: Records, { id, ...referral }: MemberReferral) {
  const referrerMemberName = records.get(members, referral.referrerMemberId)?.displayName ?? null;
  return { memberId: id, ...referral, referrerMemberName, referralCreditMinor: null };
}

/**
 * The id and the creation time are filled in even when nothing is told, so they must not count.
 */
function isEmpty({ id: _, createdAt: __, ...told }: MemberReferral): boolean {
  return Object.values(told).every((value) => value === null);
}
