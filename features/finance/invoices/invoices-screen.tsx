/*
 * Shows a business's invoices with the outstanding totals per currency, and opens a sheet for one
 * invoice or for issuing a new one. A single register query feeds all of it: the totals come
 * straight from the answer, the list passes through the chosen filter, and the issue form gets
 * every invoice unfiltered. One open-record state serves both sheets, with NEW as the id that
 * stands for the issue form.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { Figure, FigureGrid } from "@/features/finance/kit/figures/figure";
import { holdsCapability } from "@/features/finance/kit/finance-capabilities";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRows } from "@/features/finance/kit/records/record-rows";
import { useOpenRecord } from "@/features/finance/kit/records/use-open-record";
import { EmptyState } from "@/ui/blocks/state-panels";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Choices } from "@/ui/forms/choices";
import { OptionChip } from "@/ui/forms/option-chip";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { describeInvoice, filterInvoices, INVOICE_FILTERS, type Invoice, type InvoiceFilter } from "./invoice";
import { InvoiceDetail } from "./invoice-detail";
import { IssueForm } from "./issue-form";

/** Stands for the sheet of the invoice that is being issued. */
const NEW = "new";

/** What members owe for their membership periods. */
export function InvoicesScreen({ context }: { context: FinanceSectionContext }) {
  // The role and the grants decide here only whether the issue chip is drawn.
  const { businessId, role, grants } = context;
  // Narrows the list alone and sends no request; the totals stay those of the whole register.
  const [filter, setFilter] = useState<InvoiceFilter>("all");
  const record = useOpenRecord<Invoice>();
  const register = useInvoiceRegister(businessId);
  // Before the answer is there, the list is simply empty. The "No invoices" text sits in the
  // panel's child function, which works on the loaded answer, so a register still loading is not
  // reported as empty.
  const invoices = filterInvoices(register.data?.invoices ?? [], filter);
  // The lookup gets the filtered list, not the whole register, and is skipped until the register
  // has loaded.
  const open = register.data && record.shown(invoices);
  // The id alone marks the chip as selected, and a second press closes the form. The sheet waits
  // for the register too, because IssueForm works out from it which periods are already billed; an
  // empty list in its place would offer them all.
  const isIssuing = record.openId === NEW;
  return (
    <>
      <WrapRow>
        <Choices name="Invoices" options={INVOICE_FILTERS} selected={filter} onSelect={setFilter} />
        {holdsCapability(role, grants, "membership_invoices.issue") ? (
          <OptionChip adds role="checkbox" label="Issue invoice" selected={isIssuing} onPress={() => (isIssuing ? record.close() : record.open(NEW))} />
        ) : null}
      </WrapRow>
      <QueryPanel query={register} what="invoices" section="Finance">
        {({ outstandingByCurrency }) => (
          <>
            {outstandingByCurrency.map(({ currency, outstandingAmountMinor, invoiceCount }) => (
              <FigureGrid key={currency}>
                <Figure
                  label="Outstanding"
                  value={formatMinorCurrency(outstandingAmountMinor, currency)}
                  meta={`${invoiceCount} ${invoiceCount === 1 ? "invoice" : "invoices"} · ${currency}`}
                />
              </FigureGrid>
            ))}
            {invoices.length === 0 ? <EmptyState title="No invoices" detail="The register is empty for this filter." /> : null}
          </>
        )}
      </QueryPanel>
      <RecordRows records={invoices} describe={(invoice) => ({ ...describeInvoice(invoice), onPress: () => record.open(invoice.id) })} />
      {register.data && isIssuing ? (
        <FinanceSheet visible title="Issue an invoice" onClose={record.close}>
          <IssueForm context={context} register={register.data.invoices} host={record.hostOf(NEW)} />
        </FinanceSheet>
      ) : null}
      {open ? <InvoiceDetail key={open.id} context={context} invoice={open} onClose={record.close} host={record.hostOf(open.id)} /> : null}
    </>
  );
}

function useInvoiceRegister(businessId: string) {
  // The API is fetched when the query runs, not at each render. Another business id means another
  // request.
  const register = useOnlineQuery(() => requireBusinessApi(businessId).membershipInvoices.list(), [businessId]);
  useScreenRefreshSlot(register);
  return register;
}
