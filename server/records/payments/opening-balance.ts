import type { InferOutput } from "valibot";
import type { openingBalanceCorrectionOutput, openingBalanceItemOutput } from "@/contracts/payments/opening-balances";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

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

/** What a member owed by the earlier books, or had paid ahead, as far as it is still in force. */
export function memberBalances(records: Records, kind: "member_due" | "member_advance", { memberId, currency }: { memberId: string; currency: string }) {
  return records.all(openingBalances).filter((balance) => {
    const { party } = balance;
    return balance.kind === kind && party.type === "member" && party.memberId === memberId && balance.currency === currency && effectiveBalance(balance) > 0;
  });
}

type Correction = { correctedAmountMinor: number | null; reason: string; evidenceReference?: string | null };

/** Appends a correction; without an amount it voids the balance. */
export function correctBalance(
  { records, now, assignment }: { records: Records; now: string; assignment: { id: string } },
  balance: OpeningBalance,
  { correctedAmountMinor, reason, evidenceReference = null }: Correction,
) {
  const correction = {
    version: (balance.corrections.at(-1)?.version ?? 0) + 1,
    action: correctedAmountMinor === null ? ("void" as const) : ("replace" as const),
    previousAmountMinor: effectiveBalance(balance),
    correctedAmountMinor,
    reason,
    evidenceReference,
    createdBy: assignment.id,
    createdAt: now,
  };
  records.put(openingBalances, { ...balance, corrections: [...balance.corrections, correction] });
  return correction;
}
