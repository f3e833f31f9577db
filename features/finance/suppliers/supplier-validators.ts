/*
 * Judges drafts of credit returns, reimbursements, payouts and dispute resolutions by running
 * ordered checks that stop at the first failure. Returns and reimbursements test their own links
 * first and then share one check of money, passing in the words that differ. Payouts run a
 * sequence of their own, and all three money forms part at the method: cash needs a drawer
 * movement, anything else needs evidence and three references. The functions keep no state, so
 * they can be called on every attempt.
 */
import { SUPPLIER_FINANCE_EVIDENCE_KINDS } from "@/contracts/suppliers/supplier-values";
import { hasText, isOneOf } from "@/features/finance/kit/fields/field-checks";

/** What the section's forms check before they send: the first problem as a sentence, or null. The server checks the same again. */

type MoneyDraft = {
  /** Minor units; null where the field held no amount. */
  amountMinor: number | null;
  /**
   * Null where no moment could be made of the typed date and time; it is refused for cash too.
   */
  actualMoneyAtIso: string | null;
  method: string;
  /**
   * Read only when the method is cash; the four evidence fields below are read only when it is
   * not.
   */
  cashMovementChosen: boolean;
  evidenceKind: string;
  evidenceReference: string;
  accountReference: string;
  externalReference: string;
};

/**
 * Supplier and branch may be null because a source can be chosen and still lack them, which gets a
 * sentence of its own.
 */
type CreditReturnDraft = MoneyDraft & { sourceChosen: boolean; supplierId: string | null; branchId: string | null };

export function validateCreditReturn(draft: CreditReturnDraft): string | null {
  if (!draft.sourceChosen) return "Choose the source payout with remaining credit.";
  // Comes after the choice of source, since without one both ids would be missing for a simpler
  // reason.
  if (!draft.branchId || !draft.supplierId) return "That source payout has no branch or supplier — refresh and try again.";
  return problemOfMoney(draft, "return", "Choose the receiving cash-session movement this return links to.");
}

export function validateReimbursement(draft: MoneyDraft & { claimChosen: boolean }): string | null {
  if (!draft.claimChosen) return "Choose the claim to reimburse.";
  return problemOfMoney(draft, "reimbursement", "Choose the drawer outflow movement this reimbursement links to.");
}

/**
 * The noun fills the shared sentences, as in "Enter the return amount in rupees."; the drawer
 * sentence is passed whole because it differs by more than a noun.
 */
function problemOfMoney(draft: MoneyDraft, what: string, noMovement: string): string | null {
  if (draft.amountMinor === null) return `Enter the ${what} amount in rupees.`;
  if (draft.actualMoneyAtIso === null) return `Enter the money date and time for this ${what}, e.g. 2026-11-19 14:30.`;
  // Cash is settled here either way, so leftover evidence text in the draft never blocks it.
  if (draft.method === "cash") return draft.cashMovementChosen ? null : noMovement;
  if (!SUPPLIER_FINANCE_EVIDENCE_KINDS.some((kind) => kind === draft.evidenceKind)) return `Choose the independent evidence source for this ${what}.`;
  // Null means no problem, so ?? moves on to the next reference and the first sentence found wins.
  return (
    problemOfReference("evidence", draft.evidenceReference, 160) ??
    problemOfReference("account", draft.accountReference, 120) ??
    problemOfReference("external", draft.externalReference, 128)
  );
}

function problemOfReference(what: string, text: string, longest: number): string | null {
  // Counts without outer spaces, so spaces alone are a missing reference and padding never makes
  // one too long.
  const { length } = text.trim();
  if (length === 0) return `Enter the ${what} reference.`;
  return length > longest ? `Keep the ${what} reference to ${longest} characters.` : null;
}

/**
 * Holds no money time, so a payout's date has to be checked by whoever prepares it.
 */
type SupplierPayout = {
  supplierChosen: boolean;
  branchChosen: boolean;
  amountMinor: number | null;
  method: string;
  cashMovementChosen: boolean;
  evidenceKind: string | null;
  evidenceReference: string;
  accountReference: string;
  externalReference: string;
};

export function validateSupplierPayout(payout: SupplierPayout): string | null {
  if (!payout.supplierChosen) return "Choose the supplier for this payout.";
  if (!payout.branchChosen) return "Choose the branch for this payout.";
  if (payout.amountMinor === null) return "Enter the verified payout amount in rupees.";
  if (payout.method === "cash") return payout.cashMovementChosen ? null : "Choose the cash-session outflow movement this payout links to.";
  // These kinds are listed apart from the shared ones used above, so a further kind must be added
  // here as well before a payout may carry it.
  if (!isOneOf(payout.evidenceKind, ["bank_record", "merchant_record", "terminal_record"])) {
    return "Choose the independent evidence source for this payout.";
  }
  // One sentence serves both a blank and an overlong reference, hence the limit in its words.
  if (!hasText(payout.evidenceReference, 160)) return "Enter the evidence reference, up to 160 characters.";
  if (!hasText(payout.accountReference, 120)) return "Enter the account reference, up to 120 characters.";
  if (!hasText(payout.externalReference, 128)) return "Enter the external reference, up to 128 characters.";
  return null;
}

type DisputeResolutionDraft = {
  disputeChosen: boolean;
  outcome: "supplier_agreement" | "evidence_unchanged";
  agreedAmountMinor: number | null;
  reason: string;
};

export function validateDisputeResolution({ disputeChosen, outcome, agreedAmountMinor, reason }: DisputeResolutionDraft): string | null {
  if (!disputeChosen) return "Choose the open dispute this resolution closes.";
  const { length } = reason.trim();
  if (length === 0) return "Enter the resolution reason.";
  if (length > 1000) return "Keep the reason to 1000 characters.";
  // The outcome and the amount must agree: an agreement needs one, unchanged evidence forbids one.
  // Only null counts as absent, so an agreed amount of 0 passes.
  if (outcome === "supplier_agreement" && agreedAmountMinor === null) return "Enter the amount the supplier agreed to.";
  if (outcome === "evidence_unchanged" && agreedAmountMinor !== null) return "The unchanged-evidence outcome carries no agreed amount.";
  return null;
}

/** A whole percent from 0 to 100. */
export function sharePct(part: number, total: number): number {
  // Rounds before it clamps, so 1 of 3 gives 33. A total of zero or less gives 0 and is never
  // divided by.
  return total > 0 ? Math.min(100, Math.max(0, Math.round((part / total) * 100))) : 0;
}
