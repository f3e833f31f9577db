import { readFailure } from "@/api/read-failure";
import { withTimeout } from "@/data/saves/write-attempts";
import type { BatchFailure, BatchOutcome } from "./batch-rules";

export type BatchResultLine = { key: string; text: string; outcome: BatchOutcome; copy?: string };

type Batch<Item> = {
  items: readonly Item[];
  lineOf: (item: Item) => Pick<BatchResultLine, "key" | "text">;
  send: (item: Item) => Promise<unknown>;
  failureOf: (error: unknown) => BatchFailure;
};

/** `unsent`: the texts of what an early end left out. */
type BatchRun = { lines: BatchResultLine[]; unsent: string[] };

/** Sends one call after the other. Only a lost session or right ends it early: every further call would fail as well. */
export async function runBatch<Item>({ items, lineOf, send, failureOf }: Batch<Item>): Promise<BatchRun> {
  const lines: BatchResultLine[] = [];
  for (const item of items) {
    try {
      await withTimeout(send(item));
      lines.push({ ...lineOf(item), outcome: "applied" });
    } catch (error) {
      lines.push({ ...lineOf(item), ...failureOf(error) });
      if (["unauthorized", "forbidden"].includes(readFailure(error).kind)) break;
    }
  }
  return { lines, unsent: items.slice(lines.length).map((item) => lineOf(item).text) };
}

export function countOutcomes(lines: readonly BatchResultLine[]): Record<BatchOutcome, number> {
  const count = (outcome: BatchOutcome) => lines.filter((line) => line.outcome === outcome).length;
  return { applied: count("applied"), already: count("already"), refused: count("refused") };
}
