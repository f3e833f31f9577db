/*
 * Holds what a call gave back against the contract, and throws with the path of the procedure when
 * the two differ. Answers are checked by schema and then for surplus fields, refusals by their
 * reason. The test client runs these checks on its calls, so a test need not ask for them.
 */
import { isContractProcedure } from "@orpc/contract";
import type { GenericSchema } from "valibot";
import { readFailure } from "@/api/read-failure";
import { contract } from "@/contracts/contract";
import { COMMON_REFUSALS } from "@/contracts/fields/refusals";

/** Fails when an answer is not what its procedure declares, also when it tells more than that. */
export function expectDeclaredAnswer(path: readonly string[], answer: unknown): void {
  const schema = declarationOf(path).outputSchema as GenericSchema;
  const result = schema["~standard"].validate(answer);
  if (result instanceof Promise) throw new Error("Answers are checked without waiting.");
  // A schema may accept an answer and just drop the fields it does not know, so what it kept is
  // compared with what came.
  const faults = result.issues
    ? result.issues.map((issue) => `${issue.path?.map((part) => String(typeof part === "object" ? part.key : part)).join(".")}: ${issue.message}`)
    : undeclaredFields(answer, result.value);
  if (faults.length > 0) throw new Error(`The answer of ${path.join(".")} is not as declared:\n${faults.slice(0, 10).join("\n")}`);
}

/** Fails when a refusal gives a reason that neither its procedure declares nor any may give. Sentences are for people alone. */
export function expectDeclaredRefusal(path: readonly string[], error: unknown): void {
  const { status, reason } = readFailure(error);
  // Not checked: failures without a status, a missing sign-in, faults of the server, and
  // sentences.
  if (status === null || status === 401 || status >= 500 || isSentence(reason)) return;
  const { refuses } = declarationOf(path).meta as { refuses: readonly string[] };
  const declared = [...COMMON_REFUSALS, ...refuses];
  if (!declared.includes(reason)) throw new Error(`${path.join(".")} does not declare that it refuses with "${reason}".`);
}

/**
 * A capital first and a full stop last: "Please sign in." is a sentence, "branch not found" is a
 * reason.
 */
const isSentence = (reason: string) => /^[A-Z].*\.$/.test(reason);

function declarationOf(path: readonly string[]) {
  let node: unknown = contract;
  for (const key of path) node = (node as Record<string, unknown>)[key];
  if (!isContractProcedure(node)) throw new Error(`${path.join(".")} is not declared.`);
  return node["~orpc"];
}

function undeclaredFields(answer: unknown, declared: unknown, place = ""): string[] {
  // Goes down where both sides are objects, lists included. For { a: { b: 1, c: 2 } } of which {
  // a: { b: 1 } } was kept, it gives "a.c: not declared".
  if (typeof answer !== "object" || answer === null || typeof declared !== "object" || declared === null) return [];
  return Object.entries(answer).flatMap(([field, value]) => {
    const here = place ? `${place}.${field}` : field;
    // A field that is undefined counts as absent.
    if (value === undefined) return [];
    return field in declared ? undeclaredFields(value, (declared as Record<string, unknown>)[field], here) : [`${here}: not declared`];
  });
}
