/*
 * Works out from the stored records what callers are told about cash sessions, counts, movements,
 * handovers and bank deposits; nothing is written here. A movement keeps the amount first
 * recorded, and the sums for the drawer and for deposits allow for its correction. The session's
 * answer rests on `expectedCash`, and the deposit answers share `depositBalance`, so that they
 * agree on what is still outstanding. Answers made for a caller also tell which steps that caller
 * may take in the branch.
 */
import type { CashDepositState } from "@/contracts/cash/cash-values";
import type { GymCall } from "@/server/calls/call";
import {
  type CashCount,
  type CashHandover,
  type CashMovement,
  type CashSession,
  cashCounts,
  cashMovements,
  depositDiscrepancies,
  depositVerifications,
  effectiveAmount,
} from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { linkedAmount } from "@/server/records/suppliers";
import type { Records } from "@/server/store/records";
import { sumOf, totalOf } from "@/server/store/sums";

/* What the cash procedures answer, computed anew for each caller from what was recorded. */

export const MANAGE = "finance.cash_session.manage";
export const RECORD_EXPENSE = "finance.cash_expense.record";
export const CORRECT_EXPENSE = "finance.cash_expense.correct";
export const VERIFY_DEPOSIT = "finance.cash_deposit.verify";
export const RESOLVE_DISCREPANCY = "finance.cash_deposit.resolve_discrepancy";

/**
 * The totals cover all movements of the session, while the expected amount leaves out those before
 * the baseline count; the two need not match after such a count.
 */
export function sessionAnswer(call: GymCall, session: CashSession) {
  const { records, assignment, now, holds } = call;
  const { id, branchId, currency, state, opening, openedBy, openedAt } = session;
  const counts = records.where(cashCounts, { sessionId: id });
  const movements = records.where(cashMovements, { sessionId: id });
  const active = counts.find((count) => count.state === "counting");
  const baseline = completed(counts, "baseline");
  const closing = completed(counts, "closing");
  const expected = expectedCash(records, session);
  const counted = closing?.countedAmountMinor ?? null;
  // Compared with null because 0 is a real amount. With 5,000 expected and 4,800 counted the
  // variance is -200, so missing cash is negative; without a completed closing count it stays
  // unknown.
  const known = expected !== null && counted !== null;
  return {
    id,
    branch: { id: branchId, name: records.get(branches, branchId)?.name ?? "" },
    currency,
    state,
    opening: { kind: opening.amountMinor === null ? ("unspecified" as const) : ("counted" as const), ...opening, by: openedBy, at: openedAt },
    baseline: baseline && countResult(baseline),
    closing: closing && countResult(closing),
    activeCount: active ? { id: active.id, purpose: active.purpose, by: active.countedBy, startedAt: active.startedAt } : null,
    expected: {
      known: expected !== null,
      amountMinor: expected,
      basis: baseline ? ("baseline" as const) : opening.amountMinor === null ? ("unknown_opening" as const) : ("counted_opening" as const),
      asOf: closing?.completedAt ?? now,
      // Members' payments are kept apart from the drawer.
      excludesMemberCollections: true,
    },
    countedAmountMinor: counted,
    variance: { known, amountMinor: known ? counted - expected : null },
    totals: {
      inflowMinor: totalOf(movements.filter(({ direction }) => direction === "inflow")),
      outflowMinor: totalOf(movements.filter(({ direction }) => direction === "outflow")),
      correctedMinor: sumOf(movements, correctedAmount),
      movementCount: movements.length,
    },
    carriedForwardFromSessionId: session.carriedForwardFromSessionId,
    openedBy,
    openedAt,
    permissions: {
      assignmentId: assignment.id,
      manage: holds(MANAGE, branchId),
      recordExpense: holds(RECORD_EXPENSE, branchId),
      correctExpense: holds(CORRECT_EXPENSE, branchId),
      verifyDeposit: holds(VERIFY_DEPOSIT, branchId),
    },
  };
}

/** What should lie in the drawer; null while nobody has counted it. */
export function expectedCash(records: Records, { id, opening }: CashSession): number | null {
  const baseline = completed(records.where(cashCounts, { sessionId: id }), "baseline");
  const startAmount = baseline?.countedAmountMinor ?? opening.amountMinor;
  // The baseline count already holds the movements before it, so the first `movementsBefore` are
  // skipped, which needs them in the order of recording. With 1,200 counted after three movements
  // and an outflow of 50 as the fourth, 1,150 should be there.
  const since = records.where(cashMovements, { sessionId: id }).slice(baseline?.movementsBefore ?? 0);
  return startAmount === null ? null : startAmount + drawerChange(since);
}

/**
 * The last completed count of a purpose is used; one still being counted changes nothing.
 */
