/*
 * Lists, opens and shows the cash sessions of a gym, and joins these calls with those for counts,
 * movements, handovers and deposits. A drawer here is the pair of a branch and a currency: open
 * refuses a second open session for the same pair. Listing and showing are narrowed by seesDrawer
 * to the branches where the caller holds a cash right, while opening asks for MANAGE at the branch
 * itself. Sessions leave through sessionAnswer, which is built for the caller.
 */
import { CASH_SESSION_HANDOVER_LIMIT, CASH_SESSION_LIST_LIMIT, CASH_SESSION_MOVEMENT_LIMIT } from "@/contracts/cash/cash-values";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { cashChanges, cashCounts, cashHandovers, cashMovements, cashSessions } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { isActive, staffAssignments } from "@/server/records/team/staff";
import { staffName } from "@/server/records/team/staff-names";
import { newestAndOpen } from "@/server/store/newest-first";
import { refuse } from "@/server/store/refusal";
import { CASH_RIGHTS, holdsAnywhere, holdsOneOf, rightsOf } from "@/server/team/finance-rights";
import { countAnswer, depositAnswer, handoverAnswer, hasOpenDeposit, MANAGE, movementAnswer, sessionAnswer } from "./cash-answers";
import { cashCountProcedures } from "./cash-counts";
import { cashDepositProcedures } from "./cash-deposits";
import { cashHandoverProcedures } from "./cash-handovers";
import { cashMovementProcedures } from "./cash-movements";

export const cashSessionsFamily = family("cashSessions", {
  ...cashCountProcedures,
  ...cashMovementProcedures,
  ...cashHandoverProcedures,
  ...cashDepositProcedures,

  list: {
    // A cash right at one branch is enough to ask; run then drops the sessions of the branches the
    // caller has no right over.
    allow: (call) => holdsAnywhere(call, ...CASH_RIGHTS),
    run: (call) => {
      const sessions = call.records.all(cashSessions).filter(({ branchId }) => seesDrawer(call, branchId));
      // A later entry replaces an earlier one with the same key, so the session the store gives
      // last for a branch and currency counts as the latest. The set holds the same objects as the
      // list, which is why has() can compare them by identity.
      const latest = new Set(new Map(sessions.map((session) => [`${session.branchId}:${session.currency}`, session])).values());
      const listed = newestAndOpen(sessions, ({ openedAt, id }) => ({ at: openedAt, id }), {
        limit: CASH_SESSION_LIST_LIMIT,
        // What happens next at a drawer follows its latest session, open or closed.
        isOpen: (session) => latest.has(session),
        isUnsettled: (session) => hasOpenDeposit(call.records, session),
      });
      // The flag compares with the sessions the caller may see, so it gives away nothing about the
      // number at other branches.
      return { sessions: listed.map((session) => sessionAnswer(call, session)), truncated: sessions.length > listed.length };
    },
  },

  open: {
    allow: ({ holds }, { branchId }) => holds(MANAGE, branchId),
    key: { field: "requestKey", space: "cashSessions.open" },
    // All refusals come before the put, so a refused call leaves no session behind.
    run: (call, { branchId, currency, opening, carriedForwardFromSessionId = null }) => {
      const { records, gym, assignment, now } = call;
      if (records.need(branches, branchId, "This branch was not found.").status !== "active") refuse(400, "This branch is deactivated.");
      if (currency !== gym.currency) refuse(400, `This gym keeps its cash in ${gym.currency}.`);
      const drawer = records.where(cashSessions, { branchId, currency });
      // Closed sessions do not stand in the way, nor does an open one in another currency.
      if (drawer.some(({ state }) => state === "open")) refuse(409, "A cash session is already open at this branch.");
      // Null means that nothing is carried forward. Otherwise the id must belong to the same
      // branch and currency; a session of another branch is answered as not found.
      if (carriedForwardFromSessionId !== null && !drawer.some(({ id }) => id === carriedForwardFromSessionId))
        refuse(404, "The cash session to carry forward was not found at this branch.");
      // An opening that nobody counted is stored with a null amount, which keeps it apart from a
      // drawer counted at 0.
      const session = records.put(cashSessions, {
        id: crypto.randomUUID(),
        branchId,
        currency,
        state: "open",
        opening:
          opening.kind === "counted"
            ? { amountMinor: opening.amountMinor, source: opening.source, evidenceReference: opening.evidenceReference ?? null }
            : { amountMinor: null, source: null, evidenceReference: null },
        carriedForwardFromSessionId,
        openedBy: assignment.id,
        openedAt: now,
      });
      return { session: sessionAnswer(call, session), replayed: false };
    },
  },

  staff: {
    run: ({ records, now }) => ({
      assignments: records
        .all(staffAssignments)
        .filter((assignment) => isActive(assignment, now) && holdsAnywhere(rightsOf(records, assignment), ...CASH_RIGHTS))
        .map((assignment) => {
          const displayName = staffName(records, assignment);
          // Only the label is cut to 320 characters; displayName keeps its full length.
          return { assignmentId: assignment.id, displayName, label: displayName.slice(0, 320), role: assignment.role };
        }),
    }),
  },

  detail: {
    allow: (call, { sessionId }) => {
      const session = call.records.get(cashSessions, sessionId);
      // An unknown id passes here so that run can answer that the session was not found.
      return !session || seesDrawer(call, session.branchId);
    },
    run: (call, { sessionId }) => {
      const { records } = call;
      const session = records.need(cashSessions, sessionId, "This cash session was not found.");
      // toReversed makes a new array, so turning the order round leaves the array from the store
      // as it was. The last stored entries come first and survive the cut below.
      const movements = records.where(cashMovements, { sessionId }).toReversed();
      const handovers = records.where(cashHandovers, { sessionId }).toReversed();
      // Deposits are taken from the whole list of movements, so a removal beyond the movement
      // limit still shows up there. A list of exactly the limit's length is not marked as
      // truncated.
      return {
        session: sessionAnswer(call, session),
        counts: records.where(cashCounts, { sessionId }).toReversed().map(countAnswer),
        movements: movements.slice(0, CASH_SESSION_MOVEMENT_LIMIT).map((movement) => movementAnswer(records, movement)),
        movementsTruncated: movements.length > CASH_SESSION_MOVEMENT_LIMIT,
        changes: records.where(cashChanges, { priorSessionId: sessionId }).toReversed(),
        handovers: handovers.slice(0, CASH_SESSION_HANDOVER_LIMIT).map((handover) => handoverAnswer(call, handover, session.branchId)),
        deposits: movements.filter(({ kind }) => kind === "deposit_removal").map((removal) => depositAnswer(call, removal)),
      };
    },
  },
});

/** Who holds any right over the cash of a branch sees its drawer. */
function seesDrawer(call: GymCall, branchId: string): boolean {
  return holdsOneOf(call, CASH_RIGHTS, branchId);
}
