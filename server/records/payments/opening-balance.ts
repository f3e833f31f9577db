import type { InferOutput } from "valibot";
import type { openingBalanceCorrectionOutput, openingBalanceItemOutput } from "@/contracts/payments/opening-balances";
import { recordKind } from "@/server/store/record-kind";

/** An amount from the books that the gym kept before. It is never changed, only corrected. */
export type OpeningBalance = Omit<
  InferOutput<typeof openingBalanceItemOutput>,
  "branch" | "party" | "effectiveAmountMinor" | "status" | "corrections" | "provenance"
> & {
  branchId: string;
  party: { type: "member"; memberId: string } | { type: "supplier"; name: string };
  /** The oldest first. */
  corrections: readonly InferOutput<typeof openingBalanceCorrectionOutput>[];
};

export const openingBalances = recordKind<OpeningBalance>("openingBalances");

/** The amount in force; a voided balance counts for nothing. */
export function effectiveBalance({ amountMinor, corrections }: OpeningBalance): number {
  const last = corrections.at(-1);
  return last ? (last.correctedAmountMinor ?? 0) : amountMinor;
}
