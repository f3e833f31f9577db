import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useHeld } from "@/ui/forms/use-held";
import type { AmendableQuery } from "@/ui/loading/online-query";
import {
  type CorrectionDraft,
  type CorrectionPayload,
  EMPTY_CORRECTION,
  lastVersion,
  type OpeningBalance,
  type OpeningBalances,
  prepareCorrection,
  withCorrection,
} from "./opening-balance";

export type BalanceCorrecting = {
  context: FinanceSectionContext;
  /** As the list shows it now. */
  balance: OpeningBalance;
  amend: AmendableQuery<OpeningBalances>["amend"];
  host: FormHost;
};

export function useCorrectBalance({ context: { accountId, businessId }, balance, amend }: BalanceCorrecting) {
  const { id: openingBalanceId, currency } = balance;
  const [draft, setDraft] = useState(EMPTY_CORRECTION);
  const form = useFinanceAttempt<CorrectionPayload>({ accountId, businessId, command: "opening-correct", targetId: openingBalanceId });
  const write = async (requestKey: string, payload: CorrectionPayload) => {
    const { correction } = await requireBusinessApi(businessId).openingBalances.correct({ openingBalanceId, requestKey, ...payload });
    amend((balances) => withCorrection(balances, openingBalanceId, correction));
  };
  // What is typed belongs to the balance as it was then: the service tells of a colleague's correction, and the next attempt is based on that.
  const begunOn = useHeld(balance, draft !== EMPTY_CORRECTION && !form.beginsAnew);
  return {
    isOver: begunOn.status !== "active" && !form.failure && !form.attempt,
    draft,
    change: (change: Partial<CorrectionDraft>) => setDraft((held) => ({ ...held, ...change })),
    form,
    write,
    correct: () => sendPrepared(prepareCorrection(draft, { currency, version: lastVersion(begunOn) }), { form, write }),
  };
}
