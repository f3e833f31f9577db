/*
 * Lays out the supplier section: the row of tabs, the chosen tab's content and the detail of an
 * opened bill. A single hook owns the section's state and both queries, and the rest receives them
 * as props. The bills answer also brings the permissions that are handed to the tabs and the bill
 * detail.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { BillDetail } from "@/features/finance/suppliers/bills/bill-detail";
import { BillsTab } from "@/features/finance/suppliers/bills/bills-tab";
import { ClaimsTab } from "@/features/finance/suppliers/claims/claims-tab";
import { CreditsTab } from "@/features/finance/suppliers/payouts/credits-tab";
import { PayoutsTab } from "@/features/finance/suppliers/payouts/payouts-tab";
import { SupplierSummaryTab } from "@/features/finance/suppliers/summary/supplier-summary-tab";
import { Choices } from "@/ui/forms/choices";
import { SUPPLIER_TABS, type SupplierTab } from "./supplier-tables";
import { SuppliersTab } from "./suppliers-tab";
import { type SupplierTabProps, useSuppliersSection } from "./use-suppliers-section";

/** What the gym owes its suppliers and has paid them, and what staff paid for the gym themselves. */
export function SuppliersScreen({ context }: { context: FinanceSectionContext }) {
  const { section, tab, chooseTab, bills, suppliers, openBill } = useSuppliersSection(context);
  // The tab row stands outside the query panels and doesn't depend on their answers. Nesting the
  // panels gives the content both lists at once. The bill detail sits beside the tab content,
  // keyed by bill id, so opening another bill starts it with fresh state.
  return (
    <>
      <Choices name="Supplier records" sideways options={SUPPLIER_TABS} selected={tab} onSelect={chooseTab} />
      <QueryPanel query={bills} what="supplier bills" section="Finance">
        {({ bills: rows, permissions }) => (
          <QueryPanel query={suppliers} what="suppliers" section="Finance">
            {(registered) => (
              <>
                <TabContent tab={tab} section={section} bills={rows} suppliers={registered} permissions={permissions} />
                {openBill ? <BillDetail key={openBill.id} section={section} bill={openBill} permissions={permissions} /> : null}
              </>
            )}
          </QueryPanel>
        )}
      </QueryPanel>
    </>
  );
}

/**
 * Mounts only the chosen tab, so state kept inside one, such as the summary's range, is lost on
 * leaving it. A value added to the tab list needs a case here.
 */
function TabContent({ tab, ...props }: SupplierTabProps & { tab: SupplierTab }) {
  switch (tab) {
    case "bills":
      return <BillsTab {...props} />;
    case "payouts":
      return <PayoutsTab {...props} />;
    case "credits":
      return <CreditsTab {...props} />;
    case "claims":
      return <ClaimsTab {...props} />;
    case "summary":
      return <SupplierSummaryTab section={props.section} />;
    case "suppliers":
      return <SuppliersTab {...props} />;
  }
}
