import { useState } from "react";
import type { CASH_COUNT_PURPOSES } from "@/contracts/cash/cash-lists";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useDirectWrite } from "@/features/finance/kit/attempt/use-direct-write";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { CashSession } from "./cash-records";
import { type CashContext, useCashWrite } from "./use-cash-write";
import { useEntries } from "./use-entries";

export type CountPurpose = (typeof CASH_COUNT_PURPOSES)[number];

/** `active` is the count in progress. */
type Counts = { context: CashContext; session: CashSession; active: CashSession["activeCount"]; host: FormHost };

export function useCounts({ context, session: { id: sessionId, branch, currency }, active, host }: Counts) {
  const { entries, change } = useEntries({ amount: "", reason: "" });
  const [problem, setProblem] = useState<string | null>(null);
  const starting = useCashWrite<{ purpose: CountPurpose }>({ context, command: "cash-count-start", targetId: sessionId, host }, (api, body) =>
    api.countStart({ sessionId, ...body }),
  );
  const completing = useDirectWrite();
  const abandoning = useDirectWrite();
  const calls = () => requireBusinessApi(context.businessId).cashSessions;

  const start = (purpose: CountPurpose) => {
    const rows = [
      { label: "Session", value: branch.name },
      { label: "Count", value: purpose },
    ];
    void starting.submit({ body: { purpose }, rows });
  };
  const complete = async () => {
    if (!active) return;
    const countedAmountMinor = parseRupeesToMinor(entries.amount, currency);
    setProblem(countedAmountMinor === null ? "Enter the counted amount in rupees." : null);
    if (countedAmountMinor === null) return;
    if (!(await completing.run(async () => calls().countComplete({ countId: active.id, countedAmountMinor })))) return;
    change({ amount: "" });
    host.onChanged();
  };
  const abandon = async () => {
    const reason = entries.reason.trim();
    if (!active || !reason) return;
    if (!(await abandoning.run(async () => calls().countAbandon({ countId: active.id, reason })))) return;
    change({ reason: "" });
    host.onChanged();
  };
  return {
    entries,
    change,
    problem,
    starting,
    completing,
    abandoning,
    busy: starting.form.attempt !== null || completing.pending || abandoning.pending,
    start,
    complete: () => void complete(),
    abandon: () => void abandon(),
  };
}
