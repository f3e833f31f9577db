import type { LocalVisit } from "@/data/local/readers";
import { isRecentArrival } from "@/features/attendance/attendance-rules";
import { canCheckOutAt } from "@/features/attendance/day/attendance-rights";
import { canRecordMissedVisit } from "@/features/attendance/missed-visit/missed-visit-rules";
import type { MissedVisitFormProps } from "@/features/attendance/missed-visit/use-missed-visit";
import type { MemberRecord } from "@/features/members/record/member-record";

type Facts = { record: MemberRecord; online: boolean };

export type MissedVisitContext = MissedVisitFormProps["context"];

/** Open, and not so old that it was more likely never checked out. */
export function isHere({ arrivedAt, checkedOutAt }: Pick<LocalVisit, "arrivedAt" | "checkedOutAt">, nowMs: number): boolean {
  return !checkedOutAt && isRecentArrival(arrivedAt, nowMs);
}

/** Without a network the right is looked up when the check-out is saved. */
export function isCheckOutOffered({ record, online }: Facts, branchId: string): boolean {
  return online ? canCheckOutAt(record.context, branchId) : record.member.status === "active";
}

/**
 * What the form for a missed visit needs; null where none can be recorded. Without a network it offers every branch: the right
 * is looked up when the visit is saved.
 */
export function decideMissedVisitContext({ record, online }: Facts): MissedVisitContext | null {
  if (record.isLive) return canRecordMissedVisit(record.context) ? { ...record.context, businessTimezone: record.timezone } : null;
  if (online || record.member.status !== "active" || !record.assignmentId) return null;
  return {
    assignmentId: record.assignmentId,
    businessTimezone: record.timezone,
    canRecordRetrospective: true,
    retrospectiveBusinessWide: true,
    retrospectiveBranchIds: [],
  };
}
