import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type CorrectionDraft, type CorrectionPayload, type OpeningBalance, prepareCorrection } from "./opening-balance";

export type BalanceCorrecting = {
  context: FinanceSectionContext;
  item: Pick<OpeningBalance, "id" | "currency">;
  /** Of the correction that the next one is based on, as the list shows it now. */
  version: number;
  host: FormHost;
};

export function useCorrectBalance({ context: { accountId, businessId }, item, version, host }: BalanceCorrecting) {
  const { id: openingBalanceId, currency } = item;
  const [draft, setDraft] = useState<CorrectionDraft>({ action: "replace", amount: "", reason: "" });
  const form = useFinanceAttempt<CorrectionPayload>({ accountId, businessId, command: "opening-correct", targetId: openingBalanceId });
  const write = (requestKey: string, payload: CorrectionPayload) =>
    requireBusinessApi(businessId).openingBalances.correct({ openingBalanceId, requestKey, ...payload });
  return {
    draft,
    change: (change: Partial<CorrectionDraft>) => setDraft((held) => ({ ...held, ...change })),
    form,
    write,
    correct: () => void sendPrepared(prepareCorrection(draft, { currency, version }), { form, write, host }),
  };
}
