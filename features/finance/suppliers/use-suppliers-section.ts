import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useBusinessProfileInfo } from "@/features/finance/kit/business-profile-info";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import type { AmendableQuery } from "@/ui/loading/online-query";
import type { Supplier, SupplierBill, SupplierBills, SupplierPermissions } from "./supplier-records";
import type { SupplierTab } from "./supplier-tables";
import { useAllBranches, useSupplierList } from "./use-supplier-lists";

/** What the screen hands every part of the section. */
export type SupplierSection = {
  context: FinanceSectionContext;
  /** The gym's, for new records. */
  currency: string;
  timeZone: string | null;
  /** Also that of a closed one; undefined while the branches are not read. */
  branchName: (branchId: string | undefined) => string | undefined;
  /** One sheet at a time; that of a bill has the bill's id. */
  openSheet: string | null;
  open: (sheet: string) => void;
  close: () => void;
  /** For the form in a sheet. */
  hostOf: (sheet: string) => FormHost;
  amendBills: AmendableQuery<SupplierBills>["amend"];
};

export type SupplierTabProps = {
  section: SupplierSection;
  bills: readonly SupplierBill[];
  suppliers: readonly Supplier[];
  permissions: SupplierPermissions;
};

/** The tabs of the section with the lists that all of them need. */
export function useSuppliersSection(context: FinanceSectionContext) {
  const { businessId } = context;
  const [tab, setTab] = useState<SupplierTab>("bills");
  const { openId, shown, open, close, hostOf } = useOpenRecord<SupplierBill>();
  const { currency, timezone } = useBusinessProfileInfo(businessId);
  const bills = useSupplierList(businessId, (api) => api.bills.list());
  const suppliers = useSupplierList(businessId, async (api) => (await api.suppliers.list()).suppliers);
  const branches = useAllBranches(businessId);
  const branchName = (branchId: string | undefined) => branches.data?.find(({ id }) => id === branchId)?.name;
  const section: SupplierSection = { context, currency, timeZone: timezone, branchName, openSheet: openId, open, close, hostOf, amendBills: bills.amend };
  const chooseTab = (chosen: SupplierTab) => {
    close();
    setTab(chosen);
  };
  return { section, tab, chooseTab, bills, suppliers, openBill: shown(bills.data?.bills ?? []) };
}
