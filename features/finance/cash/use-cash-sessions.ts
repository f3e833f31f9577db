import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/features/finance/kit/use-signalled-query";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { CashSession, CashStaff } from "./cash-records";
import { useLastReady } from "./use-last-ready";

type CashSessions = {
  query: OnlineQueryState<{ sessions: CashSession[] }>;
  /** The newest list that was read, for the sheets over it. */
  known: readonly CashSession[];
};

export function useCashSessions(businessId: string, { changes, signal }: { changes: number; signal: number }): CashSessions {
  const query = useSignalledQuery(signal, () => requireBusinessApi(businessId).cashSessions.list(), [businessId, changes]);
  return { query, known: useLastReady(query, businessId)?.sessions ?? [] };
}

export function useCashStaff(businessId: string): OnlineQueryState<readonly CashStaff[]> {
  return useOnlineQuery(async () => (await requireBusinessApi(businessId).cashSessions.staff()).assignments, [businessId]);
}
