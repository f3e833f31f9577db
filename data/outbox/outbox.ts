import type { PullStore } from "@/data/local/staff-db";

/** A scope's queued saves by state. */
export type OutboxCounts = { pending: number; sending: number; needsAttention: number; done: number };

export async function readOutboxCounts(store: PullStore): Promise<OutboxCounts> {
  const counts: OutboxCounts = { pending: 0, sending: 0, needsAttention: 0, done: 0 };
  const rows = await store.queryAll<{ state: string; items: number }>("SELECT state, count(*) AS items FROM outbox GROUP BY state");
  for (const { state, items } of rows) if (Object.hasOwn(counts, state)) counts[state as keyof OutboxCounts] = items;
  return counts;
}

export function unsentCount({ pending, sending, needsAttention }: OutboxCounts): number {
  return pending + sending + needsAttention;
}
