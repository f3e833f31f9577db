/*
 * Follows the cash of a deposit removal until it is accounted for: parts of it are verified as
 * credited or recorded as a discrepancy, and a discrepancy can later be reclassified.
 * Verifications and discrepancies are separate records that point to the removal, and
 * needOutstanding holds new ones to the balance still open. Reclassifying takes two steps: a
 * request stores the wanted outcome as pending, and an approval applies it, either as a further
 * verification or as cash returned to an open session. Answers are built after the writes, so that
 * they show the new state.
 */
import type { InferOutput } from "valibot";
import type { cashDepositDiscrepancyReclassifyInput } from "@/contracts/cash/cash-deposits";
import type { GymCall } from "@/server/calls/call";
import {
  type CashMovement,
  type CashSession,
  cashMovements,
  cashSessions,
  type DepositDiscrepancy,
  type DepositReclassificationRequest,
  type DepositVerification,
  depositDiscrepancies,
  depositReclassifications,
  depositVerifications,
  openCashSessions,
} from "@/server/records/cash";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { depositAnswer, depositBalance, discrepanciesAnswer, RESOLVE_DISCREPANCY, reconciliationAnswer, VERIFY_DEPOSIT } from "./cash-answers";
import { type CashProcedures, needFreeSession } from "./cash-counts";
import { cashHandler, recordMovement } from "./cash-movements";

