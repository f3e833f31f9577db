import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { CashSessionDetail } from "./cash-records";
import { useLastReady } from "./use-last-ready";

/** `known` is what was read last: the forms that stand on it outlive a reading that fails. */
export function useSessionDetail(businessId: string, sessionId: string): { query: OnlineQueryState<CashSessionDetail>; known: CashSessionDetail | null } {
  const query = useOnlineQuery(() => requireBusinessApi(businessId).cashSessions.detail({ sessionId }), [businessId, sessionId]);
  return { query, known: useLastReady(query, sessionId) };
}
