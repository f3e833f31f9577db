import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import type { Supplier, SupplierBill, SupplierPermissions } from "./supplier-records";
import type { SupplierTab } from "./supplier-tables";

/** What the screen hands every part of the section. */
export type SupplierSection = {
  context: FinanceSectionContext;
  /** The gym's, for new records. */
  currency: string;
  timeZone: string | null;
  /** For `useSignalledQuery`. */
  signal: number;
  /** One sheet at a time; that of a bill has the bill's id. */
  openSheet: string | null;
  open: (sheet: string) => void;
  close: () => void;
  /** For the form in a sheet. `bill` stays in view when it leaves the list with a refusal. */
  hostOf: (sheet: string, bill?: SupplierBill) => FormHost;
};

export type SupplierTabProps = {
  section: SupplierSection;
  bills: readonly SupplierBill[];
  suppliers: readonly Supplier[];
  permissions: SupplierPermissions;
};

/**
 * The tabs of the section with the lists that all of them need. After a saved write everything is read and built anew; after
 * a refusal it is read again with the open sheet and its entries in place.
 */
export function useSuppliersSection(context: FinanceSectionContext) {
  const { businessId } = context;
  const [tab, setTab] = useState<SupplierTab>("bills");
  const { openId, changes, signal, shown, open, close, hostOf } = useOpenRecord<SupplierBill>();
  const { currency, timezone } = useBusinessProfileInfo(businessId);
  const api = () => requireBusinessApi(businessId).supplierFinance;
  const bills = useSignalledQuery(signal, () => api().bills.list(), [businessId, changes]);
  const suppliers = useSignalledQuery(signal, async () => (await api().suppliers.list()).suppliers, [businessId, changes]);
  const section: SupplierSection = {
    context,
    currency,
    timeZone: timezone,
    signal,
    openSheet: openId,
    open,
    close,
    hostOf,
  };
  const chooseTab = (chosen: SupplierTab) => {
    close();
    setTab(chosen);
  };
  return { section, tab, chooseTab, bills, suppliers, openBill: shown(bills.data?.bills ?? []) };
}
