/*
 * Turns the typed draft of a bill action into a checked payload with rows that sum it up, and
 * sends such a payload to the matching endpoint. Each prepare function returns either a problem
 * for the user or a payload, and does no I/O. sendBillAction then picks the call by the payload's
 * action tag and gives back the new amount where there is one. withAmount can put that amount into
 * a list already in hand, without another read.
 */
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { Body, SupplierApi, SupplierBill, SupplierBills } from "@/features/finance/suppliers/supplier-records";
import { validateDisputeResolution } from "@/features/finance/suppliers/supplier-validators";
import { formatMinorCurrency } from "@/ui/text/money-format";

type Bills = SupplierApi["bills"];

/** All actions on a bill share one attempt: an unclear one holds back the others. */
export type BillActionPayload =
  | { action: "amount"; body: Body<Bills["enterAmount"]> }
  | { action: "adjust"; body: Body<Bills["adjust"]> }
  | { action: "dispute"; body: Body<Bills["dispute"]> }
  | { action: "resolve"; body: Body<Bills["resolveDispute"]> };

/** Gives the bill's amount since then, in minor units; null where the action leaves it as it is. */
export async function sendBillAction({ bills }: SupplierApi, { requestKey, ...payload }: BillActionPayload & { requestKey: string }): Promise<number | null> {
  // The request key travels beside the payload and is merged into the body only here, so that the
  // prepared payload stays free of it. The tag narrows the body to the type its endpoint takes.
  switch (payload.action) {
    case "amount":
      return (await bills.enterAmount({ ...payload.body, requestKey })).amountMinor;
    case "adjust":
      // A cancelled bill has no revised amount. It becomes 0 here because null would tell the
      // caller that the amount did not change.
      return (await bills.adjust({ ...payload.body, requestKey })).revisedAmountMinor ?? 0;
    case "dispute":
      // A dispute or its resolution yields null, which leaves the amount as it is. An agreed
      // amount takes effect through a separate adjustment.
      await bills.dispute({ ...payload.body, requestKey });
      return null;
    case "resolve":
      await bills.resolveDispute({ ...payload.body, requestKey });
      return null;
  }
}

/** The next adjustment names it, long before the list is read again over a slow network. The status and what was paid follow with that. */
export function withAmount(list: SupplierBills, billId: string, effectiveAmountMinor: number): SupplierBills {
  // What is outstanding is the new amount less what was paid and applied, never below zero. With
  // 20000 paid and 5000 applied, a new amount of 50000 leaves 25000, while one of 20000 would give
  // -5000 and becomes 0.
  const amended = (bill: SupplierBill): SupplierBill => ({
    ...bill,
    effectiveAmountMinor,
    outstandingAmountMinor: Math.max(0, effectiveAmountMinor - bill.paidAmountMinor - bill.appliedAmountMinor),
  });
  // Builds a new list and leaves the given one untouched. The other bills keep their identity, and
  // an id that is not in the list changes no bill.
  return { ...list, bills: list.bills.map((bill) => (bill.id === billId ? amended(bill) : bill)) };
}

/**
 * Amounts are kept as the text the user typed, so a half-typed number survives; they become minor
 * units only in the prepare functions. Each action has its own amount field, so switching between
 * actions does not mix them up.
 */
export type BillActionDraft = {
  billedAmount: string;
  billedReason: string;
  revisedAmount: string;
  disputedAmount: string;
  agreedAmount: string;
  agreementReference: string;
  /** One text for adjusting, disputing and resolving. */
  reason: string;
  /**
   * Null until the user picks a dispute; prepareResolution does not go on without one.
   */
  disputeId: string | null;
  outcome: "evidence_unchanged" | "supplier_agreement";
};

export const NEW_BILL_ACTION: BillActionDraft = {
  billedAmount: "",
  billedReason: "",
  revisedAmount: "",
  disputedAmount: "",
  agreedAmount: "",
  agreementReference: "",
  reason: "",
  disputeId: null,
  outcome: "evidence_unchanged",
};

/**
 * The prepare functions need only these fields of a bill, so a caller can pass a whole bill or
 * just this part.
 */
type ActedBill = Pick<SupplierBill, "id" | "currency" | "effectiveAmountMinor">;

