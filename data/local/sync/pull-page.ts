import { textOf } from "@/api/fields-of";
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";

/** One answer of the server, checked as far as its frame goes; the records in it are as they came. */
export type PullPage = {
  cursor: string;
  hasMore?: boolean;
  /** The page begins a new snapshot: what the phone holds goes first. */
  resetLocal?: boolean;
  changes: {
    businessProfile?: unknown;
    branches: unknown[];
    /** The first business date whose visits stay on the phone; empty when the server sent none that is a date. */
    visitWindowStart: string;
    plans: unknown;
    members: unknown[];
    membershipPeriods: unknown[];
    accessApprovals: unknown[];
    visits: unknown[];
    myPermissions: Record<string, unknown>;
    pendingPaymentReports: unknown[];
  };
  tombstones: unknown[];
};

/** Fails for an answer that lacks the cursor, the changes or the permissions; any other gap reads as empty. */
export function toPullPage(answer: unknown): PullPage {
  const page = fieldsOf(answer);
  const changes = fieldsOf(page?.changes);
  const myPermissions = fieldsOf(changes?.myPermissions);
  if (!page || typeof page.cursor !== "string" || !changes || !myPermissions) throw new Error("Staff sync answered with an unexpected shape.");
  return {
    cursor: page.cursor,
    hasMore: page.hasMore as boolean | undefined,
    resetLocal: page.resetLocal as boolean | undefined,
    changes: {
      businessProfile: changes.businessProfile,
      branches: listOf(changes.branches),
      visitWindowStart: isRealCalendarDate(textOf(changes.visitWindowStart)) ? textOf(changes.visitWindowStart) : "",
      plans: changes.plans ?? null,
      members: listOf(changes.members),
      membershipPeriods: listOf(changes.membershipPeriods),
      accessApprovals: listOf(changes.accessApprovals),
      visits: listOf(changes.visits),
      myPermissions,
      pendingPaymentReports: listOf(changes.pendingPaymentReports),
    },
    tombstones: listOf(page.tombstones),
  };
}

function fieldsOf(value: unknown): Record<string, unknown> | null {
  return typeof value === "object" && value !== null ? (value as Record<string, unknown>) : null;
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}
