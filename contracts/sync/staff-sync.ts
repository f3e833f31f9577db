import * as v from "valibot";
import { accessGrantListedOutput } from "@/contracts/attendance/access-grants";
import { visitOutput } from "@/contracts/attendance/attendance-visits";
import { declare } from "@/contracts/fields/declare";
import { coercedIntegerFrom, nonEmptyText, text, uuidText } from "@/contracts/fields/fields";
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import { businessProfileOutput } from "@/contracts/gym/business-profile";
import { memberListItemOutput } from "@/contracts/members/members";
import { membershipPeriodOutput } from "@/contracts/members/membership-periods";
import { membershipPlanListOutput } from "@/contracts/members/membership-plans";
import { membershipPaymentReportQueueEntry } from "@/contracts/payments/membership-payments";
import { financeCapabilityMineOutput } from "@/contracts/team/finance-capabilities";

export const staffSyncPullInput = v.strictObject({
  /** The position after the last page that the phone applied; absent asks for a snapshot. */
  cursor: v.optional(text(1, 4096)),
  limit: v.optional(coercedIntegerFrom(1, 1000), 500),
});

export const staffSyncBranch = v.object({ id: uuidText, name: nonEmptyText });

export const staffSyncCapabilityGrant = v.object({
  capability: nonEmptyText,
  /** Null grants it at every branch of the gym. */
  branchId: v.nullable(uuidText),
});

export const staffSyncPermissions = v.object({
  assignmentId: uuidText,
  role: nonEmptyText,
  homeBranchId: v.nullable(uuidText),
  staffCapabilities: v.array(staffSyncCapabilityGrant),
  finance: financeCapabilityMineOutput,
});

export const staffSyncChanges = v.object({
  /** Absent means unchanged. */
  businessProfile: v.optional(businessProfileOutput),
  branches: v.array(staffSyncBranch),
  /** The phone drops its synced visits of earlier business dates. */
  visitWindowStart: v.pipe(v.string(), v.regex(DATE_PATTERN)),
  /** The whole list; it replaces the phone's on every page. */
  plans: membershipPlanListOutput,
  members: v.array(memberListItemOutput),
  membershipPeriods: v.array(membershipPeriodOutput),
  accessApprovals: v.array(accessGrantListedOutput),
  visits: v.array(visitOutput),
  myPermissions: staffSyncPermissions,
  /** Reports that still wait for confirmation. */
  pendingPaymentReports: v.array(membershipPaymentReportQueueEntry),
});

export const staffSyncTombstoneSchema = v.object({
  entity: v.picklist(["member", "branch", "membershipPeriod", "accessApproval", "visit", "paymentReport"]),
  id: uuidText,
});

export const staffSyncPullOutput = v.object({
  cursor: nonEmptyText,
  /** Further pages are ready now. */
  hasMore: v.boolean(),
  /** A new snapshot begins: the phone discards its synced rows before it applies this page. */
  resetLocal: v.boolean(),
  fullResync: v.boolean(),
  changes: staffSyncChanges,
  tombstones: v.array(staffSyncTombstoneSchema),
});

export const staffSyncContract = {
  pull: declare({
    method: "GET",
    path: "/staff-sync/pull",
    summary: "Pull the offline sync snapshot or delta with tombstones",
    input: staffSyncPullInput,
    output: staffSyncPullOutput,
  }),
};
