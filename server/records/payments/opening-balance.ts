import type { OpeningBalanceKind } from "@/contracts/payments/opening-balance-kinds";
import type { BusinessDate } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";

type OpeningBalanceCorrection = {
  version: number;
  action: "replace" | "void";
  previousAmountMinor: number;
  /** Null for a void. */
  correctedAmountMinor: number | null;
  reason: string;
  evidenceReference: string | null;
  createdBy: string;
  createdAt: string;
};

/** An amount from the books that the gym kept before. It is never changed, only corrected. */
export type OpeningBalance = {
  id: string;
  kind: OpeningBalanceKind;
  branchId: string;
  party: { type: "member"; memberId: string } | { type: "supplier"; name: string };
  amountMinor: number;
  currency: string;
  cutoverDate: BusinessDate;
  reference: string;
  /** The oldest first. */
  corrections: readonly OpeningBalanceCorrection[];
  createdAt: string;
  createdBy: string;
};

export const openingBalances = recordKind<OpeningBalance>("openingBalances");

/** The amount in force; a voided balance counts for nothing. */
export function effectiveBalance({ amountMinor, corrections }: OpeningBalance): number {
  const last = corrections.at(-1);
  return last ? (last.correctedAmountMinor ?? 0) : amountMinor;
}
