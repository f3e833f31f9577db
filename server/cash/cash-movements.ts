/*
 * Records cash that enters or leaves a session, corrects outflows, and records a change at a
 * drawer whose latest session is no longer open. A new movement needs a free session and, if it is
 * a return, an earlier outflow with enough left to give back. A correction is stored on the
 * movement itself and is refused once returns, payments or deposit records build on that movement.
 * Deposits and handovers share recordMovement and cashHandler, which leave the state of the
 * session to their callers.
 */
import { CASH_MOVEMENT_DIRECTIONS, type CashMovementKind, RETURNED_MOVEMENT_KINDS } from "@/contracts/cash/cash-values";
import type { GymCall } from "@/server/calls/call";
import { type CashMovement, type CashSession, cashChanges, cashMovements, cashSessions } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { linkedAmount } from "@/server/records/suppliers";
import { isActive, staffAssignments } from "@/server/records/team/staff";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { CORRECT_EXPENSE, depositBalance, MANAGE, movementAnswer, RECORD_EXPENSE, returnedAmount, VERIFY_DEPOSIT } from "./cash-answers";
import { type CashProcedures, needFreeSession } from "./cash-counts";

export const cashMovementProcedures: CashProcedures = {
  movementRecord: {
    // The kind decides the right: an expense needs its own, every other kind the one for managing
    // cash.
    allow: ({ records, holds }, { sessionId, kind }) => {
      const session = records.get(cashSessions, sessionId);
      return !session || holds(kind === "expense" ? RECORD_EXPENSE : MANAGE, session.branchId);
    },
    key: { field: "requestKey", space: "cashSessions.movementRecord" },
    run: (call, { sessionId, returnsMovementId, ...input }) => {
      const session = needFreeSession(call.records, sessionId);
      checkReturn(call.records, { ...input, sessionId, returnsMovementId: returnsMovementId ?? null });
      // The handler is resolved while the argument is being built, so somebody who is not active
      // stops the call before the movement is stored.
      const movement = recordMovement(call, session, {
        kind: input.kind,
        amountMinor: input.amountMinor,
        description: input.description,
        counterparty: input.counterparty ?? null,
        handlerAssignmentId: cashHandler(call, input.handlerAssignmentId),
        evidenceReference: input.evidenceReference ?? null,
        returnsMovementId: returnsMovementId ?? null,
      });
      return { movement: movementAnswer(call.records, movement), replayed: false };
    },
  },

  movementCorrect: {
    allow: ({ records, holds }, { movementId }) => {
      const movement = records.get(cashMovements, movementId);
      // One of the listed rights is enough, at the branch stored on the movement.
      return !movement || rightsToCorrect(movement.kind).some((right) => holds(right, movement.branchId));
    },
    key: { field: "requestKey", space: "cashSessions.movementCorrect" },
    run: ({ records, assignment, now }, { movementId, reason, evidenceReference }) => {
      const movement = records.need(cashMovements, movementId, "This cash movement was not found.");
      if (movement.direction !== "outflow") refuse(400, "Only cash recorded as taken out can be corrected.");
      if (movement.correction) refuse(409, "This movement was already corrected.");
      // A correction applies to the movement as a whole, so it is refused once even a part has
      // come back: with 100 of 500 returned, the 500 can no longer be corrected.
      if (returnedAmount(records, movement) > 0) refuse(400, "Part of this movement was already returned.");
      if (linkedAmount(records, movementId) > 0) refuse(400, "A supplier or claim payment stands on this movement.");
      if (movement.kind === "deposit_removal") {
        const { verified, discrepancy } = depositBalance(records, movement);
        // A single verified or discrepant part is enough to refuse, since those records rest on
        // the removal as it was made.
        if (verified + discrepancy > 0) refuse(400, "Part of this deposit is already accounted for.");
      }
      const correction = { reason, evidenceReference: evidenceReference ?? null, correctedBy: assignment.id, correctedAt: now };
      // The amount stays on the movement and no opposite movement is added. Code that works out
      // what is left has to look at the correction, as checkReturn does for expenses.
      return { movement: movementAnswer(records, records.put(cashMovements, { ...movement, correction })), replayed: false };
    },
  },

  changeRecord: {
    allow: ({ holds }, { branchId }) => holds(MANAGE, branchId),
    key: { field: "requestKey", space: "cashSessions.changeRecord" },
    run: (call, { requestKey: _, ...input }) => {
      const { records, assignment, now } = call;
      records.need(branches, input.branchId, "This branch was not found.");
      records.need(cashSessions, input.priorSessionId, "The earlier cash session was not found.");
      // Takes the last record as the latest session, and so relies on where returning sessions in
      // the order in which they were opened.
      const latest = records.where(cashSessions, { branchId: input.branchId, currency: input.currency }).at(-1);
      if (latest?.state === "open") refuse(400, "A cash session is open there: record the change in it.");
      // Also refuses an earlier session of another branch or currency, and a drawer that has had
      // no session, where latest is undefined.
      if (latest?.id !== input.priorSessionId) refuse(400, "This is not the latest cash session of that drawer.");
      const change = records.put(cashChanges, {
        ...input,
        id: crypto.randomUUID(),
        handlerAssignmentId: cashHandler(call, input.handlerAssignmentId),
        evidenceReference: input.evidenceReference ?? null,
        recordedBy: assignment.id,
        recordedAt: now,
      });
      return { change, replayed: false };
    },
  },
};

