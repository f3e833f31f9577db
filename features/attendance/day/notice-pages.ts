import type { ApiClient } from "@/api/staff-api";

const OTHER_BRANCH_VISITS = 25;
const PASS_NOTICES = 50;

type Cursor = string | undefined;

/** Visits of a branch's own members elsewhere in the gym, page by page. */
export const otherBranchVisits = (api: ApiClient, branchId: string) => async (cursor: Cursor) => {
  const { notices, nextCursor } = await api.attendanceVisits.homeBranchNotices({ branchId, limit: OTHER_BRANCH_VISITS, cursor });
  return { items: notices, nextCursor };
};

export const passNotices = (api: ApiClient) => async (cursor: Cursor) => {
  const { notices, nextCursor } = await api.memberPasses.notices({ limit: PASS_NOTICES, cursor });
  return { items: notices, nextCursor };
};
