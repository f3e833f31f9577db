import { useMemo } from "react";
import { readInvoiceRegister } from "@/data/local/invoice-register";
import { filterMemberInvoices, sortMemberInvoices } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { type OnlineFailureKind, useOnlineQuery } from "@/ui/loading/online-query";

export type InvoiceSectionStatus = "loading" | "ready" | "failed" | "access-denied";

/** The newest first; null while they are not known. */
export type MemberInvoices = { status: InvoiceSectionStatus; invoices: readonly MemberInvoice[] | null };

/** For a record that is there already: in a large gym they take long, and only their own panels wait for them. */
export function useMemberInvoices(businessId: string, memberId: string): MemberInvoices {
  const read = async () => sortMemberInvoices(filterMemberInvoices((await readInvoiceRegister(businessId)).invoices, memberId));
  const { status, data } = useOnlineQuery(read, [businessId, memberId]);
  return useMemo(() => ({ status: STATUSES[status], invoices: data }), [status, data]);
}

const STATUSES: Record<"loading" | "ready" | OnlineFailureKind, InvoiceSectionStatus> = {
  loading: "loading",
  ready: "ready",
  offline: "failed",
  server: "failed",
  "session-expired": "access-denied",
  "no-access": "access-denied",
};
