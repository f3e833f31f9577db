import { recordKind } from "@/server/store/record-kind";
import { type RefusalReason, refuse } from "@/server/store/refusal";
import type { AccountCall } from "./call";

/**
 * A write with a request key is done once: the same write under the same key gets the first answer, with `replayed` true
 * where the answer has that field. Only successes are remembered; a refused save gets a new decision.
 */
export type KeyRule<Input, Output, Call> = {
  /** The input field that holds the key. A call without a key is simply done. */
  field: keyof Input & string;
  /** Writes of one space share their keys. By default all writes of the family. */
  space?: string;
  /** The reason of the refusal (409) when the key was used for another write. */
  reused?: RefusalReason;
  /**
   * What makes two requests the same write. By default the procedure and its whole input but the key and
   * `expectedAssignmentId`, which a form refreshes before it sends again.
   */
  sameWrite?: (input: Input) => unknown;
  /** What is remembered of the answer: leave out what may be told only once. */
  remember?: (answer: Output) => Output;
  /** Turns the remembered answer into that of a repeated request; it may also refuse. */
  repeat?: (remembered: Output, call: Call) => Output;
};

type UsedKey = {
  id: string;
  write: string;
  answer: unknown;
  usedAt: string;
  /** Who was answered; older records do not say. */
  accountId?: string;
};

const usedKeys = recordKind<UsedKey>("requestKeys");

type KeyedWrite<Input, Output, Call> = {
  path: string;
  call: Call;
  input: Input;
  /** Refuses whoever may not do this. */
  permit: () => void;
  run: () => Output;
};

/**
 * Gives the remembered answer of this write, or does it and remembers. Whoever was answered before hears the same also when the
 * right to it has ended since: a refusal would have them enter it again.
 */
export function onceByKey<Input, Output, Call extends Pick<AccountCall, "records" | "account" | "now">>(
  rule: KeyRule<Input, Output, Call>,
  { path, call, input, permit, run }: KeyedWrite<Input, Output, Call>,
): Output {
  const { records, account, now } = call;
  const key = input[rule.field];
  if (typeof key !== "string") {
    permit();
    return run();
  }
  const id = `${rule.space ?? path.split(".")[0]}/${key}`;
  const write = JSON.stringify(rule.sameWrite ? rule.sameWrite(input) : [path, withoutFields(input, [rule.field, "expectedAssignmentId"])]);
  const used = records.get(usedKeys, id);
  if (used?.write !== write || used.accountId !== account.id) permit();
  if (used) {
    if (used.write !== write) refuse(409, rule.reused ?? "request_key_reused");
    const answer = used.answer as Output;
    if (rule.repeat) return rule.repeat(answer, call);
    return isRecord(answer) && "replayed" in answer ? { ...answer, replayed: true } : answer;
  }
  const answer = run();
  records.put(usedKeys, { id, write, answer: rule.remember ? rule.remember(answer) : answer, usedAt: now, accountId: account.id });
  return answer;
}

/** The fields in one order, so that two phones that write them differently still send the same write. */
function withoutFields(input: unknown, left: readonly string[]): unknown {
  if (Array.isArray(input)) return input.map((entry) => withoutFields(entry, []));
  if (!isRecord(input)) return input;
  const kept = Object.keys(input).filter((field) => !left.includes(field) && input[field] !== undefined);
  return kept.sort().map((field) => [field, withoutFields(input[field], [])]);
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null;
}
