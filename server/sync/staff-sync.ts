import { visitAnswer } from "@/server/attendance/visit-answers";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { businessProfile } from "@/server/gym/business-profile";
import { memberListItem, periodAnswer } from "@/server/members/member-answers";
import { planListAnswer } from "@/server/members/plan-answers";
import { reportQueueEntry } from "@/server/payments/payment-answers";
import { accessGrantStatus } from "@/server/records/attendance/access-grant";
import { feedMovedStatuses } from "@/server/records/moved-statuses";
import { isOpenReport, paymentReports } from "@/server/records/payments/payments";
import { staffGrants } from "@/server/records/team/staff";
import { addDays } from "@/server/store/business-dates";
import type { FeedRow } from "@/server/store/change-feed";
import { ownFinanceCapabilities } from "@/server/team/finance-capabilities";
import { callerMark, cursorOf, positionOf, type SyncPosition } from "./sync-cursor";
import { type PhoneCopy, phoneCopy, type SyncRow } from "./sync-rows";

/*
 * A phone's copy of the gym is filled by a snapshot and kept by the changes after it:
 *
 *   no cursor, or one that says nothing here  ->  a new snapshot, its first page with `resetLocal`
 *   the cursor of a snapshot with rows left   ->  its next page
 *   any other cursor                          ->  every row that changed since, as it is now; removed ones as tombstones
 *
 * What changes while a snapshot is read comes after it, because the snapshot keeps the feed's position of its first page.
 * Nothing here may refuse with 403: the phone would take it for ended access and wipe its copy, unsent saves included.
 */

const VISIT_WINDOW_DAYS = 30;

export const staffSyncFamily = family("staffSync", {
  pull: {
    run: (call, { cursor, limit }) => {
      feedMovedStatuses(call);
      const caller = callerMark(call);
      const known = positionOf(call, cursor);
      const isOtherCaller = known?.caller !== caller;
      if (known) feedStaleReports(call, isOtherCaller);

      const start: SyncPosition = known ?? { sequence: call.feed.position.sequence, snapshot: "start", caller };
      const changed = call.feed.since(start.sequence);
      const visitWindowStart = addDays(call.today, -VISIT_WINDOW_DAYS);
      const copy = phoneCopy(call, visitWindowStart);
      const { rows, next } = start.snapshot ? snapshotPage(copy, start, limit) : changesPage(changed, start, limit);
      return {
        cursor: cursorOf(call, { ...next, caller }),
        hasMore: next.snapshot !== null || (changed.at(-1)?.sequence ?? 0) > next.sequence,
        resetLocal: !known,
        fullResync: !known,
        changes: {
          // The zone in it cuts the phone's window of visits, so it comes no later than they do.
          ...((isOtherCaller || changed.some(({ entity }) => entity === "businessProfile")) && { businessProfile: businessProfile(call) }),
          visitWindowStart,
          plans: planListAnswer(call),
          myPermissions: ownPermissions(call),
          ...rowAnswers(call, copy, rows),
        },
        tombstones: rows.filter((row) => !copy.keeps(row)).map(({ entity, id }) => ({ entity, id })),
      };
    },
  },
});

type Page = { rows: readonly SyncRow[]; next: Omit<SyncPosition, "caller"> };

function snapshotPage(copy: PhoneCopy, { sequence, snapshot }: SyncPosition, limit: number): Page {
  const following = copy.snapshotAfter(snapshot === "start" ? null : snapshot, limit + 1);
  const rows = following.slice(0, limit);
  return { rows, next: { sequence, snapshot: following.length > limit ? (rows.at(-1) ?? null) : null } };
}

function changesPage(changed: readonly FeedRow[], { sequence }: SyncPosition, limit: number): Page {
  const page = changed.slice(0, limit);
  const rows = page.flatMap(({ entity, entityId }) => (entity === "businessProfile" ? [] : { entity, id: entityId }));
  return { rows, next: { sequence: page.at(-1)?.sequence ?? sequence, snapshot: null } };
}

function rowAnswers(call: GymCall, copy: PhoneCopy, rows: readonly SyncRow[]) {
  const { records, today, now } = call;
  return {
    branches: copy.recordsOf("branch", rows).map(({ id, name }) => ({ id, name })),
    members: copy.recordsOf("member", rows).map((member) => memberListItem(records, member, today)),
    membershipPeriods: copy.recordsOf("membershipPeriod", rows).map((period) => periodAnswer(period, today)),
    accessApprovals: copy.recordsOf("accessApproval", rows).map(({ cancelledAt, ...grant }) => ({
      ...grant,
      status: accessGrantStatus({ ...grant, cancelledAt }, now),
    })),
    visits: copy.recordsOf("visit", rows).map(visitAnswer),
    pendingPaymentReports: copy.recordsOf("paymentReport", rows).map((report) => reportQueueEntry(call, report)),
  };
}

function ownPermissions({ records, assignment }: GymCall) {
  const { id, role, homeBranchId } = assignment;
  const grants = records.where(staffGrants, { assignmentId: id, revokedAt: null });
  return {
    assignmentId: id,
    role,
    homeBranchId,
    staffCapabilities: grants.map(({ capability, branchId }) => ({ capability, branchId })),
    finance: ownFinanceCapabilities(records, assignment),
  };
}

/** Open reports carry names, and flags for the caller: they change with the member, the branch and the caller's rights. */
function feedStaleReports({ records, feed }: GymCall, isOtherCaller: boolean): void {
  for (const { id, memberId, receivingBranchId } of records.all(paymentReports).filter(isOpenReport)) {
    const named = Math.max(feed.sequenceOf("member", memberId), feed.sequenceOf("branch", receivingBranchId));
    if (isOtherCaller || named > feed.sequenceOf("paymentReport", id)) feed.changed("paymentReport", id);
  }
}
