/*
 * Prepares and sends the two things that can be done with leftover payout credit. Each prepare
 * function checks the shared draft, reads the amount in the currency that fits its action, and
 * returns either a problem or a tagged payload with rows. The tag later tells sendCreditAction
 * which endpoint to call. The draft carries a snapshot of the source payout, so preparing needs no
 * list of payouts.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { Body, SupplierApi, SupplierBill, SupplierPayout } from "@/features/finance/suppliers/supplier-records";
import { formatMinorCurrency } from "@/ui/text/money-format";

type Credits = SupplierApi["credits"];

/** Applying a credit and verifying its return share one attempt. */
export type SupplierCreditPayload = { action: "apply"; body: Body<Credits["apply"]> } | { action: "writeOff"; body: Body<Credits["writeOff"]> };

/**
 * The request key is taken off the payload and put into the body. The action only picks the call
 * and is not sent along.
 */
export function sendCreditAction({ credits }: SupplierApi, { requestKey, ...payload }: SupplierCreditPayload & { requestKey: string }): Promise<unknown> {
  return payload.action === "apply" ? credits.apply({ ...payload.body, requestKey }) : credits.writeOff({ ...payload.body, requestKey });
}

export type CreditDraft = {
  /** As it was when it was chosen. */
  source: { id: string; label: string; currency: string; branchId: string } | null;
  /**
   * Used for applying only; a write-off ignores it, just as applying ignores the reason.
   */
  billId: string | null;
  amount: string;
  reason: string;
};

export const NEW_CREDIT_ACTION: CreditDraft = { source: null, billId: null, amount: "", reason: "" };

/**
 * The remaining sum is turned into text here and stays as it was at the choice. The rows of both
 * actions repeat this label.
 */
export function creditSource({ payoutId, supplier, remainingCreditMinor, currency, branchId }: SupplierPayout): NonNullable<CreditDraft["source"]> {
  return { id: payoutId, label: `${supplier.name} · ${formatMinorCurrency(remainingCreditMinor, currency)} left`, currency, branchId };
}

type TargetBill = Pick<SupplierBill, "id" | "supplier" | "category" | "currency">;

/** The amount is read in the currency of the bill that it goes to. */
export function prepareCreditApplication({ source, billId, amount }: CreditDraft, bills: readonly TargetBill[]): PreparedWrite<SupplierCreditPayload> {
  if (!source) return { problem: "Choose the source payout for this credit." };
  if (!billId) return { problem: "Choose the bill to apply this credit to." };
  const bill = bills.find(({ id }) => id === billId);
  // If the chosen bill is no longer in the list, the payout's currency is used and the row below
  // shows the bare bill id. The application is still prepared.
  const currency = bill?.currency ?? (source.currency as CurrencyCode);
  const amountMinor = parseRupeesToMinor(amount, currency);
  if (amountMinor === null) return { problem: "Enter the credit amount in rupees." };
  return {
    payload: { action: "apply", body: { sourcePayoutId: source.id, billId, amountMinor, currency } },
    rows: [
      { label: "Action", value: "Apply credit" },
      { label: "Source payout", value: source.label },
      { label: "Bill", value: bill ? `${bill.supplier.name} · ${bill.category}` : billId },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
    ],
  };
}

export function prepareWriteOff({ source, amount, reason: typed }: CreditDraft): PreparedWrite<SupplierCreditPayload> {
  if (!source) return { problem: "Choose the source payout for this write-off." };
  // No bill is involved, so the amount is read and shown in the payout's currency. The body itself
  // names no currency.
  const amountMinor = parseRupeesToMinor(amount, source.currency);
  if (amountMinor === null) return { problem: "Enter the write-off amount in rupees." };
  const reason = typed.trim();
  // The trimmed text is measured and sent: 1000 characters with spaces around them pass, while
  // spaces alone count as no reason.
  if (!reason || reason.length > 1000) return { problem: "Enter the write-off reason, up to 1000 characters." };
  return {
    payload: { action: "writeOff", body: { sourcePayoutId: source.id, amountMinor, reason } },
    rows: [
      { label: "Action", value: "Write off credit" },
      { label: "Source payout", value: source.label },
      { label: "Amount", value: formatMinorCurrency(amountMinor, source.currency) },
      { label: "Reason", value: reason },
    ],
  };
}
