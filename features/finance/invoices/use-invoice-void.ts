/*
 * Runs the form that voids an invoice or, for an owner, replaces it. The toggle picks one of two
 * attempts, and the action word, the request and the returned form all follow that choice, so they
 * must change together. On submit the reason passes through prepareVoid, and sendPrepared gets the
 * outcome with the matching form and write.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import { type Invoice, prepareVoid } from "./invoice";

type InvoiceVoiding = { context: FinanceSectionContext; invoice: Invoice };

type Body = { reason: string };

/** Voids an invoice, or has the owner put another one in its place. Each way has an attempt of its own. */
export function useInvoiceVoid({ context: { accountId, businessId, role }, invoice: newest }: InvoiceVoiding) {
  const invoiceId = newest.id;
  const [replaces, setReplaces] = useState(false);
  // The command alone tells the two attempts apart, so a held void keeps its own key and body
  // beside a replacement. Both hooks run at every render, as React needs a fixed order of hooks.
  const identity = { accountId, businessId, targetId: invoiceId };
  const voiding = useFinanceAttempt<Body>({ ...identity, command: "invoice-void" });
  const replacing = useFinanceAttempt<Body>({ ...identity, command: "invoice-replace" });
  const api = () => requireBusinessApi(businessId).membershipInvoices;
  const mayReplace = role === "owner";
  // The role counts again here: a toggle left on does nothing for somebody who is not the owner.
  const isReplacement = mayReplace && replaces;
  const form = isReplacement ? replacing : voiding;
  // The fields stay while somebody types, whatever a colleague does with the invoice: the service tells of it.
  const { facts: invoice, entries, change } = useEntriesOn({ reason: "" }, { newest, beginsAnew: form.beginsAnew });
  const { reason } = entries;
  const action = isReplacement ? "Void and replace" : "Void";
  const write = (requestKey: string, body: Body) =>
    isReplacement ? api().replace({ invoiceId, requestKey, ...body }) : api().void({ invoiceId, requestKey, ...body });
  return {
    invoice,
    reason,
    setReason: (reason: string) => change({ reason }),
    mayReplace,
    isReplacement,
    toggleReplacement: () => setReplaces(!replaces),
    action,
    form,
    write,
    submit: () => sendPrepared(prepareVoid(reason, { invoiceReference: invoice.invoiceReference, action }), { form, write }),
  };
}
