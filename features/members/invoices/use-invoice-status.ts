import { useEffect, useState } from "react";
import { askForInvoiceRegister } from "@/data/local/invoice-register";
import { sortMemberInvoices } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { invoiceFailureKind, isInvoiceAccessFailure } from "./invoice-issue-intents";
import { invoicesOfPeriod } from "./period-invoices";
import type { MemberInvoices } from "./use-member-invoices";

type InvoiceList = Omit<MemberInvoices, "askedAt"> & {
  /** This section's own read was refused: lists that the screen passes on say nothing until a read succeeds. */
  isRefused?: boolean;
};

type StatusInput = { businessId: string; isOwner: boolean; known: MemberInvoices };

/**
 * The invoices on which issuing relies. They are those that the record shows; every issue makes them stale, and only a list that was
 * asked for after it makes them good again, whoever asked.
 */
export function useInvoiceStatus({ businessId, isOwner, known }: StatusInput) {
  const [list, setList] = useState<InvoiceList>(known);
  const [staleSince, setStaleSince] = useState<number | null>(null);
  const isStale = staleSince !== null && known.askedAt < staleSince;

  useEffect(() => {
    if (!isOwner) return;
    let wanted = true;
    const take = (next: InvoiceList) => setList((current) => (current.isRefused ? current : next));
    if (known.status !== "failed") take(known);
    else {
      take({ status: "loading", invoices: null });
      void readList(businessId).then((read) => {
        if (wanted) take(read);
      });
    }
    return () => {
      wanted = false;
    };
  }, [businessId, isOwner, known]);

  const markStale = () => setStaleSince(performance.now());
  /** Null when no list could be read: everything then stays closed. */
  const refresh = async (periodId?: string): Promise<{ newest: MemberInvoice | undefined } | null> => {
    markStale();
    const read = await readList(businessId);
    if (read.status !== "ready") return null;
    setList(read);
    setStaleSince(null);
    return { newest: periodId === undefined ? undefined : invoicesOfPeriod(read.invoices, periodId)[0] };
  };

  return { ...list, isStale, markStale, refresh };
}

async function readList(businessId: string): Promise<InvoiceList> {
  try {
    const { invoices } = await askForInvoiceRegister(businessId);
    return { status: "ready", invoices: sortMemberInvoices(invoices) };
  } catch (error) {
    if (isInvoiceAccessFailure(invoiceFailureKind(error))) return { status: "access-denied", invoices: null, isRefused: true };
    return { status: "failed", invoices: null };
  }
}
