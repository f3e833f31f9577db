/*
 * Runs the counting of cash in a session: a count starts, then ends completed or abandoned, and
 * completing one whose purpose is "closing" also closes its session. The state "counting" is what
 * ties the parts together, because needFreeSession refuses a session that has such a count to
 * whoever wants to move cash or start another count there. Handovers start and abandon their count
 * through the exported helpers, and needOwnCount keeps the procedures here from ending such a
 * count while its handover is incomplete.
 */
import type { GymCall } from "@/server/calls/call";
import type { family } from "@/server/calls/family";
import { type CashCount, type CashSession, cashCounts, cashHandovers, cashMovements, cashSessions } from "@/server/records/cash";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { countAnswer, MANAGE, sessionAnswer } from "./cash-answers";

/**
 * Derived from the second parameter of family, so the procedure maps of the cash modules follow
 * whatever shape family accepts for "cashSessions".
 */
export type CashProcedures = Parameters<typeof family<"cashSessions">>[1];

export const cashCountProcedures: CashProcedures = {
  countStart: {
    allow: managesSession,
    key: { field: "requestKey", space: "cashSessions.countStart" },
    run: (call, { sessionId, purpose, evidenceReference }) => {
      const session = needFreeSession(call.records, sessionId);
      return { count: countAnswer(startCount(call, session, purpose, evidenceReference)), replayed: false };
    },
  },

  countComplete: {
    allow: managesCount,
    run: (call, { countId, ...counted }) => {
      const { records, assignment, now } = call;
      const count = needOwnCount(records, countId, "completed");
      // Later spreads and fields win: the counted input lies over the old count, and the fixed
      // fields lie over both. An evidence reference given at the start therefore survives when
      // completion brings none.
      const done = records.put(cashCounts, {
        ...count,
        ...counted,
        state: "completed",
        completedAt: now,
        resolvedBy: assignment.id,
        evidenceReference: counted.evidenceReference ?? count.evidenceReference,
      });
      const session = records.need(cashSessions, count.sessionId, "This cash session was not found.");
      // A closing count shuts the session, and needFreeSession refuses it from then on. With
      // another purpose the session is answered as it stands.
      const after = count.purpose === "closing" ? records.put(cashSessions, { ...session, state: "closed" }) : session;
      return { count: countAnswer(done), session: sessionAnswer(call, after), replayed: false };
    },
  },

  countAbandon: {
    allow: managesCount,
    run: ({ records, assignment, now }, { countId, reason }) => {
      const count = needOwnCount(records, countId, "abandoned");
      return { count: countAnswer(abandonCount(records, count, { by: assignment.id, at: now, reason })), replayed: false };
    },
  },
};

/** For `allow`: an unknown session lets the call pass, which then ends with "not found". */
export function managesSession({ records, holds }: GymCall, { sessionId }: { sessionId: string }): boolean {
  const session = records.get(cashSessions, sessionId);
  return !session || holds(MANAGE, session.branchId);
}

/**
 * The count itself serves as the second argument, since it carries the sessionId that
 * managesSession reads.
 */
function managesCount(call: GymCall, { countId }: { countId: string }): boolean {
  const count = call.records.get(cashCounts, countId);
  return !count || managesSession(call, count);
}

/** An open session in which nobody is counting: only there does cash move. */
export function needFreeSession(records: Records, sessionId: string): CashSession {
  const session = records.need(cashSessions, sessionId, "This cash session was not found.");
  if (session.state !== "open") refuse(400, "This cash session is closed.");
  if (records.where(cashCounts, { sessionId, state: "counting" }).length > 0) refuse(400, "A count is in progress in this cash session.");
  return session;
}

export function startCount({ records, assignment, now }: GymCall, session: CashSession, purpose: CashCount["purpose"], evidenceReference?: string): CashCount {
  // countedAmountMinor stays null until completion, which keeps "not counted yet" apart from an
  // amount of 0. movementsBefore freezes the number of movements at the start: 3 recorded so far
  // gives 3.
  return records.put(cashCounts, {
    id: crypto.randomUUID(),
    sessionId: session.id,
    purpose,
    state: "counting",
    countedBy: assignment.id,
    startedAt: now,
    countedAmountMinor: null,
    completedAt: null,
    abandonedAt: null,
    abandonReason: null,
    evidenceReference: evidenceReference ?? null,
    resolvedBy: null,
    movementsBefore: records.where(cashMovements, { sessionId: session.id }).length,
  });
}

/**
 * Does not look at the count's state, so the caller must first make sure that it has not ended.
 */
export function abandonCount(records: Records, count: CashCount, { by, at, reason }: { by: string; at: string; reason: string }): CashCount {
  return records.put(cashCounts, { ...count, state: "abandoned", abandonedAt: at, abandonReason: reason, resolvedBy: by });
}

/** A count that still goes on and that no handover waits for: the handover settles its count itself. */
function needOwnCount(records: Records, countId: string, end: "completed" | "abandoned"): CashCount {
  const count = records.need(cashCounts, countId, "This count was not found.");
  // A repeat of the same ending gets 409, the opposite ending 400: completing a completed count
  // gives 409, completing an abandoned one 400.
  if (count.state !== "counting") refuse(count.state === end ? 409 : 400, "This count has already ended.");
  const waiting = records.where(cashHandovers, { sessionId: count.sessionId, status: "incomplete" });
  if (waiting.some((handover) => handover.countId === countId)) refuse(400, "This count belongs to a handover that is not settled yet.");
  return count;
}