export function prepareBilledAmount({ billedAmount, billedReason }: BillActionDraft, { id, currency }: ActedBill): PreparedWrite<BillActionPayload> {
  const amountMinor = parseRupeesToMinor(billedAmount, currency);
  // Blank or whitespace-only text becomes null, meaning that no reason was given, and also skips
  // the length check below.
  const reason = billedReason.trim() || null;
  // Null from the parser means that the text is no usable amount. It must be caught here, before
  // the value reaches the payload or the formatter.
  if (amountMinor === null) return { problem: "Enter a positive billed amount in rupees." };
  if (reason && reason.length > 500) return { problem: "Keep the reason within 500 characters." };
  return {
    payload: { action: "amount", body: { billId: id, amountMinor, currency, evidenceReference: null, reason } },
    rows: [{ label: "Billed amount", value: formatMinorCurrency(amountMinor, currency) }, ...(reason ? [{ label: "Reason", value: reason }] : [])],
  };
}

/** A blank revised amount cancels the bill. */
export function prepareAdjustment(draft: BillActionDraft, { id, currency, effectiveAmountMinor }: ActedBill): PreparedWrite<BillActionPayload> {
  const reason = draft.reason.trim();
  const agreementReference = draft.agreementReference.trim();
  // The checks run in order and the first failure is the one shown, so the user is told about the
  // reason before the reference. Lengths are measured after trimming: 1000 characters with spaces
  // around them still pass.
  if (!reason || reason.length > 1000) return { problem: "Enter the adjustment reason, up to 1000 characters." };
  if (!agreementReference) return { problem: "Enter the agreement reference for this adjustment." };
  if (agreementReference.length > 200) return { problem: "Keep the agreement reference to 200 characters." };
  // Blankness is judged on the text and not on the parsed amount, since both a blank and
  // unreadable text would end as null. Spaces alone mean a cancellation, whereas "abc" is a
  // reduction that fails to parse and is turned down below. Without this split a typing mistake
  // could cancel the bill.
  const isReduction = draft.revisedAmount.trim() !== "";
  const revisedAmountMinor = isReduction ? parseRupeesToMinor(draft.revisedAmount, currency) : null;
  if (isReduction && revisedAmountMinor === null) return { problem: "Enter the revised amount in rupees, or leave it blank." };
  return {
    payload: {
      action: "adjust",
      body: {
        billId: id,
        outcome: isReduction ? "reduction" : "cancellation",
        previousAmountMinor: effectiveAmountMinor ?? 0,
        revisedAmountMinor,
        reason,
        agreementReference,
      },
    },
    rows: [
      { label: "Action", value: isReduction ? "Reduce bill" : "Cancel bill" },
      ...(revisedAmountMinor === null ? [] : [{ label: "Revised amount", value: formatMinorCurrency(revisedAmountMinor, currency) }]),
      { label: "Reason", value: reason },
    ],
  };
}

export function prepareDispute(draft: BillActionDraft, { id, currency }: ActedBill): PreparedWrite<BillActionPayload> {
  // The amount is checked before the reason, so with both missing the user hears about the amount
  // first.
  const disputedAmountMinor = parseRupeesToMinor(draft.disputedAmount, currency);
  const reason = draft.reason.trim();
  if (disputedAmountMinor === null) return { problem: "Enter the disputed amount in rupees." };
  if (!reason) return { problem: "Enter the dispute reason." };
  return {
    payload: { action: "dispute", body: { billId: id, disputedAmountMinor, currency, reason, evidenceReference: null } },
    rows: [
      { label: "Disputed amount", value: formatMinorCurrency(disputedAmountMinor, currency) },
      { label: "Reason", value: reason },
    ],
  };
}

export function prepareResolution(draft: BillActionDraft, { id, currency }: ActedBill): PreparedWrite<BillActionPayload> {
  const { disputeId, outcome } = draft;
  // The amount is parsed only for a supplier agreement. Text left over from an earlier choice is
  // therefore dropped, and with unchanged evidence null is sent.
  const agreedAmountMinor = outcome === "supplier_agreement" ? parseRupeesToMinor(draft.agreedAmount, currency) : null;
  const problem = validateDisputeResolution({ disputeChosen: disputeId !== null, outcome, agreedAmountMinor, reason: draft.reason });
  // The validator is told whether a dispute was chosen, but TypeScript cannot conclude from its
  // answer that disputeId is set. The second test narrows it to a string for the payload.
  if (problem !== null || disputeId === null) return { problem: problem ?? "" };
  const reason = draft.reason.trim();
  return {
    payload: { action: "resolve", body: { disputeId, billId: id, outcome, agreedAmountMinor, reason, evidenceReference: null } },
    rows: [
      { label: "Outcome", value: outcome === "supplier_agreement" ? "Supplier agreement" : "Evidence confirms amount unchanged" },
      ...(agreedAmountMinor === null ? [] : [{ label: "Agreed amount", value: formatMinorCurrency(agreedAmountMinor, currency) }]),
      { label: "Reason", value: reason },
    ],
  };
}
