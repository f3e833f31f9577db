import { isContractProcedure } from "@orpc/contract";
import type { GenericSchema } from "valibot";
import { contract } from "@/contracts/contract";

/** Fails when an answer is not what its procedure declares, also when it tells more than that. */
export function expectDeclaredAnswer(path: readonly string[], answer: unknown): void {
  let node: unknown = contract;
  for (const key of path) node = (node as Record<string, unknown>)[key];
  if (!isContractProcedure(node)) throw new Error(`${path.join(".")} is not declared.`);
  const schema = node["~orpc"].outputSchema as GenericSchema;
  const result = schema["~standard"].validate(answer);
  if (result instanceof Promise) throw new Error("Answers are checked without waiting.");
  const faults = result.issues
    ? result.issues.map((issue) => `${issue.path?.map((part) => String(typeof part === "object" ? part.key : part)).join(".")}: ${issue.message}`)
    : undeclaredFields(answer, result.value);
  if (faults.length > 0) throw new Error(`The answer of ${path.join(".")} is not as declared:\n${faults.slice(0, 10).join("\n")}`);
}

function undeclaredFields(answer: unknown, declared: unknown, place = ""): string[] {
  if (typeof answer !== "object" || answer === null || typeof declared !== "object" || declared === null) return [];
  return Object.entries(answer).flatMap(([field, value]) => {
    const here = place ? `${place}.${field}` : field;
    if (value === undefined) return [];
    return field in declared ? undeclaredFields(value, (declared as Record<string, unknown>)[field], here) : [`${here}: not declared`];
  });
}
