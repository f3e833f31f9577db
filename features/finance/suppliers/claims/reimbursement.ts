/*
 * Prepares the reimbursement of an expense claim. The chosen claim, the typed amount and the typed
 * time are read first, then handed together to one validator, and only a draft without a problem
 * becomes a payload with its rows. The proof of payment is shared with other money forms and comes
 * from the verified-money helpers.
 */
import type { CashMovement } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { joinMoneyTime } from "@/features/finance/kit/fields/money-time-fields";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { parseMoneyAt } from "@/features/finance/suppliers/money-at";
import type { Body, ExpenseClaim, SupplierApi } from "@/features/finance/suppliers/supplier-records";
import { validateReimbursement } from "@/features/finance/suppliers/supplier-validators";
import { type MoneyDraft, NEW_MONEY, proofOf, proofRow, proofToCheck } from "@/features/finance/suppliers/verified-money";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type ClaimReimbursementPayload = Body<SupplierApi["claims"]["reimburse"]>;

export type ReimbursementDraft = MoneyDraft & { claimId: string | null; amount: string };

export const NEW_REIMBURSEMENT: ReimbursementDraft = { ...NEW_MONEY, claimId: null, amount: "" };

/**
 * The status alone decides, so a claim that is paid back in part is still offered.
 */
export function claimsToReimburse(claims: readonly ExpenseClaim[]): ExpenseClaim[] {
  return claims.filter(({ status }) => status !== "reimbursed");
}

type ReimbursementFacts = {
  claims: readonly Pick<ExpenseClaim, "id" | "currency" | "outstandingAmountMinor" | "incurredOn">[];
  /** Of the chosen drawer; null while they are not read. */
  movements: readonly CashMovement[] | null;
};

export function prepareReimbursement(draft: ReimbursementDraft, { claims, movements }: ReimbursementFacts): PreparedWrite<ClaimReimbursementPayload> {
  const claim = claims.find(({ id }) => id === draft.claimId);
  // Without a chosen claim the currency is undefined here. That is no reason to stop yet, because
  // the validator below is told of the missing claim.
  const amountMinor = parseRupeesToMinor(draft.amount, claim?.currency);
  const moneyAt = parseMoneyAt(joinMoneyTime(draft.dateText, draft.timeText));
  // An unreadable time and an empty one both become null, so the validator sees no difference
  // between them.
  const actualMoneyAtIso = moneyAt.ok ? moneyAt.iso : null;
  const problem = validateReimbursement({ ...proofToCheck(draft), claimChosen: claim !== undefined, amountMinor, actualMoneyAtIso });
  // The tests of claim and amount also narrow the types for the payload. Should the validator let
  // either one through, the draft is still refused, with an empty problem text.
  if (problem !== null || !claim || amountMinor === null) return { problem: problem ?? "" };
  const { currency } = claim;
  // The amount goes out in the claim's own currency, and the first row shows what was outstanding
  // before this payment.
  return {
    payload: { claimId: claim.id, amountMinor, currency, actualMoneyAt: actualMoneyAtIso, ...proofOf(draft) },
    rows: [
      { label: "Claim", value: `${formatMinorCurrency(claim.outstandingAmountMinor, currency)} outstanding · ${formatDay(claim.incurredOn)}` },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      { label: "Method", value: moneyMethodLabel(draft.method) },
      proofRow(draft, movements),
    ],
  };
}
