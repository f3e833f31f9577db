import type { PullPage } from "./pull-page";

type Differences = Partial<Omit<PullPage, "changes">> & { changes?: Partial<PullPage["changes"]> };

/** A page that changes nothing but the cursor and the caller's permissions, with the differences that a test is about. */
export function pulledPage({ changes, ...frame }: Differences = {}): PullPage {
  return {
    cursor: "after the page",
    hasMore: false,
    resetLocal: false,
    tombstones: [],
    ...frame,
    changes: {
      branches: [],
      visitWindowStart: "",
      plans: { currency: "INR", plans: [] },
      members: [],
      membershipPeriods: [],
      accessApprovals: [],
      visits: [],
      myPermissions: { assignmentId: "assignment", role: "owner" },
      pendingPaymentReports: [],
      ...changes,
    },
  };
}
