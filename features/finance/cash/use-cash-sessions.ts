/*
 * Reads the cash sessions, the cash staff and the detail of one session for a business. The API is
 * looked up inside each query's callback, so nothing is asked for until the query runs, and the
 * ids used there are listed as its dependencies.
 */
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { CashSession, CashSessionDetail, CashStaff } from "./cash-records";

export function useCashSessions(businessId: string): OnlineQueryState<{ sessions: CashSession[] }> {
  return useOnlineQuery(() => requireBusinessApi(businessId).cashSessions.list(), [businessId]);
}

export function useCashStaff(businessId: string): OnlineQueryState<readonly CashStaff[]> {
  // Takes the `assignments` out of the answer, so callers get a bare list, whereas
  // `useCashSessions` keeps its `sessions` wrapper.
  return useOnlineQuery(async () => (await requireBusinessApi(businessId).cashSessions.staff()).assignments, [businessId]);
}

export function useSessionDetail(businessId: string, sessionId: string): OnlineQueryState<CashSessionDetail> {
  return useOnlineQuery(() => requireBusinessApi(businessId).cashSessions.detail({ sessionId }), [businessId, sessionId]);
}
