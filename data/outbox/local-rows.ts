import type { SqlValue } from "@/platform/database/database-types";

/** The tables in which unsent saves put rows of their own. */
export type LocalTable = "visits" | "members" | "payment_reports";

export type LocalRowRef = { table: LocalTable; id: string };

/** A row that makes a save visible before the server has it. */
export type OptimisticRow = LocalRowRef & { columns: readonly string[]; values: readonly SqlValue[] };

/** A save to be queued. */
export type Enqueue<Kind extends string, Payload extends object = Record<string, unknown>> = {
  /** Also the request key that the server gets. */
  id: string;
  kind: Kind;
  payload: Payload;
  /** The instant of the act, as ISO text. */
  occurredAt: string;
  /** Milliseconds; the sending order. */
  createdAt: number;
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

export function rowOf(table: LocalTable, row: { id: string } & Record<string, string>): OptimisticRow {
  return { table, id: row.id, columns: Object.keys(row), values: Object.values(row) };
}

type Arrival = { memberId: string; branchId: string; arrivedAt: string };

export function visitRow(key: string, arrival: Arrival, { source, ...marks }: { source: string } & Record<string, unknown>): OptimisticRow {
  const id = localOptimisticId(key);
  const visit = { id, ...arrival, source, checkedOutAt: null, invalid: false, _offline: true, ...marks };
  return rowOf("visits", {
    id,
    member_id: arrival.memberId,
    branch_id: arrival.branchId,
    arrived_at: arrival.arrivedAt,
    payload: JSON.stringify(visit),
  });
}

/** For a save whose act is the saving itself. */
export function savedNow(): { occurredAt: string; createdAt: number } {
  const createdAt = Date.now();
  return { occurredAt: new Date(createdAt).toISOString(), createdAt };
}

/** For a save that is sent in the order of its act. */
export function savedAt(occurredAt: string): { occurredAt: string; createdAt: number } {
  return { occurredAt, createdAt: Date.parse(occurredAt) || Date.now() };
}
