/*
 * Passes the drawer of a session from one staff member to another on the basis of one shared
 * count. Starting a handover opens that count and stores the handover as incomplete, and
 * acknowledgements then gather in it as events. It ends complete when both sides named the same
 * amount, exceptional when there is no outgoing person and the incoming amount is approved, or
 * cancelled with its count abandoned. Helpers build changed copies of the handover, and answer
 * stores them as the last step.
 */
import type { GymCall } from "@/server/calls/call";
import { type CashHandover, type CashHandoverEvent, cashCounts, cashHandovers, cashSessions } from "@/server/records/cash";
import { staffAssignments } from "@/server/records/team/staff";
import { refuse } from "@/server/store/refusal";
import { CASH_RIGHTS, holdsOneOf, rightsOf } from "@/server/team/finance-rights";
import { acknowledged, handoverAnswer } from "./cash-answers";
import { abandonCount, type CashProcedures, managesSession, needFreeSession, startCount } from "./cash-counts";
import { cashHandler } from "./cash-movements";

export const cashHandoverProcedures: CashProcedures = {
  handoverStart: {
    allow: managesSession,
    key: { field: "requestKey", space: "cashSessions.handoverStart" },
    run: (call, { sessionId, outgoingAssignmentId, incomingAssignmentId }) => {
      const session = needFreeSession(call.records, sessionId);
      if (outgoingAssignmentId === incomingAssignmentId) refuse(400, "Outgoing and incoming staff member must differ.");
      // Called only for its refusal of somebody who is not active. Null stands for an absent
      // outgoing person and must skip the call, because cashHandler would take it as the caller.
      if (outgoingAssignmentId !== null) cashHandler(call, outgoingAssignmentId);
      const incoming = call.records.need(staffAssignments, cashHandler(call, incomingAssignmentId), "This person is not among the active staff.");
      // The right is looked up for the incoming person, not for the caller, whom allow has already
      // checked.
      if (!holdsOneOf(rightsOf(call.records, incoming), CASH_RIGHTS, session.branchId))
        refuse(400, "The incoming staff member has no right over the cash of this branch.");
      // Comes after all the checks, because from here on the count blocks the session for cash
      // movements and other counts.
      const count = startCount(call, session, "handover");
      return answer(call, {
        id: crypto.randomUUID(),
        sessionId,
        countId: count.id,
        outgoingAssignmentId,
        incomingAssignmentId,
        recordedBy: call.assignment.id,
        createdAt: call.now,
        status: "incomplete",
        agreedAmountMinor: null,
        events: [],
      });
    },
  },

  handoverAcknowledge: {
    // Each side is acknowledged by the person named for it, while the owner may speak for either.
    // If the outgoing side is null, only the owner gets through, and run then refuses.
    allow: ({ records, assignment }, { handoverId, side }) => {
      const handover = records.get(cashHandovers, handoverId);
      if (!handover || assignment.role === "owner") return true;
      return assignment.id === (side === "outgoing" ? handover.outgoingAssignmentId : handover.incomingAssignmentId);
    },
    key: { field: "requestKey", space: "cashSessions.handoverAcknowledge" },
    run: (call, { handoverId, requestKey: _, ...told }) => {
      const { side } = told;
      // No end is passed, so a handover that is already settled gives 400 here, whichever way it
      // ended.
      const handover = needWaiting(call, handoverId);
      if (side === "outgoing" && handover.outgoingAssignmentId === null) refuse(400, "Nobody hands this drawer over: the outgoing staff member is absent.");
      if (acknowledged(handover, side) !== null) refuse(409, "This side has already acknowledged the handover.");
      return answer(call, withEvent(call, handover, told));
    },
  },

  handoverApprove: {
    allow: managesHandover,
    key: { field: "requestKey", space: "cashSessions.handoverApprove" },
    run: (call, { handoverId, reason }) => {
      const handover = needWaiting(call, handoverId, "exceptional");
      const counted = acknowledged(handover, "incoming");
      if (handover.outgoingAssignmentId !== null) refuse(400, "Both sides are present: they settle this handover themselves.");
      if (counted === null) refuse(400, "The incoming staff member has not acknowledged the count yet.");
      // The event has to be added first, since settle copies the handover that it is given. The
      // amount of the incoming side alone becomes the agreed one.
      return answer(call, settle(call, withEvent(call, handover, { side: "approval", reason }), "exceptional", counted));
    },
  },

  handoverFinalize: {
    allow: managesHandover,
    run: (call, { handoverId }) => {
      const handover = needWaiting(call, handoverId, "complete");
      const counted = acknowledged(handover, "incoming");
      // 12000 on both sides settles, 12000 against 11950 does not, and neither does a side still
      // at null. The comparison with null lets an agreed amount of 0 through.
      if (counted === null || counted !== acknowledged(handover, "outgoing")) refuse(400, "Both sides must acknowledge the same amount first.");
      return answer(call, settle(call, handover, "complete", counted));
    },
  },

  handoverCancel: {
    allow: managesHandover,
    key: { field: "requestKey", space: "cashSessions.handoverCancel" },
    run: (call, { handoverId, reason }) => {
      const { records, assignment, now } = call;
      const handover = needWaiting(call, handoverId, "cancelled");
      // Ending the count frees the session: left in "counting", it would keep needFreeSession
      // refusing.
      abandonCount(records, records.need(cashCounts, handover.countId, "This count was not found."), { by: assignment.id, at: now, reason });
      return answer(call, { ...withEvent(call, handover, { side: "cancellation", reason }), status: "cancelled" });
    },
  },
};

