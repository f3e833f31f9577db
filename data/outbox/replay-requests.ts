import { businessDateOf, isKnownTimeZone } from "@/data/local/business-date";
import { readLocalTimeZone } from "@/data/local/readers";
import type { PullStore } from "@/data/local/staff-db";
import {
  findAddMemberItemForLocalId,
  guardRow,
  isCheckInWindowOverflow,
  isHardWindowOverflow,
  markOutboxDone,
  OFFLINE_CHECKIN_REASON,
  releaseRow,
  windowOverflowMessage,
} from "./outbox";
import {
  guardIdsFor,
  isLocalOptimisticId,
  type LocalRowRef,
  localOptimisticId,
  type OutboxItem,
  optimisticIdsFor,
  outboxIdOf,
  parsePayload,
} from "./outbox-item";
import type { ReplayApi } from "./replay";
import { UNSENDABLE } from "./replay-refusals";

/** What is to be done with an item: its request, with the server's ids in place of local ones, or why there is none. */
export type PreparedRequest =
  | {
      kind: "request";
      send: (api: ReplayApi) => Promise<unknown>;
      /** The id of the record that an answer names; null for whatever is no answer of the server. */
      serverRefOf: (answer: unknown) => string | null;
      /** Stores the acceptance. */
      accept: (store: PullStore, serverRef: string, answer: unknown) => Promise<void>;
    }
  /** It needs a new member or a visit that is not accepted yet. */
  | { kind: "deferred" }
  | { kind: "unsendable"; reason: string };

const DEFERRED = { kind: "deferred" } as const;

export async function prepareRequest(store: PullStore, item: OutboxItem, nowMs: number): Promise<PreparedRequest> {
  if (item.kind === "addMember") return prepareNewMember(item);
  if (await isTooOld(store, item, nowMs)) return unsendable(windowOverflowMessage(item.kind));
  const memberId = await resolveMember(store, item);
  if (memberId === "deferred") return DEFERRED;
  if (memberId === "refused") return unsendable(UNSENDABLE[item.kind].member);
  switch (item.kind) {
    case "checkIn":
      return prepareCheckIn(item, memberId);
    case "missedVisit":
      return prepareMissedVisit(item, memberId);
    case "checkOut":
      return prepareCheckOut(store, item, { memberId, nowMs });
    case "cashReport":
      return prepareCashReport(item, memberId);
  }
}

async function isTooOld(store: PullStore, item: OutboxItem, nowMs: number): Promise<boolean> {
  if (item.kind === "checkIn") return isCheckInWindowOverflow(Date.parse(item.occurredAt), nowMs, await readLocalTimeZone(store));
  return item.kind === "missedVisit" && isHardWindowOverflow(Date.parse(text(item, "arrivedAt") || item.occurredAt), nowMs);
}

function prepareCheckIn(item: OutboxItem, memberId: string): PreparedRequest {
  const branchId = text(item, "branchId");
  const expectedAssignmentId = text(item, "expectedAssignmentId");
  if (!memberId || !branchId || !expectedAssignmentId) return unsendable(UNSENDABLE.checkIn.incomplete);
  const input = { memberId, branchId, expectedAssignmentId, arrivedAt: item.occurredAt, requestKey: item.id };
  return request((api) => api.recordOffline(input), acceptVisit(item));
}

function prepareMissedVisit(item: OutboxItem, memberId: string): PreparedRequest {
  const arrivedAt = text(item, "arrivedAt");
  const branchId = text(item, "branchId");
  const expectedAssignmentId = text(item, "expectedAssignmentId");
  if (!memberId || !branchId || !expectedAssignmentId || !arrivedAt) return unsendable(UNSENDABLE.missedVisit.incomplete);
  const reason = text(item, "reason") || OFFLINE_CHECKIN_REASON;
  const input = { memberId, branchId, expectedAssignmentId, arrivedAt, reason, requestKey: item.id };
  return request((api) => api.recordRetrospective(input), acceptVisit(item));
}

type CheckOutFacts = { memberId: string; nowMs: number };

/** Carries no time: the server takes its own, so a visit of another day is not checked out any more. */
async function prepareCheckOut(store: PullStore, item: OutboxItem, { memberId, nowMs }: CheckOutFacts): Promise<PreparedRequest> {
  const visit = await resolveVisit(store, text(item, "visitId"));
  if (visit === "deferred") return DEFERRED;
  if (visit === "missing") return unsendable(UNSENDABLE.checkOut.visitGone);
  if (visit === "refused") return unsendable(UNSENDABLE.checkOut.visitRefused);
  const { visitId } = visit;
  if (!memberId || !visitId) return unsendable(UNSENDABLE.checkOut.incomplete);
  if (await isOfAnotherDay(store, item, visitId, nowMs)) return unsendable(UNSENDABLE.checkOut.anotherDay);
  return request(
    (api) => api.checkOut({ memberId, visitId, requestKey: item.id }),
    (accepting, serverRef) => {
      const guarded: LocalRowRef[] = [...guardIdsFor(item.kind, item.id, item.payload), { table: "visits", id: visitId }];
      const andThen = async () => {
        for (const row of guarded) await releaseRow(accepting, row);
      };
      return markOutboxDone(accepting, item.id, { serverRef, rows: ownRows(item), andThen });
    },
  );
}

