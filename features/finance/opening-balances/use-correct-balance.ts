/*
 * Holds what the correction form of one opening balance needs: the typed entries, the attempt and
 * the way to send it. A press on correct prepares the draft and sends it through write, which then
 * puts the service's correction into the list already loaded.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import type { AmendableQuery } from "@/ui/loading/online-query";
import {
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

/**
 * The attempt is bound to account, business and balance id, so each balance has an attempt of its
 * own.
 */
export function useCorrectBalance({ context: { accountId, businessId }, balance, amend }: BalanceCorrecting) {
  const { id: openingBalanceId, currency } = balance;
  const form = useFinanceAttempt<CorrectionPayload>({ accountId, businessId, command: "opening-correct", targetId: openingBalanceId });
  const write = async (requestKey: string, payload: CorrectionPayload) => {
    const { correction } = await requireBusinessApi(businessId).openingBalances.correct({ openingBalanceId, requestKey, ...payload });
    // Uses the correction that the service returned, not the payload that was sent.
    amend((balances) => withCorrection(balances, openingBalanceId, correction));
  };
  // What is typed belongs to the balance as it was then: the service tells of a colleague's correction, and the next attempt is based on that.
  const { facts: begunOn, entries: draft, change } = useEntriesOn(EMPTY_CORRECTION, { newest: balance, beginsAnew: form.beginsAnew });
  // A balance that is no longer active ends the form only when neither a failure nor an attempt is
  // left to deal with.
  return {
    isOver: begunOn.status !== "active" && !form.failure && !form.attempt,
    draft,
    change,
    form,
    write,
    // The version is taken from begunOn, not from the newest balance. Entries begun on version 2
    // go out with 2, even if the list has reached 3.
    correct: () => sendPrepared(prepareCorrection(draft, { currency, version: lastVersion(begunOn) }), { form, write }),
  };
}
