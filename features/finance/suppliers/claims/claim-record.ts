/*
 * Decides who may claim and for which branches, and turns a claim draft into a payload with the
 * rows that describe it. Preparing stops at the first problem, in the order branch, amount, date,
 * description, so one message is given at a time. Nothing is sent from here.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import type { SupplierFinanceCategory } from "@/contracts/suppliers/supplier-values";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { Body, SupplierApi, SupplierPermissions } from "@/features/finance/suppliers/supplier-records";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type ExpenseClaimPayload = Body<SupplierApi["claims"]["create"]>;

export type ClaimDraft = {
  branchId: string;
  category: SupplierFinanceCategory;
  amount: string;
  /** Null while it stands as prefilled: the gym's day when the form was opened. */
  incurredOn: string | null;
  description: string;
};

/**
 * The form's hook compares its draft with this object by reference to see whether anything was
 * entered, so it must stay one shared constant.
 */
export const NEW_CLAIM: ClaimDraft = { branchId: "", category: "other", amount: "", incurredOn: null, description: "" };

type SelfClaims = Pick<SupplierPermissions, "selfClaimAllBranches" | "selfClaimBranchIds">;

export function mayClaim({ selfClaimAllBranches, selfClaimBranchIds }: SelfClaims): boolean {
  return selfClaimAllBranches || selfClaimBranchIds.length > 0;
}

/**
 * With permission for all branches the list of ids is not consulted. Otherwise a branch stays only
 * if its id is listed, and the order of the branches is kept.
 */
export function claimBranches<Branch extends { id: string }>(branches: readonly Branch[], permissions: SelfClaims): Branch[] {
  return branches.filter(({ id }) => permissions.selfClaimAllBranches || permissions.selfClaimBranchIds.includes(id));
}

/** The server says whether the date is a real day. */
export function prepareClaim(draft: ClaimDraft, { currency, today }: { currency: string; today: string }): PreparedWrite<ExpenseClaimPayload> {
  const { branchId, category } = draft;
  if (!branchId) return { problem: "Choose the branch for this claim." };
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  if (amountMinor === null) return { problem: "Enter the claim amount in rupees." };
  // Only null falls back to today. A field that somebody emptied stays as typed and goes on to the
  // pattern check.
  const incurredOn = (draft.incurredOn ?? today).trim();
  if (!DATE_PATTERN.test(incurredOn)) return { problem: "Enter the incurred date as YYYY-MM-DD." };
  // Trimming comes before the length check, so 500 characters with spaces around them pass. A text
  // of spaces alone becomes null.
  const description = draft.description.trim() || null;
  if (description && description.length > 500) return { problem: "Keep the description to 500 characters." };
  return {
    // Without a claimant the claim is the caller's own.
    payload: {
      branchId,
      claimantAssignmentId: null,
      category,
      currency: currency as CurrencyCode,
      amountMinor,
      incurredOn,
      description,
      evidenceReference: null,
    },
    rows: [
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      { label: "Category", value: category },
      { label: "Incurred on", value: formatDay(incurredOn) },
    ],
  };
}
