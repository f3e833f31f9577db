import { textOf } from "@/api/fields-of";
import { isOutboxKind, type OutboxKind, offlineKindOf } from "@/data/outbox/kinds/offline-kinds";
import { type Enqueue, isLocalOptimisticId, type LocalRowRef, localOptimisticId } from "./local-rows";

const OUTBOX_STATES = ["pending", "sending", "done", "needsAttention"] as const;

/**
 * - pending: waits to be sent
 * - sending: taken by a replay
 * - done: accepted by the server
 * - needsAttention: refused, until staff retry or discard it
 */
export type OutboxState = (typeof OUTBOX_STATES)[number];

/** What has become of a save that was kept on this phone; "gone" once it was discarded, or went with the phone's copy. */
export type KeptState = "waiting" | "refused" | "sent" | "gone";

export type OutboxEnqueue = Enqueue<OutboxKind>;

export type OutboxItem = Pick<OutboxEnqueue, "id" | "kind" | "payload" | "occurredAt" | "createdAt"> & {
  /** How often it was taken for sending. */
  attempts: number;
  state: OutboxState;
  /** The sentence for staff, only on a refused item. */
  lastError: string;
  /** The id of the record that the server made, once accepted. */
  serverRef: string;
};

export function isOutboxState(text: unknown): text is OutboxState {
  return (OUTBOX_STATES as readonly unknown[]).includes(text);
}

/** The local rows that go once the server has the record. */
export function optimisticIdsFor(kind: OutboxKind, id: string, { visitId }: Record<string, unknown>): LocalRowRef[] {
  const { table } = offlineKindOf(kind);
  if (table) return [{ table, id: localOptimisticId(id) }];
  return isLocalOptimisticId(visitId) ? [{ table: "visits", id: visitId }] : [];
}

/** The server's rows that pulls leave alone meanwhile. */
export function guardIdsFor(kind: OutboxKind, _id: string, { visitId }: Record<string, unknown>): LocalRowRef[] {
  if (offlineKindOf(kind).table || typeof visitId !== "string" || !visitId || isLocalOptimisticId(visitId)) return [];
  return [{ table: "visits", id: visitId }];
}

/** The item of a stored row; null for one that this version cannot read. */
export function toItem(row: Record<string, unknown>): OutboxItem | null {
  const payload = parsePayload(row.payload);
  if (typeof row.id !== "string" || !isOutboxKind(row.kind) || !payload) return null;
  return {
    id: row.id,
    kind: row.kind,
    payload,
    occurredAt: textOf(row.occurred_at),
    createdAt: numberOf(row.created_at),
    attempts: numberOf(row.attempts),
    state: isOutboxState(row.state) ? row.state : "pending",
    lastError: textOf(row.last_error),
    serverRef: textOf(row.server_ref),
  };
}

/** Null for a text that is no JSON; any other value than a record reads as an empty one. */
export function parsePayload(stored: unknown): Record<string, unknown> | null {
  try {
    const value: unknown = typeof stored === "string" ? JSON.parse(stored) : stored;
    return typeof value === "object" && value !== null && !Array.isArray(value) ? (value as Record<string, unknown>) : {};
  } catch {
    return null;
  }
}

function numberOf(value: unknown): number {
  return typeof value === "number" ? value : 0;
}
