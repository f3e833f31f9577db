/*
 * Holds the rules of a payment confirmation as plain functions without React, so they can be
 * tested alone. A draft of typed texts begins at startConfirmation, has invoices added or dropped
 * by toggleInvoice, and ends in prepareConfirmation, which gives either one problem to show or a
 * payload with the rows that sum it up. Amounts are text in the draft and whole minor units in the
 * payload.
 */
import type { ApiClient } from "@/api/staff-api";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { amountText, parseRupeesOrZero, parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { formatMinorCurrency } from "@/ui/text/money-format";
import type { PaymentReport } from "./payment-report";
import { validateConfirmInput } from "./payment-validators";

type Payments = ApiClient["membershipPayments"];
type EligibleInvoice = Awaited<ReturnType<Payments["eligibleInvoices"]>>["invoices"][number];
type AvailableEndpoint = Awaited<ReturnType<Payments["endpoints"]["available"]>>["endpoints"][number];

/**
 * The three omitted fields are not known here, so the code that sends the payload has to add them.
 */
export type ConfirmationPayload = Omit<Parameters<Payments["confirm"]>[0], "reportId" | "requestKey" | "actualMoneyAt">;

/** What stands in the form. */
export type ConfirmationDraft = {
  portion: string;
  amount: string;
  advance: string;
  /** In the order in which the invoices were chosen. */
  allocations: readonly Allocation[];
  endpointId: string | null;
  evidenceReference: string;
  externalReference: string;
};

type Allocation = { invoiceId: string; amount: string };

type ConfirmingReport = Pick<PaymentReport, "acknowledgementReference" | "method" | "currency" | "remainingAmountMinor">;

export function startConfirmation({ remainingAmountMinor, currency }: ConfirmingReport): ConfirmationDraft {
  // Portion and amount both start at what is still open, so a plain full payment needs no typing:
  // 150050 minor units in INR give 1500.5, while 1500 in JPY give 1500.
  const remaining = amountText(remainingAmountMinor, currency);
  return { portion: remaining, amount: remaining, advance: "0", allocations: [], endpointId: null, evidenceReference: "", externalReference: "" };
}

/** Chooses an invoice with all that it owes, or leaves it out again. */
export function toggleInvoice(allocations: readonly Allocation[], { invoiceId, outstandingAmountMinor, currency }: EligibleInvoice): readonly Allocation[] {
  const others = allocations.filter((chosen) => chosen.invoiceId !== invoiceId);
  // A shorter list means the invoice was chosen before and is now dropped. Otherwise it goes to
  // the end, which keeps the order of choice, and an amount edited earlier is not remembered when
  // it is chosen again.
  return others.length < allocations.length ? others : [...allocations, { invoiceId, amount: amountText(outstandingAmountMinor, currency) }];
}

/** Each is null while it is not read. */
type ConfirmationLists = { invoices: readonly EligibleInvoice[] | null; endpoints: readonly AvailableEndpoint[] | null };

/** An invoice that was settled meanwhile has no chip any more with which it could be left out. */
export function openAllocations({ allocations }: ConfirmationDraft, { invoices }: Pick<ConfirmationLists, "invoices">) {
  return allocations.flatMap((allocation) => {
    const invoice = invoices?.find(({ invoiceId }) => invoiceId === allocation.invoiceId);
    // Drops an allocation only when the list has been read and lacks the invoice. While the list
    // is null the entry stays, with its id standing in for the reference and no currency.
    if (invoices && !invoice) return [];
    return { ...allocation, reference: invoice?.invoiceReference ?? allocation.invoiceId, currency: invoice?.currency };
  });
}

/** Compares no sums: whether they fit each other is for the server to say. */
export function prepareConfirmation(draft: ConfirmationDraft, report: ConfirmingReport, lists: ConfirmationLists): PreparedWrite<ConfirmationPayload> {
  const { method, currency, acknowledgementReference } = report;
  const portionMinor = parseRupeesToMinor(draft.portion, currency);
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  // A blank advance counts as zero. Text that cannot be read gives null, which is why the check
  // below compares with null: zero is a valid advance.
  const advanceMinor = draft.advance.trim() ? parseRupeesOrZero(draft.advance, currency) : 0;
  if (advanceMinor === null) return { problem: "Enter the kept-as-advance amount in rupees, or leave it blank." };

  const allocations: { invoiceId: string; amountMinor: number; row: string }[] = [];
  // The amount is read in the invoice's currency, or in that of the report while the invoice is
  // not known. The first unreadable allocation ends the preparation, before portion and amount are
  // validated.
  for (const { invoiceId, amount, reference, currency: owedIn = currency } of openAllocations(draft, lists)) {
    const allocatedMinor = parseRupeesToMinor(amount, owedIn);
    if (allocatedMinor === null) return { problem: `Enter the allocation for ${reference} in rupees (at least ₹1).` };
    allocations.push({ invoiceId, amountMinor: allocatedMinor, row: `${reference} · ${formatMinorCurrency(allocatedMinor, owedIn)}` });
  }

  const { endpointId } = draft;
  const problem = validateConfirmInput({ ...draft, method, portionMinor, amountMinor, advanceMinor });
  if (problem !== null || portionMinor === null || amountMinor === null) return { problem: problem ?? "" };

  // An endpoint that has left the list is not found here. Its id is still sent, the evidence kind
  // becomes bank_record, and the row with its label is left out.
  const endpoint = lists.endpoints?.find(({ id }) => id === endpointId);
  // Cash sends nulls even if the draft still holds an endpoint or references.
  const evidence =
    method === "cash"
      ? { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null }
      : {
          evidenceKind: evidenceKindForEndpoint(endpoint?.kind),
          evidenceReference: draft.evidenceReference.trim(),
          receivingEndpointId: endpointId,
          externalReference: draft.externalReference.trim(),
        };
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  return {
    payload: {
      reportedPortionMinor: portionMinor,
      paymentAmountMinor: amountMinor,
      retainedAdvanceMinor: advanceMinor,
      allocations: allocations.map(({ invoiceId, amountMinor }) => ({ invoiceId, amountMinor })),
      ...evidence,
    },
    rows: [
      { label: "Report", value: acknowledgementReference },
      { label: "Verified amount", value: money(amountMinor) },
      { label: "Reported portion", value: money(portionMinor) },
      { label: "Kept as advance", value: money(advanceMinor) },
      ...(endpoint && method !== "cash" ? [{ label: "Receiving endpoint", value: endpoint.label }] : []),
      ...(evidence.evidenceKind ? [{ label: "Evidence", value: `${evidence.evidenceKind}: ${evidence.evidenceReference}` }] : []),
      ...allocations.map(({ row }) => ({ label: "Allocation", value: row })),
    ],
  };
}

/**
 * Every kind other than the two named ones, and an unknown endpoint too, counts as a bank record.
 */
export function evidenceKindForEndpoint(kind: string | undefined): "merchant_record" | "terminal_record" | "bank_record" {
  if (kind === "upi_merchant") return "merchant_record";
  return kind === "card_terminal" ? "terminal_record" : "bank_record";
}
