import type { SqlValue } from "@/platform/database/database-types";

/** The saves that may wait on the phone, with the words that name them. */
const KIND_LABELS = {
  checkIn: "Check-in",
  checkOut: "Check-out",
  missedVisit: "Missed visit",
  addMember: "New member",
  cashReport: "Cash report",
};

export type OutboxKind = keyof typeof KIND_LABELS;

export const OUTBOX_KINDS = Object.keys(KIND_LABELS) as OutboxKind[];

const OUTBOX_STATES = ["pending", "sending", "done", "needsAttention"] as const;

/**
 * - pending: waits to be sent
 * - sending: taken by a replay
 * - done: accepted by the server
 * - needsAttention: refused, until staff retry or discard it
 */
export type OutboxState = (typeof OUTBOX_STATES)[number];

export type OutboxItem = {
  /** Also the request key that the server gets. */
  id: string;
  kind: OutboxKind;
  payload: Record<string, unknown>;
  /** The instant of the act, as ISO text. */
  occurredAt: string;
  /** Milliseconds; the sending order. */
  createdAt: number;
  /** How often it was taken for sending. */
  attempts: number;
  state: OutboxState;
  /** The sentence for staff, only on a refused item. */
  lastError: string;
  /** The id of the record that the server made, once accepted. */
  serverRef: string;
};

/** The tables in which unsent saves put rows of their own. */
export type LocalTable = "visits" | "members" | "payment_reports";

export type LocalRowRef = { table: LocalTable; id: string };

/** A row that makes a save visible before the server has it. */
export type OptimisticRow = LocalRowRef & { columns: readonly string[]; values: readonly SqlValue[] };

/** A save to be queued. */
export type OutboxEnqueue = Pick<OutboxItem, "id" | "kind" | "payload" | "occurredAt" | "createdAt"> & {
  optimistic: readonly OptimisticRow[];
  /** Further rows that pulls must leave alone until the save is settled. */
  extraPending?: readonly LocalRowRef[];
};

export const LOCAL_ID_PREFIX = "local:";

/** The id of a save's own local row, until the server has given the record an id. */
export function localOptimisticId(id: string): string {
  return LOCAL_ID_PREFIX + id;
}

export function isLocalOptimisticId(text: unknown): text is string {
  return typeof text === "string" && text.startsWith(LOCAL_ID_PREFIX);
}

/** The queued save that a local id stands for. */
export function outboxIdOf(localId: string): string {
  return localId.slice(LOCAL_ID_PREFIX.length);
}

export function isOutboxKind(text: unknown): text is OutboxKind {
  return typeof text === "string" && Object.hasOwn(KIND_LABELS, text);
}

export function isOutboxState(text: unknown): text is OutboxState {
  return (OUTBOX_STATES as readonly unknown[]).includes(text);
}

export function outboxKindLabel(kind: OutboxKind): string {
  return KIND_LABELS[kind];
}

/** The local rows that go once the server has the record. */
export function optimisticIdsFor(kind: OutboxKind, id: string, payload: Record<string, unknown>): LocalRowRef[] {
  switch (kind) {
    case "checkIn":
    case "missedVisit":
      return [{ table: "visits", id: localOptimisticId(id) }];
    case "checkOut":
      return isLocalOptimisticId(payload.visitId) ? [{ table: "visits", id: payload.visitId }] : [];
    case "addMember":
      return [{ table: "members", id: localOptimisticId(id) }];
    case "cashReport":
      return [{ table: "payment_reports", id: localOptimisticId(id) }];
  }
}

/** The server's rows that pulls leave alone meanwhile. */
export function guardIdsFor(kind: OutboxKind, _id: string, payload: Record<string, unknown>): LocalRowRef[] {
  const { visitId } = payload;
  return kind === "checkOut" && typeof visitId === "string" && visitId && !isLocalOptimisticId(visitId) ? [{ table: "visits", id: visitId }] : [];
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

function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}

function numberOf(value: unknown): number {
  return typeof value === "number" ? value : 0;
}
