import { useCallback, useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { CashSession, CashStaff } from "./cash-records";
import { useLastReady } from "./use-last-ready";

type CashSessions = {
  query: OnlineQueryState<{ sessions: CashSession[] }>;
  /** The newest list that was read, for the sheets over it. */
  known: readonly CashSession[];
  /** The list gives way to the loading line meanwhile. */
  readAgain: () => void;
};

export function useCashSessions(businessId: string): CashSessions {
  const [reads, setReads] = useState(0);
  const query = useOnlineQuery(() => requireBusinessApi(businessId).cashSessions.list(), [businessId, reads]);
  const known = useLastReady(query, businessId);
  const readAgain = useCallback(() => setReads((count) => count + 1), []);
  return { query, known: known?.sessions ?? [], readAgain };
}

export function useCashStaff(businessId: string): OnlineQueryState<readonly CashStaff[]> {
  return useOnlineQuery(async () => (await requireBusinessApi(businessId).cashSessions.staff()).assignments, [businessId]);
}
