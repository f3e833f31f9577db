import { readFailure } from "@/api/read-failure";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { invoiceIssueFailureCopy } from "./invoice-issue-intents";

/** The newest first, as the whole list. */
export function invoicesOfPeriod(invoices: readonly MemberInvoice[] | null, periodId: string): MemberInvoice[] {
  return invoices?.filter(({ membershipPeriodId }) => membershipPeriodId === periodId) ?? [];
}

/** A voided invoice is only ever replaced, and once. */
export function isReplaceable({ status, replacementInvoiceId }: MemberInvoice): boolean {
  return status === "voided" && replacementInvoiceId === null;
}

/** Whether the period's newest invoice shows that a request of unknown outcome was carried out. */
export function isIssueSettled(newest: MemberInvoice | undefined, replacesInvoiceId: string | undefined): boolean {
  return replacesInvoiceId ? newest?.replacesInvoiceId === replacesInvoiceId : newest?.status === "active";
}

type Issued = { reference: string; replayed: boolean; isReplacement: boolean; isRefreshed: boolean };

export function issuedCopy({ reference, replayed, isReplacement, isRefreshed }: Issued): string {
  if (!isRefreshed) return `Invoice ${reference} confirmed, but its history could not be refreshed. Refresh status before continuing.`;
  const outcome = replayed ? "Previously issued invoice confirmed" : isReplacement ? "Replacement invoice issued" : "Invoice issued";
  return `${outcome}: ${reference}. Invoice history refreshed.`;
}

/** What the new one will say is known only by its answer. */
export const replacementCopy = "The server uses the current offered price and member home branch. The voided invoice and its history are retained.";

export const activeInvoiceCopy = "This membership period has an active invoice. Review its reference and linked history below.";

/** `newest` is the period's newest invoice by a list read after the failure; without such a list nothing is known. */
export function issueFailedCopy(error: unknown, refreshed: { newest: MemberInvoice | undefined } | null): string {
  if (readFailure(error).kind === "unauthorized") return "Your session has ended. Sign in again to continue.";
  if (!refreshed) return "Invoice status could not be confirmed. Refresh status before retrying; the same intent keeps its request key.";
  if (refreshed.newest?.status === "active") return activeInvoiceCopy;
  return `${invoiceIssueFailureCopy(error)} Retrying this intent uses the same request key.`;
}

/** One line of a period's history; an invoice of elsewhere is named by its id. */
export function invoiceHistoryLine(invoice: MemberInvoice, ofPeriod: readonly MemberInvoice[]): string {
  const referenceOf = (id: string) => ofPeriod.find((other) => other.id === id)?.invoiceReference ?? id;
  const { invoiceReference, replacesInvoiceId, replacementInvoiceId } = invoice;
  const links = [
    replacesInvoiceId && ` · Replaces ${referenceOf(replacesInvoiceId)}`,
    replacementInvoiceId && ` · Replaced by ${referenceOf(replacementInvoiceId)}`,
  ];
  return `${invoiceReference} — ${invoiceStatusLabel(invoice)}${links.filter(Boolean).join("")}`;
}

export const invoiceStatusLabel = ({ status }: Pick<MemberInvoice, "status">) => (status === "active" ? "Active" : "Voided");
