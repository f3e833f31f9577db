import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useGymBranches } from "@/features/finance/suppliers/use-supplier-lists";
import { useSupplierWrite } from "@/features/finance/suppliers/use-supplier-write";
import type { SupplierTabProps } from "@/features/finance/suppliers/use-suppliers-section";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import { changePayout, NEW_PAYOUT, type PayoutDraft, preparePayout, type SupplierPayoutPayload } from "./payout-record";

/** The sheet that holds the form. */
export const RECORD_PAYOUT = "record-payout";

/** The payout being entered. It belongs to the tab: closing its sheet loses nothing. */
export function usePayout({ section, suppliers, bills }: SupplierTabProps) {
  const { context, signal, currency, timeZone } = section;
  const { businessId } = context;
  const [draft, setDraft] = useState(NEW_PAYOUT);
  const { cashSessionId } = draft;
  const isCash = draft.method === "cash";
  const branches = useGymBranches(section);
  const cash = () => requireBusinessApi(businessId).cashSessions;
  const sessions = useSignalledQuery(signal, async () => (isCash ? (await cash().list()).sessions : []), [businessId, isCash]);
  const movements = useSignalledQuery(signal, async () => (isCash && cashSessionId ? (await cash().detail({ sessionId: cashSessionId })).movements : []), [
    businessId,
    isCash,
    cashSessionId,
  ]);
  const { frame, submit } = useSupplierWrite<SupplierPayoutPayload>({
    context,
    command: "supplier-payout",
    host: section.hostOf(RECORD_PAYOUT),
    send: ({ payouts }, body) => payouts.record(body),
  });
  return {
    draft,
    change: (part: Partial<PayoutDraft>) => setDraft((held) => changePayout(held, part)),
    suppliers,
    billsOfSupplier: bills.filter(({ supplier }) => supplier.id === draft.supplierId),
    branches,
    sessions,
    movements,
    frame,
    record: () => submit(preparePayout(draft, { suppliers, bills, movements: movements.data, currency, timeZone })),
  };
}

export type PayoutEntry = ReturnType<typeof usePayout>;
