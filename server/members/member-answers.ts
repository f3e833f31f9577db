/*
 * Shapes stored members and membership periods into what calls return. Whatever depends on the day
 * is worked out from the given date at that moment.
 */
import type { Member } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { membershipOn, periodStatusOn } from "@/server/records/members/membership-summary";
import type { BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";

/**
 * Takes two fields off and sends the rest, so a field added to the record goes out too.
 */
export function memberAnswer({ archivings: _, earlierHomes: __, ...member }: Member) {
  return member;
}

/** A member as lists and the phone's copy show one. */
export function memberListItem(records: Records, member: Member, today: BusinessDate) {
  return { ...memberAnswer(member), membership: membershipOn(records.where(membershipPeriods, { memberId: member.id }), today) };
}

export function periodAnswer(period: MembershipPeriod, today: BusinessDate) {
  return { ...period, scopeBranchIds: [...period.scopeBranchIds], status: periodStatusOn(period, today) };
}