function completed(counts: readonly CashCount[], purpose: CashCount["purpose"]): CashCount | null {
  return counts.findLast((count) => count.purpose === purpose && count.state === "completed") ?? null;
}

function countResult(count: CashCount) {
  return { amountMinor: count.countedAmountMinor ?? 0, by: count.resolvedBy ?? count.countedBy, at: count.completedAt ?? count.startedAt };
}

/**
 * Corrected movements enter with what is left of them: an inflow of 500 and an outflow of 200
 * corrected to 150 give 350.
 */
function drawerChange(movements: readonly CashMovement[]): number {
  return sumOf(movements, (movement) => (movement.direction === "inflow" ? effectiveAmount(movement) : -effectiveAmount(movement)));
}

export function countAnswer({ movementsBefore: _, ...count }: CashCount) {
  return count;
}

/**
 * What a correction took off: 200 recorded and 150 in effect give 50.
 */
const correctedAmount = (movement: CashMovement) => movement.amountMinor - effectiveAmount(movement);

/** What later movements gave back of this one. */
export function returnedAmount(records: Records, movement: CashMovement): number {
  return sumOf(records.where(cashMovements, { returnsMovementId: movement.id }), effectiveAmount);
}

/** What is left for payments to or from suppliers and colleagues: neither what other payments took, nor what came back without having paid anybody. */
export function unlinkedAmount(records: Records, movement: CashMovement): number {
  // A return can itself have been used for payments, so only its own unlinked part is taken off.
  // Of 1,000 with 300 linked and 200 returned, 50 of them linked, 1,000 - 300 - 150 = 550 are
  // left. Returns must not form a circle, or this would not end.
  const cameBack = sumOf(records.where(cashMovements, { returnsMovementId: movement.id }), (back) => unlinkedAmount(records, back));
  return Math.max(0, effectiveAmount(movement) - linkedAmount(records, movement.id) - cameBack);
}

export function movementAnswer(records: Records, movement: CashMovement) {
  const { correction: _, ...recorded } = movement;
  return {
    ...recorded,
    effectiveAmountMinor: effectiveAmount(movement),
    correctedAmountMinor: correctedAmount(movement),
    returnedAmountMinor: returnedAmount(records, movement),
    unlinkedAmountMinor: unlinkedAmount(records, movement),
  };
}

export function handoverAnswer({ assignment, holds }: GymCall, handover: CashHandover, branchId: string) {
  const waiting = handover.status === "incomplete";
  const manages = waiting && holds(MANAGE, branchId);
  const outgoing = acknowledged(handover, "outgoing");
  const incoming = acknowledged(handover, "incoming");
  const { outgoingAssignmentId, incomingAssignmentId } = handover;
  // True while the caller is a named side without an amount. An owner on the outgoing side can
  // thus not acknowledge the incoming one first.
  const owesOwn = (outgoing === null && outgoingAssignmentId === assignment.id) || (incoming === null && incomingAssignmentId === assignment.id);
  // The owner may stand in for either side, once their own is counted.
  const actsAs = (assignmentId: string | null) => assignmentId !== null && (assignmentId === assignment.id || (assignment.role === "owner" && !owesOwn));
  // Two missing amounts are equal too, so `resolve` also asks for an incoming one. With 5,000
  // against 4,900 there is a disagreement, and resolving is not offered. `approve` is for a
  // handover that names no outgoing side.
  return {
    ...handover,
    disagreement: outgoing !== null && incoming !== null && outgoing !== incoming,
    permissions: {
      acknowledgeOutgoing: waiting && outgoing === null && actsAs(outgoingAssignmentId),
      acknowledgeIncoming: waiting && incoming === null && actsAs(incomingAssignmentId),
      approve: manages && handover.outgoingAssignmentId === null && incoming !== null,
      resolve: manages && incoming !== null && outgoing === incoming,
      cancel: manages,
    },
  };
}

/** The amount that a side counted, or null while it has not acknowledged. */
export function acknowledged(handover: CashHandover, side: "outgoing" | "incoming"): number | null {
  // The first event of the side decides; a count of 0 is an acknowledgement too.
  return handover.events.find((event) => event.side === side)?.countedAmountMinor ?? null;
}

