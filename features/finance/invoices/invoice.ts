/*
 * Turns invoices and membership periods from the API into what the finance screens show and send,
 * without React or state. An invoice becomes the props of a list row; a typed draft becomes a
 * PreparedWrite, which is either a problem to show or a payload with the rows to look at. Text is
 * trimmed before it is checked, so the payload holds the very reason that the rows show.
 * uninvoicedPeriods settles which periods can be offered, and prepareIssue then takes the chosen
 * one.
 */
import type { ApiClient } from "@/api/staff-api";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import type { RecordRowProps } from "@/features/finance/kit/records/record-row";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/**
 * Derived from the client's own return type, so a changed list answer shows up as a type error
 * where the fields are used.
 */
type InvoiceRegister = Awaited<ReturnType<ApiClient["membershipInvoices"]["list"]>>;
export type Invoice = InvoiceRegister["invoices"][number];
export type MemberPeriod = Awaited<ReturnType<ApiClient["membershipPeriods"]["list"]>>["periods"][number];

export const INVOICE_FILTERS = [
  { value: "all", label: "All" },
  { value: "active", label: "Active" },
  { value: "voided", label: "Voided" },
] as const;

export type InvoiceFilter = (typeof INVOICE_FILTERS)[number]["value"];

export function filterInvoices(invoices: readonly Invoice[], filter: InvoiceFilter): readonly Invoice[] {
  // "all" hands back the same array. The other values are compared with the status as they stand,
  // so they must be spelled like it.
  return filter === "all" ? invoices : invoices.filter(({ status }) => status === filter);
}

export function describeInvoice(invoice: Invoice): RecordRowProps {
  const { invoiceReference, memberName, outstandingAmountMinor, currency, status } = invoice;
  return {
    title: invoiceReference,
    meta: `${memberName} · ${datesOf(invoice.periodStartDate, invoice.periodLastValidDate)}`,
    value: formatMinorCurrency(outstandingAmountMinor, currency),
    status: statusLabel(status),
    statusTone: statusTone(status),
  };
}

export function datesOf(start: string, lastValid: string): string {
  return `${formatDay(start)} – ${formatDay(lastValid)}`;
}

export function prepareVoid(reasonText: string, { invoiceReference, action }: { invoiceReference: string; action: string }): PreparedWrite<{ reason: string }> {
  const reason = reasonText.trim();
  // Counted after trimming: 1000 characters pass, 1001 do not, and blanks alone are a missing
  // reason.
  if (!reason || reason.length > 1000) return { problem: "Enter the void reason, up to 1000 characters." };
  return {
    payload: { reason },
    rows: [
      { label: "Invoice", value: invoiceReference },
      { label: "Action", value: action },
      { label: "Reason", value: reason },
    ],
  };
}

/** A voided invoice, too, takes its period. */
export function uninvoicedPeriods(periods: readonly MemberPeriod[], register: readonly Invoice[]): readonly MemberPeriod[] {
  // Needs the whole register: built from a filtered list, it would offer a period again whose
  // invoice the filter hides.
  const invoiced = new Set(register.map(({ membershipPeriodId }) => membershipPeriodId));
  return periods.filter(({ id }) => !invoiced.has(id));
}

export function periodLabel({ planKind, startDate, lastValidDate }: MemberPeriod): string {
  return `${planKind} · ${datesOf(startDate, lastValidDate)}`;
}

/**
 * The reason key is absent, not empty, unless the period has ended: spreading null adds nothing.
 */
export type IssuePayload = { membershipPeriodId: string; endedPeriodExceptionReason?: string };

type IssueDraft = { period: MemberPeriod | undefined; endedReason: string; memberLabel: string | undefined };

export function prepareIssue({ period, endedReason, memberLabel }: IssueDraft): PreparedWrite<IssuePayload> {
  if (!period) return { problem: "Pick the member period to issue this invoice for." };
  // Typed for an ended period, it may still stand there when another one is chosen.
  const reason = period.status === "ended" ? endedReason.trim() : null;
  // null means that no reason applies, "" that a required one is missing. Only the second stops
  // the issue, so a current period passes whatever was typed.
  if (reason === "") return { problem: "An ended period needs the exception reason before issuing." };
  return {
    payload: { membershipPeriodId: period.id, ...(reason && { endedPeriodExceptionReason: reason }) },
    rows: [
      ...(memberLabel ? [{ label: "Member", value: memberLabel }] : []),
      { label: "Period", value: periodLabel(period) },
      { label: "Status", value: period.status },
      ...(reason ? [{ label: "Ended-period reason", value: reason }] : []),
    ],
  };
}
