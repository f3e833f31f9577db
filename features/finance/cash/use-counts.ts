import { useState } from "react";
import type { CASH_COUNT_PURPOSES } from "@/contracts/cash/cash-values";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useDirectWrite } from "@/features/finance/kit/attempt/use-direct-write";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { CashSession } from "./cash-records";
import { type CashContext, useCashWrite } from "./use-cash-write";

export type CountPurpose = (typeof CASH_COUNT_PURPOSES)[number];

type Counts = { context: CashContext; session: CashSession; host: FormHost };

export function useCounts({ context, session: { id: sessionId, branch, currency, activeCount }, host }: Counts) {
  const [problem, setProblem] = useState<string | null>(null);
  const starting = useCashWrite<{ purpose: CountPurpose }>({ context, command: "cash-count-start", targetId: sessionId, host }, (api, body) =>
    api.countStart({ sessionId, ...body }),
  );
  const completing = useDirectWrite("Complete count", host);
  const abandoning = useDirectWrite("Abandon count", host);
  const failure = completing.failure ?? abandoning.failure;
  // What was counted for one purpose would else complete the next count, and a closing count closes the session.
  const about = { newest: activeCount, subjectOf: (count: typeof activeCount) => count?.id, beginsAnew: failure !== null };
  const { facts: count, entries, change } = useEntriesOn({ amount: "", reason: "" }, about);
  const calls = () => requireBusinessApi(context.businessId).cashSessions;

  const rowsOf = (purpose: CountPurpose) => [
    { label: "Session", value: branch.name },
    { label: "Count", value: purpose },
  ];
  const start = (purpose: CountPurpose) => starting.submit({ payload: { purpose }, rows: rowsOf(purpose) });
  const complete = () => {
    if (!count) return;
    const countedAmountMinor = parseRupeesToMinor(entries.amount, currency);
    setProblem(countedAmountMinor === null ? "Enter the counted amount in rupees." : null);
    if (countedAmountMinor === null) return;
    const counted = { label: "Counted", value: formatMinorCurrency(countedAmountMinor, currency) };
    completing.run(async () => calls().countComplete({ countId: count.id, countedAmountMinor }), [...rowsOf(count.purpose), counted], count.id);
  };
  const abandon = () => {
    const reason = entries.reason.trim();
    if (!count || !reason) return;
    abandoning.run(async () => calls().countAbandon({ countId: count.id, reason }), [...rowsOf(count.purpose), { label: "Reason", value: reason }], count.id);
  };
  return {
    /** The one in progress, also after a colleague has ended it while something was typed for it. */
    count,
    entries,
    change,
    problem,
    starting,
    completing,
    abandoning,
    /** Why a count that has gone from here was not ended by this phone. An unclear request needs no word then: the records tell. */
    refusal: count || !failure?.kind ? null : failure,
    busy: starting.form.attempt !== null || completing.pending || abandoning.pending,
    start,
    complete,
    abandon,
  };
}
