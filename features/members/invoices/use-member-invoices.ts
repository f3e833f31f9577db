import { useMemo } from "react";
import { readInvoiceRegister } from "@/data/local/invoice-register";
import { filterMemberInvoices, sortMemberInvoices } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { type OnlineFailureKind, useOnlineQuery } from "@/ui/loading/online-query";

export type InvoiceSectionStatus = "loading" | "ready" | "failed" | "access-denied";

export type MemberInvoices = {
  status: InvoiceSectionStatus;
  /** The newest first; null while they are not known. */
  invoices: readonly MemberInvoice[] | null;
  /** The instant at which they were asked for: all that was issued before is among them. */
  askedAt: number;
};

/** For a record that is there already: in a large gym they take long, and only their own panels wait for them. For `lacksSave` see `MissingSave`. */
export function useMemberInvoices(businessId: string, memberId: string): { known: MemberInvoices; lacksSave: boolean } {
  const read = async () => {
    const { askedAt, invoices } = await readInvoiceRegister(businessId);
    return { askedAt, invoices: sortMemberInvoices(filterMemberInvoices(invoices, memberId)) };
  };
  const { status, data, lacksSave = false } = useOnlineQuery(read, [businessId, memberId]);
  return { known: useMemo(() => ({ status: STATUSES[status], invoices: null, askedAt: 0, ...data }), [status, data]), lacksSave };
}

const STATUSES: Record<"loading" | "ready" | OnlineFailureKind, InvoiceSectionStatus> = {
  loading: "loading",
  ready: "ready",
  offline: "failed",
  server: "failed",
  "session-expired": "access-denied",
  "no-access": "access-denied",
};
