/*
 * Turns a queued save into something that can be sent, or into the reason why it can't be sent now
 * or at all. The age is checked first, then local member and visit ids give way to the server's,
 * then the required fields are checked, and last the visit's day; the first check that fails
 * decides the result. A request that comes out carries its own send, the reader of the id in the
 * answer, and the step that marks the item done and stores that answer.
 */
import { textOf } from "@/api/fields-of";
import type { ApiClient } from "@/api/staff-api";
import { isKnownTimeZone } from "@/contracts/fields/zone-clock";
import { businessDateOf } from "@/data/local/business-date";
import { readLocalTimeZone } from "@/data/local/readers";
import type { PullStore } from "@/data/local/staff-db";
import { offlineKindOf } from "@/data/outbox/kinds/offline-kinds";
import { storeAnswer } from "./keep-answer";
import { isLocalOptimisticId, outboxIdOf } from "./local-rows";
import { findAddMemberItemForLocalId, guardRow, markOutboxDone, resolveServerRef } from "./outbox";
import { guardIdsFor, type OutboxItem, optimisticIdsFor } from "./outbox-item";
import { MEMBER_DISCARDED_COPY } from "./replay-refusals";

/** What is to be done with an item: its request, with the server's ids in place of local ones, or why there is none. */
type PreparedRequest =
  | {
      kind: "request";
      send: (api: ApiClient) => Promise<unknown>;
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
  const { copy, needs, tooOld, send } = offlineKindOf(item.kind);
  const unsendable = (reason = copy.incomplete): PreparedRequest => ({ kind: "unsendable", reason });

  // Despite its name this holds the text to show, if any. It runs before the ids are looked up, so
  // a save that is too old is refused even while its member is still waiting.
  const isTooOld = tooOld?.(item, { nowMs, timeZone: await readLocalTimeZone(store) });
  if (isTooOld) return unsendable(isTooOld);

  // A shallow copy, so that the server's ids go into what is sent while item keeps the ids it was
  // queued with. readArrival still needs those.
  const payload = { ...item.payload };
  let visitId: string | null = null;
  // Having copy for a refused member is what marks a kind as one that names a member.
  if (copy.memberRefused) {
    const memberId = await resolveMember(store, text(item, "memberId"));
    if (memberId === "deferred") return DEFERRED;
    if (memberId === "discarded") return unsendable(MEMBER_DISCARDED_COPY);
    if (memberId === "refused") return unsendable(copy.memberRefused);
    payload.memberId = memberId;
  }
  if (copy.visitGone) {
    const visit = await resolveVisit(store, text(item, "visitId"));
    if (visit === "deferred") return DEFERRED;
    if (visit === "missing") return unsendable(copy.visitGone);
    if (visit === "refused") return unsendable(copy.visitRefused);
    visitId = payload.visitId = visit.visitId;
  }
  // Checked only after the ids are in place, so an empty member id, which resolveMember hands back
  // as it is, ends here as incomplete.
  if (!needs.every((field) => isGiven(payload[field]))) return unsendable();
  if (visitId && (await isOfAnotherDay(store, item, visitId, nowMs))) return unsendable(copy.visitOfAnotherDay);

  const sent = { ...item, payload };
  return { kind: "request", send: (api) => send(api, payload, item), serverRefOf, accept: (...answer) => accept(sent, ...answer) };
}

/** Amounts are whole numbers above 0. */
function isGiven(value: unknown): boolean {
  // Number.isInteger converts nothing: 1500 passes, while 0, 2.5, null and undefined fail.
  return typeof value === "string" ? value !== "" : Number.isInteger(value) && Number(value) > 0;
}

function serverRefOf(answer: unknown): string | null {
  const { id, report } = (answer ?? {}) as { id?: unknown; report?: { id?: unknown } | null };
  // The report's id wins. The outer id counts only where that is null or undefined, not where it
  // is an empty string.
  const named = report?.id ?? id;
  return typeof named === "string" && named ? named : null;
}

