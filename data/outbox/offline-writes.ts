/*
 * Turns what staff entered into entries that the outbox can store. An entry carries a payload for
 * the server and, except for a check-out, one local row that stands in for the record until the
 * server has it. The request key ties the two together: it is the entry's id, and the row's id is
 * derived from it, so acceptance or discard can find the row again from the entry alone. Nothing
 * is written here; the caller passes the entry on to be queued.
 */
import { newOutboxKey } from "./outbox";
import { localOptimisticId, type OptimisticRow, type OutboxEnqueue } from "./outbox-item";

/**
 * One builder for each kind of save. Pass the request key of the live attempt that got no answer: the queued save is then
 * the same request to the server, and it cannot count twice.
 */

type Keyed = { key?: string };

type CheckIn = Keyed & {
  memberId: string;
  branchId: string;
  expectedAssignmentId: string;
  /** The instant of the tap; the server records it as the arrival. */
  occurredAt: string;
};

/**
 * The payload has no arrival time, because the instant travels beside it as occurredAt. The same
 * instant gives createdAt, which sets the place in the queue.
 */
export function buildCheckInEnqueue({ key = newOutboxKey("checkIn"), memberId, branchId, expectedAssignmentId, occurredAt }: CheckIn): OutboxEnqueue {
  const visit = { memberId, branchId, arrivedAt: occurredAt };
  return {
    id: key,
    kind: "checkIn",
    payload: { memberId, branchId, expectedAssignmentId },
    occurredAt,
    createdAt: instantMs(occurredAt),
    optimistic: [visitRow(key, visit, { source: "live", recordedOffline: true })],
  };
}

type CheckOut = Keyed & { memberId: string; visitId: string; occurredAt: string };

/** The visit may itself be queued: its id then begins "local:". */
export function buildCheckOutEnqueue({ key = newOutboxKey("checkOut"), memberId, visitId, occurredAt }: CheckOut): OutboxEnqueue {
  // No row is written for a check-out. Naming the visit in extraPending guards it instead, so that
  // a pull leaves it alone while this save waits.
  return {
    id: key,
    kind: "checkOut",
    payload: { memberId, visitId },
    occurredAt,
    createdAt: instantMs(occurredAt),
    optimistic: [],
    extraPending: [{ table: "visits", id: visitId }],
  };
}

type MissedVisit = Keyed & { memberId: string; branchId: string; expectedAssignmentId: string; arrivedAt: string; reason: string };

/**
 * The arrival lies in the past, but createdAt is the moment of saving. The outbox sends by
 * createdAt, so a visit from yesterday that is entered now queues behind the saves already
 * waiting.
 */
export function buildMissedVisitEnqueue({
  key = newOutboxKey("missedVisit"),
  memberId,
  branchId,
  expectedAssignmentId,
  arrivedAt,
  reason,
}: MissedVisit): OutboxEnqueue {
  return {
    id: key,
    kind: "missedVisit",
    payload: { memberId, branchId, expectedAssignmentId, arrivedAt, reason },
    occurredAt: arrivedAt,
    createdAt: Date.now(),
    optimistic: [visitRow(key, { memberId, branchId, arrivedAt }, { source: "retrospective", retrospectiveReason: reason })],
  };
}

type NewMember = Keyed & { displayName: string; memberNumber?: string; phone?: string; email?: string; homeBranchId?: string };

export function buildAddMemberEnqueue({ key = newOutboxKey("addMember"), ...draft }: NewMember): OutboxEnqueue {
  const displayName = draft.displayName.trim();
  // Blank input ends as an empty string, and spreading that into the payload adds nothing: a
  // number of "  " is left out of the request instead of being sent empty.
  const memberNumber = draft.memberNumber?.trim() ?? "";
  const phone = draft.phone?.trim();
  const email = draft.email?.trim();
  // An empty choice counts as no branch: null in the local copy, and no field at all in the
  // payload.
  const homeBranchId = draft.homeBranchId || null;
  const id = localOptimisticId(key);
  const member = { id, memberNumber, displayName, phone: phone ?? null, email: email ?? null, homeBranchId, status: "active", _offline: true };
  return {
    id: key,
    kind: "addMember",
    payload: { displayName, ...(memberNumber && { memberNumber }), ...(phone && { phone }), ...(email && { email }), ...(homeBranchId && { homeBranchId }) },
    ...now(),
    optimistic: [
      rowOf("members", {
        id,
        display_name: displayName,
        display_name_lower: displayName.toLowerCase(),
        member_number: memberNumber,
        phone: phone ?? "",
        email: email ?? "",
        email_lower: (email ?? "").toLowerCase(),
        status: "active",
        payload: JSON.stringify(member),
      }),
    ],
  };
}

type CashReport = Keyed & {
  memberId: string;
  memberDisplayName?: string;
  receivingBranchId: string;
  amountMinor: number;
  currency: string;
  method: string;
  reportedMoneyAt: string | null;
  reportedExternalReference: string | null;
};

/**
 * The member's name is taken out of the report first, so it reaches the local row for display but
 * not the payload. The external reference goes the other way: it is sent, but not kept in the row.
 */
export function buildCashReportEnqueue({ key = newOutboxKey("cashReport"), memberDisplayName, ...report }: CashReport): OutboxEnqueue {
  const { memberId, receivingBranchId, amountMinor, currency, method, reportedMoneyAt, reportedExternalReference } = report;
  const id = localOptimisticId(key);
  const shown = { id, memberId, memberName: memberDisplayName ?? "", amountMinor, currency, method, reportedMoneyAt, status: "pending", _offline: true };
  return {
    id: key,
    kind: "cashReport",
    payload: { memberId, receivingBranchId, amountMinor, currency, method, reportedMoneyAt, reportedExternalReference },
    ...now(),
    optimistic: [rowOf("payment_reports", { id, member_id: memberId, payload: JSON.stringify(shown) })],
  };
}

type Arrival = { memberId: string; branchId: string; arrivedAt: string };

/**
 * The member stands both in the member_id column and in the JSON. If that member is still queued,
 * both are rewritten to the server's id once it is accepted, so the two must name the same id.
 */
function visitRow(key: string, arrival: Arrival, { source, ...marks }: { source: string } & Record<string, unknown>): OptimisticRow {
  const id = localOptimisticId(key);
  // The marks are spread last and would replace a default of the same name, such as checkedOutAt.
  const visit = { id, ...arrival, source, checkedOutAt: null, invalid: false, _offline: true, ...marks };
  return rowOf("visits", {
    id,
    member_id: arrival.memberId,
    branch_id: arrival.branchId,
    arrived_at: arrival.arrivedAt,
    payload: JSON.stringify(visit),
  });
}

/**
 * Keys and values are read from one object, so column and value stay paired by position. The keys
 * become part of the SQL text, so they must be names written in code.
 */
function rowOf(table: OptimisticRow["table"], row: { id: string } & Record<string, string>): OptimisticRow {
  return { table, id: row.id, columns: Object.keys(row), values: Object.values(row) };
}

/**
 * One reading of the clock serves both fields, so the text and the number name the same
 * millisecond.
 */
function now(): { occurredAt: string; createdAt: number } {
  const createdAt = Date.now();
  return { occurredAt: new Date(createdAt).toISOString(), createdAt };
}

/**
 * A text that is no date parses to NaN, which is falsy, so the current time is used and the entry
 * still gets a usable place in the queue.
 */
function instantMs(instant: string): number {
  return Date.parse(instant) || Date.now();
}
