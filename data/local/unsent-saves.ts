/*
 * Counts a scope's queued saves by state and adds up those that are not done.
 */
import type { PullStore } from "./staff-db";

/** A scope's queued saves by state. */
export type OutboxCounts = { pending: number; sending: number; needsAttention: number; done: number };

export async function readOutboxCounts(store: PullStore): Promise<OutboxCounts> {
  const counts: OutboxCounts = { pending: 0, sending: 0, needsAttention: 0, done: 0 };
  for (const { state, count } of await store.queryAll("SELECT state, COUNT(*) AS count FROM outbox GROUP BY state")) {
    // Unknown states are left out. `hasOwn` looks past inherited names such as `toString`, and a
    // state without rows keeps its 0.
    if (Object.hasOwn(counts, String(state))) counts[state as keyof OutboxCounts] = typeof count === "number" ? count : 0;
  }
  return counts;
}

export function unsentCount({ pending, sending, needsAttention }: OutboxCounts): number {
  return pending + sending + needsAttention;
}