/** The answer takes the place of what the item had written or held. A check-out that waits for a visit keeps that from changing until then. */
async function accept({ kind, id, payload }: OutboxItem, store: PullStore, serverRef: string, answer: unknown): Promise<void> {
  const { answers } = offlineKindOf(kind);
  const andThen = async () => {
    if (answers) await storeAnswer(store, answers, answer);
    // Asks by the server's id, which is how a check-out names the visit once its payload has been
    // changed over.
    if (answers === "visits" && (await hasCheckOutOf(store, serverRef))) await guardRow(store, { table: "visits", id: serverRef });
  };
  // The payload here is the one with the server's ids, since prepareRequest binds accept to sent.
  await markOutboxDone(store, id, { serverRef, rows: [...optimisticIdsFor(kind, id, payload), ...guardIdsFor(kind, id, payload)], andThen });
}

async function hasCheckOutOf(store: PullStore, visitId: string): Promise<boolean> {
  // The quotes from JSON.stringify are part of the search, so an id never matches as the beginning
  // of a longer one. Because instr reads plain text, a payload that is not valid JSON can't make
  // the query fail.
  const naming = "SELECT 1 AS found FROM outbox WHERE kind = 'checkOut' AND state != 'done' AND instr(payload, ?)";
  return (await store.queryFirst(naming, [JSON.stringify(visitId)])) !== null;
}

/** The server's id of a member; empty when none is named. */
async function resolveMember(store: PullStore, memberId: string): Promise<string | "deferred" | "refused" | "discarded"> {
  if (!isLocalOptimisticId(memberId)) return memberId;
  const newMember = await findAddMemberItemForLocalId(store, memberId);
  if (!newMember) return "discarded";
  if (newMember.state === "needsAttention") return "refused";
  // Done without a server id still counts as waiting.
  return newMember.state === "done" && newMember.serverRef ? newMember.serverRef : "deferred";
}

async function resolveVisit(store: PullStore, visitId: string): Promise<{ visitId: string } | "missing" | "refused" | "deferred"> {
  if (!isLocalOptimisticId(visitId)) return { visitId };
  const checkInId = outboxIdOf(visitId);
  // The server's id is asked for first; the state of the check-in matters only while there is
  // none.
  const serverRef = await resolveServerRef(store, checkInId);
  if (serverRef) return { visitId: serverRef };
  const checkIn = await store.queryFirst("SELECT state FROM outbox WHERE id = ?", [checkInId]);
  if (!checkIn) return "missing";
  return checkIn.state === "needsAttention" ? "refused" : "deferred";
}

/** Whether the visit's business date has passed. What cannot be told is left to the server. */
async function isOfAnotherDay(store: PullStore, item: OutboxItem, visitId: string, nowMs: number): Promise<boolean> {
  const arrivalMs = Date.parse(await readArrival(store, item, visitId));
  const zone = (await readLocalTimeZone(store)) ?? "UTC";
  if (Number.isNaN(arrivalMs) || !isKnownTimeZone(zone)) return false;
  // nowMs is the time of sending, not of the tap: a check-out tapped on the day of the visit but
  // replayed the next day is held back too.
  return businessDateOf(arrivalMs, zone) !== businessDateOf(nowMs, zone);
}

/**
 * Looks for the visit under its resolved id, then falls back to the time of the queued check-in.
 * With neither, the empty string parses to NaN and the save goes to the server.
 */
async function readArrival(store: PullStore, item: OutboxItem, visitId: string): Promise<string> {
  const visit = await store.queryFirst("SELECT arrived_at FROM visits WHERE id = ?", [visitId]);
  if (visit?.arrived_at) return String(visit.arrived_at);
  const named = text(item, "visitId");
  const queued = isLocalOptimisticId(named) ? await store.queryFirst("SELECT occurred_at FROM outbox WHERE id = ?", [outboxIdOf(named)]) : null;
  return String(queued?.occurred_at ?? "");
}

const text = ({ payload }: OutboxItem, field: string) => textOf(payload[field]);