function prepareNewMember(item: OutboxItem): PreparedRequest {
  const displayName = text(item, "displayName");
  if (!displayName) return unsendable(UNSENDABLE.addMember.incomplete);
  const given = ["memberNumber", "phone", "email", "homeBranchId"].map((field) => [field, text(item, field)]).filter(([, value]) => value);
  return request((api) => api.createMember({ displayName, ...Object.fromEntries(given), requestKey: item.id }), acceptRecord(item));
}

function prepareCashReport(item: OutboxItem, memberId: string): PreparedRequest {
  const receivingBranchId = text(item, "receivingBranchId");
  const { amountMinor } = item.payload;
  if (!memberId || !receivingBranchId || !Number.isInteger(amountMinor) || Number(amountMinor) <= 0) return unsendable(UNSENDABLE.cashReport.incomplete);
  const input = {
    memberId,
    receivingBranchId,
    amountMinor,
    currency: text(item, "currency") || "INR",
    method: text(item, "method") || "cash",
    reportedMoneyAt: text(item, "reportedMoneyAt") || null,
    reportedExternalReference: text(item, "reportedExternalReference") || null,
    requestKey: item.id,
  };
  return request((api) => api.reportCash(input as Parameters<ReplayApi["reportCash"]>[0]), acceptRecord(item));
}

type Accept = Extract<PreparedRequest, { kind: "request" }>["accept"];

function request(send: (api: ReplayApi) => Promise<unknown>, accept: Accept): PreparedRequest {
  return { kind: "request", send, serverRefOf, accept };
}

function serverRefOf(answer: unknown): string | null {
  const { id, report } = (answer ?? {}) as { id?: unknown; report?: { id?: unknown } | null };
  const named = report?.id ?? id;
  return typeof named === "string" && named ? named : null;
}

function unsendable(reason: string): PreparedRequest {
  return { kind: "unsendable", reason };
}

function acceptRecord(item: OutboxItem): Accept {
  return (store, serverRef) => markOutboxDone(store, item.id, { serverRef, rows: ownRows(item) });
}

function ownRows({ kind, id, payload }: OutboxItem): LocalRowRef[] {
  return optimisticIdsFor(kind, id, payload);
}

/**
 * Stores the server's visit at once, so that the lists never lack it: the desk would check the member in again. A check-out
 * that waits for the visit keeps it from changing until then.
 */
function acceptVisit(item: OutboxItem): Accept {
  return (store, serverRef, answer) => {
    const { memberId = "", branchId = "", arrivedAt = "" } = answer as Partial<Record<string, string>>;
    const andThen = async () => {
      // A pull may have brought a newer one already.
      await store.exec("INSERT INTO visits (id, member_id, branch_id, arrived_at, payload) VALUES (?, ?, ?, ?, ?) ON CONFLICT(id) DO NOTHING", [
        serverRef,
        memberId,
        branchId,
        arrivedAt,
        JSON.stringify(answer),
      ]);
      if (await hasCheckOutOf(store, localOptimisticId(item.id))) await guardRow(store, { table: "visits", id: serverRef });
    };
    return markOutboxDone(store, item.id, { serverRef, rows: ownRows(item), andThen });
  };
}

async function hasCheckOutOf(store: PullStore, visitId: string): Promise<boolean> {
  const checkOuts = await store.queryAll("SELECT payload, state FROM outbox WHERE kind = 'checkOut'");
  return checkOuts.some(({ payload, state }) => state !== "done" && parsePayload(payload)?.visitId === visitId);
}

/** The server's id of the item's member; empty when it names none. */
async function resolveMember(store: PullStore, item: OutboxItem): Promise<string | "deferred" | "refused"> {
  const memberId = text(item, "memberId");
  if (!isLocalOptimisticId(memberId)) return memberId;
  const newMember = await findAddMemberItemForLocalId(store, memberId);
  if (!newMember || newMember.state === "needsAttention") return "refused";
  return newMember.state === "done" && newMember.serverRef ? newMember.serverRef : "deferred";
}

async function resolveVisit(store: PullStore, visitId: string): Promise<{ visitId: string } | "missing" | "refused" | "deferred"> {
  if (!isLocalOptimisticId(visitId)) return { visitId };
  const row = await store.queryFirst("SELECT server_ref, state FROM outbox WHERE id = ?", [outboxIdOf(visitId)]);
  if (!row) return "missing";
  if (typeof row.server_ref === "string" && row.server_ref) return { visitId: row.server_ref };
  return row.state === "needsAttention" ? "refused" : "deferred";
}

/** Whether the visit's business date has passed. What cannot be told is left to the server. */
async function isOfAnotherDay(store: PullStore, item: OutboxItem, visitId: string, nowMs: number): Promise<boolean> {
  const arrivalMs = Date.parse(await readArrival(store, item, visitId));
  const zone = (await readLocalTimeZone(store)) ?? "UTC";
  if (Number.isNaN(arrivalMs) || !isKnownTimeZone(zone)) return false;
  return businessDateOf(arrivalMs, zone) !== businessDateOf(nowMs, zone);
}

async function readArrival(store: PullStore, item: OutboxItem, visitId: string): Promise<string> {
  const visit = await store.queryFirst("SELECT arrived_at FROM visits WHERE id = ?", [visitId]);
  if (visit?.arrived_at) return String(visit.arrived_at);
  const named = text(item, "visitId");
  const queued = isLocalOptimisticId(named) ? await store.queryFirst("SELECT occurred_at FROM outbox WHERE id = ?", [outboxIdOf(named)]) : null;
  return String(queued?.occurred_at ?? "");
}

function text({ payload }: OutboxItem, field: string): string {
  const value = payload[field];
  return typeof value === "string" ? value : "";
}