/**
 * Managing cash does not cover expenses, which need their own right. A deposit removal can also be
 * corrected by those who verify deposits.
 */
function rightsToCorrect(kind: CashMovementKind): string[] {
  if (kind === "expense") return [CORRECT_EXPENSE];
  return kind === "deposit_removal" ? [MANAGE, VERIFY_DEPOSIT] : [MANAGE];
}

type NewMovement = Pick<
  CashMovement,
  "kind" | "amountMinor" | "description" | "counterparty" | "handlerAssignmentId" | "evidenceReference" | "returnsMovementId"
>;

/**
 * Branch and currency are copied from the session and the direction follows from the kind, so a
 * caller cannot contradict them. The session's state is not checked: callers pass one that came
 * through needFreeSession.
 */
export function recordMovement({ records, assignment, now }: GymCall, session: CashSession, movement: NewMovement): CashMovement {
  return records.put(cashMovements, {
    ...movement,
    id: crypto.randomUUID(),
    sessionId: session.id,
    branchId: session.branchId,
    currency: session.currency,
    direction: CASH_MOVEMENT_DIRECTIONS[movement.kind],
    recordedBy: assignment.id,
    recordedAt: now,
    correction: null,
  });
}

/** Who physically handles the cash: the caller unless somebody else is named. */
export function cashHandler({ records, assignment, now }: GymCall, assignmentId: string | null | undefined): string {
  // An empty string counts as nobody named, just like null and undefined.
  if (!assignmentId) return assignment.id;
  const named = records.get(staffAssignments, assignmentId);
  // Activity is judged at the time of the call. An inactive person gets the same answer as an
  // unknown one.
  return named && isActive(named, now) ? named.id : refuse(404, "This person is not among the active staff.");
}

type Return = Pick<CashMovement, "sessionId" | "kind" | "amountMinor" | "returnsMovementId">;

/** A return gives back, at most, what is left of an earlier outflow of its session. */
function checkReturn(records: Records, { sessionId, kind, amountMinor, returnsMovementId }: Return): void {
  // Has an entry only for kinds that are returns, and names the kind of outflow that each gives
  // back.
  const returnedKind = RETURNED_MOVEMENT_KINDS[kind];
  if (!returnedKind) {
    if (returnsMovementId !== null) refuse(400, "Only a return names an earlier movement.");
    return;
  }
  const original = records.get(cashMovements, returnsMovementId);
  // An unknown movement also fails here, because undefined differs from the sessionId. After this
  // line the original is known to exist.
  if (original?.sessionId !== sessionId || original.kind !== returnedKind)
    refuse(400, "Choose the original outflow of this session that the return gives back.");
  // An expense of 500 with 200 returned leaves 300, so 300 passes and 301 is refused. A corrected
  // expense leaves 0. For a deposit removal the outstanding balance decides, which is what
  // verifications and discrepancies are held to as well.
  const left =
    returnedKind === "expense"
      ? original.correction
        ? 0
        : original.amountMinor - returnedAmount(records, original)
      : depositBalance(records, original).outstanding;
  if (amountMinor > left) refuse(400, "The return is higher than what is left of the original outflow.");
}
