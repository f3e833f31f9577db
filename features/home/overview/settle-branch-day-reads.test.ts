/*
 * Checks how the answers for two days and several branches are merged into one result, or into one
 * failure. Each case lists its answers in the order of READS, and settle dresses them up as the
 * outcomes of Promise.allSettled.
 */
import { type DayList, settleBranchDayReads } from "./settle-branch-day-reads";

/**
 * The order is today a, today b, prior a, prior b. In the first case the 500 comes second, so it
 * is today's list of b that is lacking, while b's prior list still counts.
 */
const READS = (["today", "prior"] as const).flatMap((day) => ["a", "b"].map((branchId) => ({ day, branchId })));
const LIST: DayList = { visits: [] };

/** A number is the status of a refusal, 0 a lost connection. */
const settle = (...answers: (DayList | number)[]) =>
  settleBranchDayReads(
    READS.slice(0, answers.length),
    answers.map((answer) => (typeof answer === "number" ? { status: "rejected", reason: { status: answer } } : { status: "fulfilled", value: answer })),
  );

test.each([
  {
    rule: "a branch that failed is named once, and its other day counts",
    answers: [LIST, 500, LIST, LIST],
    result: { today: [LIST], prior: [LIST, LIST], refused: ["b"] },
  },
  { rule: "both days of a branch can fail", answers: [LIST, 500, LIST, 0], result: { today: [LIST], prior: [LIST], refused: ["b"] } },
  { rule: "one ended session fails everything", answers: [500, LIST, 401, LIST], result: { status: "failed", error: { status: 401 } } },
  { rule: "with no answer at all the first failure counts", answers: [403, 500, 500, 500], result: { status: "failed", error: { status: 403 } } },
  { rule: "a gym without branches fails nothing", answers: [], result: { status: "ok", today: [], prior: [], refused: [] } },
])("$rule", ({ answers, result }) => expect(settle(...answers)).toMatchObject(result));
