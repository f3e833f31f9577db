import type { ApiClient } from "@/api/staff-api";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { SeededRandom } from "@/server/calls/seeded-random";

/**
 * How a save shows in the server's books: one more record of this kind that has these values. Of an object the named fields
 * count, and of a list the named entries.
 */
export type Trace = {
  kind: string;
  where: Record<string, unknown>;
  /** The record of that id has these values now, until somebody sets others. */
  sets?: Record<string, unknown>;
  /** Made in the same moment. */
  with?: Trace;
};

export function* tracesOf(first: Trace): Generator<Trace> {
  for (let trace: Trace | undefined = first; trace; trace = trace.with) yield trace;
}

/**
 * What staff are told of a save:
 * - recorded: it is done
 * - refused: nothing was saved
 * - unclear: it may have been saved, and only the same request may follow
 * - given up: it stayed unclear, and staff began anew
 */
export type Told = "recorded" | "refused" | "unclear" | "given up";

/** Whoever uses the phone remembers what they entered, and what they were told. */
export type Notebook = {
  begins: (mark: string, trace: Trace) => void;
  told: (mark: string, told: Told, words?: string) => void;
};

export type Worker = {
  context: FinanceSectionContext;
  random: SeededRandom;
  /** A text that no other save holds. */
  mark: string;
  /** An amount that no other save has, as it is typed. */
  amount: string;
  notebook: Notebook;
  /** What others do between the filling of a form and its sending. */
  meanwhile: () => Promise<void>;
  /** What the screen before the form shows. */
  read: <Answer>(ask: (api: ApiClient) => Promise<Answer>) => Promise<Answer>;
};

/** Something that staff do on a phone, from reading what there is to do to hearing how it ended. */
export type Errand = (worker: Worker) => Promise<void>;

/** The screen could not be read, or it has nothing to do. */
export class NothingToDo extends Error {}

/** Offered to the owner alone. */
export function requireOwner({ context }: Worker): FinanceSectionContext {
  if (context.role !== "owner") throw new NothingToDo();
  return context;
}

export function pickOne<Record>({ random }: Worker, records: readonly Record[]): Record {
  if (records.length === 0) throw new NothingToDo();
  return random.pick(records);
}
