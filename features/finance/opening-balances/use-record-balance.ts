/*
 * Keeps the draft of a new opening balance together with the branches, the member finder and the
 * currency it depends on. Pressing record turns all of these into one payload by prepareRecord,
 * and sendPrepared takes the result on to write.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessCurrency } from "@/features/finance/kit/business-profile-info";
import { useMemberFinder } from "@/features/finance/kit/fields/use-member-finder";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { EMPTY_RECORD, prepareRecord, type RecordDraft, type RecordPayload } from "./opening-balance";

export type BalanceRecording = { context: FinanceSectionContext; host: FormHost };

export function useRecordBalance({ context: { accountId, businessId } }: BalanceRecording) {
  const currency = useBusinessCurrency(businessId);
  const branches = useOnlineQuery(() => requireBusinessApi(businessId).branches.list(), [businessId]);
  const finder = useMemberFinder(businessId);
  const [draft, setDraft] = useState(EMPTY_RECORD);
  // There is no balance id yet, so the fixed text "new" stands as the target.
  const form = useFinanceAttempt<RecordPayload>({ accountId, businessId, command: "opening-record", targetId: "new" });
  const write = (requestKey: string, payload: RecordPayload) => requireBusinessApi(businessId).openingBalances.create({ requestKey, ...payload });
  // Merges into the latest held draft, so two changes made before the next render both survive.
  const change = (change: Partial<RecordDraft>) => setDraft((held) => ({ ...held, ...change }));
  return {
    currency,
    branches,
    finder,
    draft,
    change,
    // The chosen member lives in the finder, outside the draft, and would otherwise stay chosen
    // under the new kind.
    chooseKind: (kind: RecordDraft["kind"]) => {
      finder.clear();
      change({ kind });
    },
    form,
    write,
    record: () => {
      // Looked up at the press; undefined when the branches are not loaded or none is chosen.
      const branchName = branches.data?.find(({ id }) => id === draft.branchId)?.name;
      sendPrepared(prepareRecord(draft, { member: finder.chosen, currency, branchName }), { form, write });
    },
  };
}