export const cashDepositProcedures: CashProcedures = {
  depositVerify: {
    allow: (call, { removalMovementId }) => holdsAtRemoval(call, VERIFY_DEPOSIT, removalMovementId),
    key: { field: "requestKey", space: "cashSessions.depositVerify" },
    // The requestKey is dropped here so that it is not stored with the verification.
    run: (call, { requestKey: _, creditedAt = null, ...credit }) => {
      // Has to come before recordVerification, which compares the amount with nothing.
      const removal = needOutstanding(call.records, credit);
      recordVerification(call, { ...credit, creditedAt });
      return { deposit: depositAnswer(call, removal), replayed: false };
    },
  },

  depositCorrect: {
    // The input names only the verification, so the removal is reached through it. An unknown
    // verification gives undefined, which holdsAtRemoval lets pass to the "not found" in run.
    allow: (call, { verificationId }) => holdsAtRemoval(call, VERIFY_DEPOSIT, call.records.get(depositVerifications, verificationId)?.removalMovementId),
    key: { field: "requestKey", space: "cashSessions.depositCorrect" },
    run: (call, { verificationId, reason }) => {
      const { records, assignment, now } = call;
      const verification = records.need(depositVerifications, verificationId, "This verification was not found.");
      if (verification.correction) refuse(409, "This verification was already corrected.");
      // The verification is marked, not deleted: the credit details remain and the reason stands
      // beside them. The check above allows one correction, so a first reason is not overwritten.
      records.put(depositVerifications, { ...verification, correction: { reason, correctedBy: assignment.id, correctedAt: now } });
      return { deposit: depositAnswer(call, needRemoval(records, verification.removalMovementId)), replayed: false };
    },
  },

  depositDiscrepancy: {
    allow: (call, { removalMovementId }) => holdsAtRemoval(call, RESOLVE_DISCREPANCY, removalMovementId),
    key: { field: "requestKey", space: "cashSessions.depositDiscrepancy" },
    run: ({ records, assignment, now }, { removalMovementId, amountMinor, reason, reference }) => {
      const removal = needOutstanding(records, { removalMovementId, amountMinor });
      // The currency comes from the removal, not from the input, so the two cannot differ. The
      // reclassification stays null until a request is approved.
      const discrepancy = records.put(depositDiscrepancies, {
        id: crypto.randomUUID(),
        removalMovementId,
        currency: removal.currency,
        amountMinor,
        reason,
        reference: reference ?? null,
        resolvedBy: assignment.id,
        resolvedAt: now,
        reclassification: null,
      });
      return afterDiscrepancy(records, discrepancy);
    },
  },

  depositDiscrepancyReclassify: {
    allow: (call, { discrepancyId }) => holdsAtRemoval(call, RESOLVE_DISCREPANCY, call.records.get(depositDiscrepancies, discrepancyId)?.removalMovementId),
    key: { field: "requestKey", space: "cashSessions.depositDiscrepancyReclassify" },
    run: (call, input) => {
      const { records, assignment, now } = call;
      const { discrepancyId, amountMinor, reason, reference } = input;
      const discrepancy = records.need(depositDiscrepancies, discrepancyId, "This discrepancy was not found.");
      // Rejected requests do not count, so a new one may follow a rejection. A pending or approved
      // one blocks, which keeps a discrepancy from being reclassified twice.
      const earlier = records.where(depositReclassifications, { discrepancyId }).find(({ status }) => status !== "rejected");
      if (earlier)
        refuse(409, earlier.status === "pending" ? "A request for this discrepancy waits for a decision." : "This discrepancy was already reclassified.");
      // The whole discrepancy or a part may be reclassified: of 300, an amount of 300 or 120
      // passes and 301 is refused.
      if (amountMinor > discrepancy.amountMinor) refuse(400, "The amount is higher than the discrepancy.");
      // The outcome is checked and fixed now, and the approval works from this stored copy without
      // further input. The discrepancy itself is not written until then.
      const request = records.put(depositReclassifications, {
        id: crypto.randomUUID(),
        discrepancyId,
        removalMovementId: discrepancy.removalMovementId,
        amountMinor,
        reason,
        reference: reference ?? null,
        outcome: input.kind === "physical_return" ? returnAsked(call, input, needRemoval(records, discrepancy.removalMovementId)) : creditAsked(input),
        status: "pending",
        requestedBy: assignment.id,
        requestedAt: now,
        decidedBy: null,
        decidedAt: null,
      });
      return { request: requestAnswer(request), ...afterDiscrepancy(records, discrepancy) };
    },
  },

  depositReclassificationRequests: {
    run: (call, { removalMovementId, status }) => {
      const { records, assignment } = call;
      // Without a removal the status alone narrows the list. toReversed works on a copy, so the
      // list that where returned keeps its order.
      const requests = records.where(depositReclassifications, removalMovementId ? { status, removalMovementId } : { status }).toReversed();
      // This procedure has no allow, so the filter decides what the caller gets to see: their own
      // requests, and those of branches where they hold the right.
      const seen = requests.filter((request) => request.requestedBy === assignment.id || holdsAtRemoval(call, RESOLVE_DISCREPANCY, request.removalMovementId));
      // canDecide applies the same mayDecide rule as the approval and the rejection, so a viewer
      // is offered a decision only where the call would let them in.
      return {
        requests: seen.map((request) => ({
          ...requestAnswer(request),
          removalMovementId: request.removalMovementId,
          branchId: needRemoval(records, request.removalMovementId).branchId,
          canDecide: request.status === "pending" && mayDecide(call, request),
          raisedByViewer: request.requestedBy === assignment.id,
        })),
        truncated: false,
      };
    },
  },

  depositDiscrepancyReclassifyApprove: {
    allow: mayDecideNamed,
    run: (call, { requestId }) => {
      const { records, assignment, now } = call;
      const request = needPending(records, requestId, "approved");
      const discrepancy = records.need(depositDiscrepancies, request.discrepancyId, "This discrepancy was not found.");
      // Comes before the two writes below because it can still refuse, for example when no session
      // is open at the drawer. The discrepancy and the request are then not marked as settled.
      applyOutcome(call, request);
      const { amountMinor, reason, reference, outcome } = request;
      const reclassification = { kind: outcome.kind, amountMinor, reason, reference, reclassifiedBy: assignment.id, reclassifiedAt: now };
      // The discrepancy keeps its own amount, and the reclassified part stands beside it: 300 with
      // a request for 120 stays 300 and carries a reclassification of 120. reclassifiedBy is the
      // person who approves, not the one who asked.
      const after = records.put(depositDiscrepancies, { ...discrepancy, reclassification });
      // Properties are evaluated from left to right, so the decision is stored before
      // afterDiscrepancy reads the records.
      return { request: requestAnswer(decide(call, request, "approved")), ...afterDiscrepancy(records, after) };
    },
  },

  depositDiscrepancyReclassifyReject: {
    allow: mayDecideNamed,
    run: (call, { requestId }) => {
      const request = needPending(call.records, requestId, "rejected");
      const discrepancy = call.records.need(depositDiscrepancies, request.discrepancyId, "This discrepancy was not found.");
      // A rejection changes the request alone. The discrepancy stays as it was and is open to a
      // new request.
      return { request: requestAnswer(decide(call, request, "rejected")), ...afterDiscrepancy(call.records, discrepancy) };
    },
  },
};

