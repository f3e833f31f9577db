import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSupplierForm } from "@/features/finance/suppliers/use-supplier-form";
import { useGymBranches } from "@/features/finance/suppliers/use-supplier-lists";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { changePayout, NEW_PAYOUT, type PayoutDraft, preparePayout, type SupplierPayoutPayload } from "./payout-record";

/** The sheet that holds the form. */
export const RECORD_PAYOUT = "record-payout";

/** The payout being entered. It belongs to the tab: closing its sheet loses nothing. */
export function usePayout({ section, suppliers, bills }: SupplierTabProps) {
  const { context, currency } = section;
  const { businessId } = context;
  const { submit, ...form } = useSupplierForm<PayoutDraft, SupplierPayoutPayload>({
    section,
    sheet: RECORD_PAYOUT,
    command: "supplier-payout",
    blank: NEW_PAYOUT,
    merge: changePayout,
    send: ({ payouts }, body) => payouts.record(body),
  });
  const { draft } = form;
  const { cashSessionId } = draft;
  const isCash = draft.method === "cash";
  const branches = useGymBranches(businessId);
  const cash = () => requireBusinessApi(businessId).cashSessions;
  const sessions = useOnlineQuery(async () => (isCash ? (await cash().list()).sessions : []), [businessId, isCash]);
  const movements = useOnlineQuery(
    async () => (isCash && cashSessionId ? (await cash().detail({ sessionId: cashSessionId })).movements : []),
    [businessId, isCash, cashSessionId],
  );
  return {
    ...form,
    suppliers,
    billsOfSupplier: bills.filter(({ supplier }) => supplier.id === draft.supplierId),
    branches,
    currency,
    sessions,
    movements,
    record: () => submit(preparePayout(draft, { suppliers, bills, movements: movements.data, currency })),
  };
}

export type PayoutEntry = ReturnType<typeof usePayout>;
