import type { MemberInvoice } from "@/features/members/record/member-record";

export type MemberInvoicesPanelProps = {
  /** The newest first; null when they could not be read. */
  invoices: readonly MemberInvoice[] | null;
  /** The account may not read the gym's invoices. */
  unavailable: boolean;
};

export function MemberInvoicesPanel(_props: MemberInvoicesPanelProps) {
  return null;
}
