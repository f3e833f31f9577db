import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import type { CashSession, CashSessionDetail, CashStaff } from "./cash-records";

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

/** `known` is what was read last: the forms that stand on it outlive a reading that fails. */
export function useSessionDetail(businessId: string, sessionId: string): { query: OnlineQueryState<CashSessionDetail>; known: CashSessionDetail | null } {
  const query = useOnlineQuery(() => requireBusinessApi(businessId).cashSessions.detail({ sessionId }), [businessId, sessionId]);
  return { query, known: useLastReady(query, sessionId) };
}

/** What the read of `subject` brought last, also while it runs anew or after it failed: an open form must outlive both. */
function useLastReady<Data>({ data }: OnlineQueryState<Data>, subject: string): Data | null {
  const [last, setLast] = useState<{ subject: string; data: Data } | null>(null);
  if (data !== null && (last?.data !== data || last.subject !== subject)) setLast({ subject, data });
  return data ?? (last?.subject === subject ? last.data : null);
}