/** For `allow`: an unknown removal lets the call pass, which then ends with "not found". */
function holdsAtRemoval({ records, holds }: GymCall, right: string, removalMovementId: string | undefined): boolean {
  const removal = records.get(cashMovements, removalMovementId);
  return !removal || holds(right, removal.branchId);
}

/**
 * The kind is checked as well, so the id of an expense or any other movement ends as "not found",
 * just like an unknown id.
 */
function needRemoval(records: Records, movementId: string): CashMovement {
  const movement = records.get(cashMovements, movementId);
  return movement?.kind === "deposit_removal" ? movement : refuse(404, "This deposit removal was not found.");
}

/** A removal of which that much is not accounted for yet. */
function needOutstanding(records: Records, { removalMovementId, amountMinor }: { removalMovementId: string; amountMinor: number }): CashMovement {
  const removal = needRemoval(records, removalMovementId);
  // The full rest may be used up: with 500 outstanding, 500 passes and 501 is refused.
  if (amountMinor > depositBalance(records, removal).outstanding) refuse(400, "The amount is higher than what is still outstanding of this deposit.");
  return removal;
}

function needPending(records: Records, requestId: string, decision: "approved" | "rejected"): DepositReclassificationRequest {
  const request = records.need(depositReclassifications, requestId, "This request was not found.");
  // Repeating the decision already made gives 409, the opposite one 400: approving a rejected
  // request gives 400.
  return request.status === "pending" ? request : refuse(request.status === decision ? 409 : 400, "This request was already decided.");
}

/** Somebody else than the one who asked decides; the owner decides alone, or a gym with one owner would be stuck. */
function mayDecide(call: GymCall, request: DepositReclassificationRequest): boolean {
  if (call.assignment.role === "owner") return true;
  // Having the right is not enough for the one who asked, and a different person still needs it at
  // the branch of the removal.
  return request.requestedBy !== call.assignment.id && holdsAtRemoval(call, RESOLVE_DISCREPANCY, request.removalMovementId);
}

function mayDecideNamed(call: GymCall, { requestId }: { requestId: string }): boolean {
  const request = call.records.get(depositReclassifications, requestId);
  return !request || mayDecide(call, request);
}

/**
 * Overwrites the status without looking at it, so needPending must have run on the request before.
 */
function decide({ records, assignment, now }: GymCall, request: DepositReclassificationRequest, status: "approved" | "rejected") {
  return records.put(depositReclassifications, { ...request, status, decidedBy: assignment.id, decidedAt: now });
}

/**
 * The part of a verification that differs from case to case. The id, the person, the time and the
 * empty correction are filled in by recordVerification.
 */
type Credit = Omit<DepositVerification, "id" | "verifiedBy" | "verifiedAt" | "correction">;

/**
 * Checks no amount. depositVerify goes through needOutstanding first, and an approved request was
 * held to its discrepancy when it was made.
 */
function recordVerification({ records, assignment, now }: GymCall, credit: Credit): void {
  records.put(depositVerifications, { ...credit, id: crypto.randomUUID(), verifiedBy: assignment.id, verifiedAt: now, correction: null });
}

/**
 * These two pick the member of a union by its kind, so that each builder below takes one kind of
 * input and returns the matching outcome.
 */
