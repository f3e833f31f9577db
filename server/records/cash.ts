import type { InferOutput } from "valibot";
import type { cashDepositDiscrepancyOutput, cashDepositDiscrepancyReclassifyOutput, cashDepositOutput } from "@/contracts/cash/cash-deposits";
import type { cashBetweenSessionChangeOutput, cashHandoverOutput, cashMovementOutput } from "@/contracts/cash/cash-movements";
import type { cashCountOutput } from "@/contracts/cash/cash-sessions";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

/** The drawer of one branch in one currency, from its opening until its closing count. */
export type CashSession = {
  id: string;
  branchId: string;
  currency: CurrencyCode;
  state: "open" | "closed";
  /** The amount is null when nobody counted at the opening. */
  opening: { amountMinor: number | null; source: string | null; evidenceReference: string | null };
  carriedForwardFromSessionId: string | null;
  openedBy: string;
  openedAt: string;
};

export type CashCount = InferOutput<typeof cashCountOutput> & {
  /** How many movements of the session came before this count; none is recorded while it goes on. */
  movementsBefore: number;
};

export type CashMovement = Omit<InferOutput<typeof cashMovementOutput>, "effectiveAmountMinor" | "correctedAmountMinor" | "returnedAmountMinor"> & {
  /** A recording error: the whole movement counts for nothing. */
  correction: { reason: string; evidenceReference: string | null; correctedBy: string; correctedAt: string } | null;
};

/** Cash put into or taken out of a drawer while no session was open. */
type CashBetweenSessionChange = InferOutput<typeof cashBetweenSessionChangeOutput>;

export type CashHandover = Omit<InferOutput<typeof cashHandoverOutput>, "disagreement" | "permissions">;

export type CashHandoverEvent = CashHandover["events"][number];

/** A part of a deposit removal that arrived at the bank; it moves nothing in the drawer. */
export type DepositVerification = InferOutput<typeof cashDepositOutput>["verifications"][number] & { removalMovementId: string };

type BankCreditEvidence = Pick<DepositVerification, "accountReference" | "bankTransactionReference" | "evidenceKind" | "evidenceReference" | "creditedAt">;

type ToldDiscrepancy = InferOutput<typeof cashDepositDiscrepancyOutput>;

export type DepositDiscrepancy = Omit<ToldDiscrepancy, "reclassification"> & {
  /** What an approved request turned into a verified deposit or a return; that part is no discrepancy any more. */
  reclassification: (NonNullable<ToldDiscrepancy["reclassification"]> & { amountMinor: number }) | null;
};

export type DepositReclassificationRequest = Omit<InferOutput<typeof cashDepositDiscrepancyReclassifyOutput>["request"], "kind"> & {
  removalMovementId: string;
  reason: string;
  reference: string | null;
  outcome:
    | ({ kind: "verified_deposit" } & BankCreditEvidence)
    | { kind: "physical_return"; sessionId: string; description: string; handlerAssignmentId: string; evidenceReference: string | null };
};

export const cashSessions = recordKind<CashSession>("cashSessions", { indexes: ["branchId"] });
export const cashCounts = recordKind<CashCount>("cashCounts", { indexes: ["sessionId"] });
export const cashMovements = recordKind<CashMovement>("cashMovements", { indexes: ["sessionId", "returnsMovementId"] });
export const cashChanges = recordKind<CashBetweenSessionChange>("cashChanges", { indexes: ["priorSessionId"] });
export const cashHandovers = recordKind<CashHandover>("cashHandovers", { indexes: ["sessionId"] });
export const depositVerifications = recordKind<DepositVerification>("depositVerifications", { indexes: ["removalMovementId"] });
export const depositDiscrepancies = recordKind<DepositDiscrepancy>("depositDiscrepancies", { indexes: ["removalMovementId"] });
export const depositReclassifications = recordKind<DepositReclassificationRequest>("depositReclassifications", { indexes: ["discrepancyId"] });

/** What a movement still counts for. */
export function effectiveAmount(movement: CashMovement): number {
  return movement.correction ? 0 : movement.amountMinor;
}

/** The open drawers of a branch, of whatever currency. */
export function openCashSessions(records: Records, branchId: string): CashSession[] {
  return records.where(cashSessions, { branchId, state: "open" });
}

/** Who answers for the cash of a session: its opener until a settled handover passes it on. */
export function drawerHolder(records: Records, session: CashSession): string {
  const settled = records.where(cashHandovers, { sessionId: session.id }).filter(({ status }) => status === "complete" || status === "exceptional");
  return settled.at(-1)?.incomingAssignmentId ?? session.openedBy;
}
