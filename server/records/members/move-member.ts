import type { BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { type Member, members } from "./member";
import { membershipPeriods } from "./membership-period";

type Move = { homeBranchId: string | null; now: string; today: BusinessDate };

/** Gives a member another home branch. A plan for the home branch that runs or is still to come goes along. */
export function moveMember(records: Records, member: Member, { homeBranchId, now, today }: Move): Member {
  for (const period of records.where(membershipPeriods, { memberId: member.id, branchScope: "home" })) {
    if (period.lastValidDate >= today) records.put(membershipPeriods, { ...period, scopeHomeBranchId: homeBranchId });
  }
  const earlierHomes = [...(member.earlierHomes ?? []), { branchId: member.homeBranchId, until: now }];
  return records.put(members, { ...member, homeBranchId, earlierHomes, updatedAt: now });
}
