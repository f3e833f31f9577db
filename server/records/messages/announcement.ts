import type { InferOutput } from "valibot";
import type { announcementSchema } from "@/contracts/messages/announcements";
import { homeBranchAt, type Member, members, wasArchivedAt } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { membershipPlans, planRevisions } from "@/server/records/members/membership-plan";
import { coveredUntil, periodStatusOn } from "@/server/records/members/membership-summary";
import { addDays, businessDateAt } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

type Announced = InferOutput<typeof announcementSchema>;

export type Audience = Announced["audience"];

export type DeliveryCounts = Announced["delivery"]["push"];

export type Announcement = Omit<Announced, "audienceLabel" | "senderName" | "recipientCount" | "delivery"> & {
  /** The members whom it reached; null until it goes out. */
  recipients: { count: number } | null;
  /** How its messages fared where not all of them arrived. */
  delivery?: Announced["delivery"];
};

/** The switch of one reception member (the id is that of the assignment). */
type AnnouncementPermission = { id: string; canSend: boolean };

export const announcements = recordKind<Announcement>("announcements");
export const announcementPermissions = recordKind<AnnouncementPermission>("announcementPermissions");

/** The active members whom an audience reaches at that instant, as the gym was then. */
export function audienceMembers(records: Records, audience: Audience, { instant, timezone }: { instant: string; timezone: string }): Member[] {
  const active = records.all(members).filter((member) => member.createdAt <= instant && !wasArchivedAt(member, instant));
  if (audience.kind === "gym") return active;
  if (audience.kind === "branch") return active.filter((member) => homeBranchAt(member, instant) === audience.branchId);
  const today = businessDateAt(instant, timezone);
  return active.filter((member) => {
    const known = records.where(membershipPeriods, { memberId: member.id }).filter(({ createdAt }) => createdAt <= instant);
    if (audience.kind === "plan") return known.some((period) => periodStatusOn(period, today) === "current" && planOf(records, period) === audience.planId);
    // Nobody is asked to renew who has done so.
    const lastDay = coveredUntil(known, today);
    return lastDay !== null && lastDay <= addDays(today, audience.days);
  });
}

/** A period without a revision belongs to the default plan of its duration. */
function planOf(records: Records, { planRevisionId, planKind }: MembershipPeriod): string | undefined {
  return records.get(planRevisions, planRevisionId)?.planId ?? records.where(membershipPlans, { planKind, legacyDefault: true })[0]?.id;
}