/**
 * The handover carries the sessionId that managesSession needs, so the right is the one over its
 * session.
 */
function managesHandover(call: GymCall, { handoverId }: { handoverId: string }): boolean {
  const handover = call.records.get(cashHandovers, handoverId);
  return !handover || managesSession(call, handover);
}

/**
 * The end is the status that the caller is about to set. A handover that already has it gives 409,
 * any other settled one 400.
 */
function needWaiting({ records }: GymCall, handoverId: string, end?: CashHandover["status"]): CashHandover {
  const handover = records.need(cashHandovers, handoverId, "This handover was not found.");
  return handover.status === "incomplete" ? handover : refuse(handover.status === end ? 409 : 400, "This handover is already settled.");
}

function withEvent({ assignment, now }: GymCall, handover: CashHandover, event: Partial<CashHandoverEvent> & Pick<CashHandoverEvent, "side">): CashHandover {
  // The nulls are defaults that the event may replace. The person and the time come last, so that
  // the event cannot set them.
  const told = { countedAmountMinor: null, reason: null, evidenceReference: null, ...event, assignmentId: assignment.id, recordedAt: now };
  return { ...handover, events: [...handover.events, told] };
}

/** The shared count is completed with the amount, and the drawer passes to the incoming person. */
function settle({ records, assignment, now }: GymCall, handover: CashHandover, status: "complete" | "exceptional", amountMinor: number): CashHandover {
  // The count is written directly, because countComplete refuses a count whose handover is still
  // incomplete. The handover is only returned changed, and the caller must pass it to answer to
  // have it stored.
  const count = records.need(cashCounts, handover.countId, "This count was not found.");
  records.put(cashCounts, { ...count, state: "completed", countedAmountMinor: amountMinor, completedAt: now, resolvedBy: assignment.id });
  return { ...handover, status, agreedAmountMinor: amountMinor };
}

function answer(call: GymCall, handover: CashHandover) {
  // The session is read before the handover is stored, so a missing session stops the call without
  // that write.
  const { branchId } = call.records.need(cashSessions, handover.sessionId, "This cash session was not found.");
  return { handover: handoverAnswer(call, call.records.put(cashHandovers, handover), branchId), replayed: false };
}
