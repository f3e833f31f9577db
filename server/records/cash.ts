import type { CashDirection, CashMovementKind } from "@/contracts/cash/cash-lists";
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

export type CashCount = {
  id: string;
  sessionId: string;
  purpose: "baseline" | "closing" | "handover";
  state: "counting" | "completed" | "abandoned";
  countedBy: string;
  startedAt: string;
  countedAmountMinor: number | null;
  completedAt: string | null;
  abandonedAt: string | null;
  abandonReason: string | null;
  evidenceReference: string | null;
  resolvedBy: string | null;
  /** How many movements of the session came before this count; none is recorded while it goes on. */
  movementsBefore: number;
};

export type CashMovement = {
  id: string;
  sessionId: string;
  branchId: string;
  currency: CurrencyCode;
  kind: CashMovementKind;
  direction: CashDirection;
  amountMinor: number;
  description: string;
  counterparty: string | null;
  handlerAssignmentId: string;
  recordedBy: string;
  recordedAt: string;
  evidenceReference: string | null;
  /** The earlier outflow that this one gives back. */
  returnsMovementId: string | null;
  /** A recording error: the whole movement counts for nothing. */
  correction: { reason: string; evidenceReference: string | null; correctedBy: string; correctedAt: string } | null;
};

/** Cash put into or taken out of a drawer while no session was open. */
type CashBetweenSessionChange = {
  id: string;
  branchId: string;
  currency: CurrencyCode;
  direction: "addition" | "removal";
  amountMinor: number;
  sourceOrDestination: string;
  purpose: string;
  handlerAssignmentId: string;
  recordedBy: string;
  recordedAt: string;
  evidenceReference: string | null;
  priorSessionId: string;
};

export type CashHandoverEvent = {
  side: "outgoing" | "incoming" | "approval" | "cancellation";
  assignmentId: string;
  countedAmountMinor: number | null;
  reason: string | null;
  evidenceReference: string | null;
  recordedAt: string;
};

export type CashHandover = {
  id: string;
  sessionId: string;
  countId: string;
  outgoingAssignmentId: string | null;
  incomingAssignmentId: string;
  recordedBy: string;
  createdAt: string;
  status: "incomplete" | "complete" | "exceptional" | "cancelled";
  agreedAmountMinor: number | null;
  events: CashHandoverEvent[];
};

type BankCreditEvidence = {
  accountReference: string;
  bankTransactionReference: string;
  evidenceKind: "citation" | "uploaded_record";
  evidenceReference: string;
  creditedAt: string | null;
};

/** A part of a deposit removal that arrived at the bank; it moves nothing in the drawer. */
export type DepositVerification = BankCreditEvidence & {
  id: string;
  removalMovementId: string;
  amountMinor: number;
  verifiedBy: string;
  verifiedAt: string;
  correction: { reason: string; correctedBy: string; correctedAt: string } | null;
};

export type DepositDiscrepancy = {
  id: string;
  removalMovementId: string;
  currency: CurrencyCode;
  amountMinor: number;
  reason: string;
  reference: string | null;
  resolvedBy: string;
  resolvedAt: string;
  /** What an approved request turned into a verified deposit or a return; that part is no discrepancy any more. */
  reclassification: {
    kind: "verified_deposit" | "physical_return";
    amountMinor: number;
    reason: string;
    reference: string | null;
    reclassifiedBy: string;
    reclassifiedAt: string;
  } | null;
};

export type DepositReclassificationRequest = {
  id: string;
  discrepancyId: string;
  removalMovementId: string;
  amountMinor: number;
  reason: string;
  reference: string | null;
  outcome:
    | ({ kind: "verified_deposit" } & BankCreditEvidence)
    | { kind: "physical_return"; sessionId: string; description: string; handlerAssignmentId: string; evidenceReference: string | null };
  status: "pending" | "approved" | "rejected";
  requestedBy: string;
  requestedAt: string;
  decidedBy: string | null;
  decidedAt: string | null;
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