/** How far a deposit removal is accounted for. */
export function depositBalance(records: Records, removal: CashMovement) {
  const verifications = records.where(depositVerifications, { removalMovementId: removal.id });
  const discrepancies = records.where(depositDiscrepancies, { removalMovementId: removal.id });
  const corrected = correctedAmount(removal);
  // A verification that was corrected no longer counts, which puts its amount back to outstanding.
  const verified = totalOf(verifications.filter(({ correction }) => correction === null));
  const returned = returnedAmount(records, removal);
  // A reclassified part leaves the discrepancy and is outstanding again unless a verification or a
  // return accounts for it.
  const discrepancy = sumOf(discrepancies, ({ amountMinor, reclassification }) => amountMinor - (reclassification?.amountMinor ?? 0));
  // Of 1,000 removed, with 100 corrected, 500 verified, 200 returned and 150 in discrepancy, 50
  // are outstanding.
  const outstanding = removal.amountMinor - corrected - verified - returned - discrepancy;
  return { corrected, verified, returned, discrepancy, outstanding };
}

/** Cash that left the drawer in this session for the bank and is not found there yet, also where it was recorded as lost. */
export function hasOpenDeposit(records: Records, { id: sessionId }: CashSession): boolean {
  return records.where(cashMovements, { sessionId, kind: "deposit_removal" }).some((removal) => {
    // With 950 of 1,000 verified and 50 recorded as lost, nothing is outstanding, yet 0 + 50 keeps
    // the deposit open.
    const { outstanding, discrepancy } = depositBalance(records, removal);
    return outstanding + discrepancy > 0;
  });
}

/**
 * `canResolveDiscrepancy` tells the caller's right only; whether there is anything to resolve
 * shows in the discrepancies.
 */
export function depositAnswer({ records, holds }: GymCall, removal: CashMovement) {
  const balance = depositBalance(records, removal);
  const returns = records.where(cashMovements, { returnsMovementId: removal.id });
  return {
    removalMovementId: removal.id,
    branchId: removal.branchId,
    canResolveDiscrepancy: holds(RESOLVE_DISCREPANCY, removal.branchId),
    currency: removal.currency,
    amountMinor: removal.amountMinor,
    handlerAssignmentId: removal.handlerAssignmentId,
    recordedBy: removal.recordedBy,
    recordedAt: removal.recordedAt,
    returnedAmountMinor: balance.returned,
    allocatedAmountMinor: balance.verified,
    verifiedAmountMinor: balance.verified,
    discrepancyAmountMinor: balance.discrepancy,
    outstandingAmountMinor: balance.outstanding,
    state: depositState(balance, removal.amountMinor),
    verifications: records.where(depositVerifications, { removalMovementId: removal.id }).map(({ removalMovementId: _, ...verification }) => verification),
    returns: returns.map(({ id, amountMinor, handlerAssignmentId, recordedBy, recordedAt, evidenceReference }) => ({
      movementId: id,
      amountMinor,
      handlerAssignmentId,
      recordedBy,
      recordedAt,
      evidenceReference,
    })),
    discrepancies: discrepanciesAnswer(records, removal.id),
  };
}

function depositState(balance: ReturnType<typeof depositBalance>, amountMinor: number): CashDepositState {
  const { corrected, verified, returned, discrepancy, outstanding } = balance;
  // Must come first: a removal corrected in full has nothing outstanding or verified and would
  // otherwise be called returned.
  if (corrected === amountMinor) return "corrected";
  // Also before the next test, as a discrepancy can bring the outstanding amount to 0 without the
  // cash being found.
  if (discrepancy > 0) return "discrepancy_recorded";
  if (outstanding === 0) return verified === 0 ? "returned" : returned === 0 ? "verified" : "partly_returned_verified";
  // Returns alone do not change the state: 300 of 1,000 returned and none verified still awaits
  // verification.
  return verified > 0 ? "partially_verified" : "awaiting_verification";
}

export function discrepanciesAnswer(records: Records, removalMovementId: string) {
  return records.where(depositDiscrepancies, { removalMovementId }).map(({ reclassification, ...discrepancy }) => {
    if (!reclassification) return { ...discrepancy, reclassification };
    // The discrepancy keeps the amount first recorded, while the sum in `depositAnswer` is already
    // less the reclassified part.
    const { amountMinor: _, ...told } = reclassification;
    return { ...discrepancy, reclassification: told };
  });
}

/**
 * Reconciled means that nothing is outstanding, so 950 verified and 50 in discrepancy count as
 * reconciled although `hasOpenDeposit` still says yes.
 */
export function reconciliationAnswer(records: Records, removal: CashMovement) {
  const { corrected, verified, returned, discrepancy, outstanding } = depositBalance(records, removal);
  return {
    removalMovementId: removal.id,
    branchId: removal.branchId,
    currency: removal.currency,
    amountMinor: removal.amountMinor,
    correctedAmountMinor: corrected,
    verifiedAmountMinor: verified,
    returnedAmountMinor: returned,
    discrepancyAmountMinor: discrepancy,
    outstandingAmountMinor: outstanding,
    reconciled: outstanding === 0,
  };
}