type Outcome<Kind> = Extract<DepositReclassificationRequest["outcome"], { kind: Kind }>;
type Asked<Kind> = Extract<InferOutput<typeof cashDepositDiscrepancyReclassifyInput>, { kind: Kind }>;

/**
 * Picks the fields one by one, so that the discrepancy id, amount and reason of the input stay out
 * of the outcome. A missing creditedAt is stored as null.
 */
function creditAsked(input: Asked<"verified_deposit">): Outcome<"verified_deposit"> {
  const { kind, accountReference, bankTransactionReference, evidenceKind, evidenceReference, creditedAt = null } = input;
  return { kind, accountReference, bankTransactionReference, evidenceKind, evidenceReference, creditedAt };
}

/**
 * The handler is settled at the time of the request: if nobody is named, it is the person asking,
 * and an approval by somebody else does not change that. The session is not required to be open
 * here, because receivingSession looks for an open one on approval.
 */
function returnAsked(call: GymCall, input: Asked<"physical_return">, removal: CashMovement): Outcome<"physical_return"> {
  const { kind, sessionId, description, evidenceReference = null } = input;
  const session = call.records.need(cashSessions, sessionId, "The receiving cash session was not found.");
  if (!isSameDrawer(session, removal)) refuse(400, "The cash must come back to the drawer that it left.");
  return { kind, sessionId, description, handlerAssignmentId: cashHandler(call, input.handlerAssignmentId), evidenceReference };
}

/**
 * Branch and currency together identify a drawer, so sessions that follow each other with the same
 * pair belong to the same one.
 */
const isSameDrawer = (one: { branchId: string; currency: string }, other: { branchId: string; currency: string }) =>
  one.branchId === other.branchId && one.currency === other.currency;

function applyOutcome(call: GymCall, { removalMovementId, amountMinor, outcome }: DepositReclassificationRequest): void {
  if (outcome.kind === "verified_deposit") {
    // The kind only tells the outcomes apart and is not part of a verification.
    const { kind: _, ...credit } = outcome;
    recordVerification(call, { ...credit, removalMovementId, amountMinor });
    return;
  }
  const { sessionId, description, handlerAssignmentId, evidenceReference } = outcome;
  // Goes straight to recordMovement, past the rule of movementRecord that a return belongs to the
  // session of its outflow. The cash may thus come back in a later session, and returnsMovementId
  // keeps the link to the removal.
  recordMovement(call, receivingSession(call.records, sessionId), {
    kind: "deposit_return",
    amountMinor,
    description,
    counterparty: null,
    handlerAssignmentId,
    evidenceReference,
    returnsMovementId: removalMovementId,
  });
}

/** The session that was named or, when it has closed since, the one that is open at the same drawer now. */
function receivingSession(records: Records, sessionId: string): CashSession {
  const named = records.need(cashSessions, sessionId, "The receiving cash session was not found.");
  const open = openCashSessions(records, named.branchId).find((session) => isSameDrawer(session, named));
  // The open session must also be free: a count in progress there refuses the approval before
  // anything is written.
  return open ? needFreeSession(records, open.id) : refuse(400, "No cash session is open to receive the returned cash.");
}

/**
 * Flattens the outcome to its kind and leaves out the reason, the reference and the removal. The
 * list of requests adds the removal back itself.
 */
function requestAnswer({ removalMovementId: _, reason: _reason, reference: _reference, outcome, ...request }: DepositReclassificationRequest) {
  return { ...request, kind: outcome.kind };
}

/**
 * Uses only the two ids of the given discrepancy and has the rest read from the records, so it
 * must be called after the writes that its answer should show.
 */
function afterDiscrepancy(records: Records, { id, removalMovementId }: DepositDiscrepancy) {
  const discrepancies = discrepanciesAnswer(records, removalMovementId);
  const discrepancy = discrepancies.find((told) => told.id === id) ?? refuse(404, "This discrepancy was not found.");
  return { discrepancy, reconciliation: reconciliationAnswer(records, needRemoval(records, removalMovementId)), discrepancies, replayed: false };
}
