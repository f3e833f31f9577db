import type { AnyContractProcedure } from "@orpc/contract";
import { UUID_PATTERN } from "@/contracts/fields/typed-texts";
import { refuse } from "@/server/store/refusal";
import type { AccountCall, GymCall } from "./call";
import type { AnyProcedure } from "./family";
import { inputFault } from "./input-fault";
import { refuseFutureMoney } from "./money-times";
import { onceByKey } from "./request-keys";

type AnsweredCall = {
  path: string;
  declaration: AnyContractProcedure;
  procedure: AnyProcedure;
  call: AccountCall | GymCall;
  input: unknown;
};

/** From here on the session and the gym are settled. The order of the checks is a promise: the phone relies on it. */
export function answerCall({ path, declaration, procedure, call, input }: AnsweredCall): unknown {
  const checked = checkInput(declaration, input) as never;
  const permit = () => {
    if (procedure.allow && !procedure.allow(call as never, checked)) refuse(403, "you do not have the right to do this");
    if ("gym" in call) refuseFutureMoney(call, checked ?? {});
  };
  const run = () => procedure.run(call as never, checked);
  if (procedure.key) return onceByKey(procedure.key, { path, call: call as never, input: checked, permit, run });
  permit();
  return run();
}

function checkInput(declaration: AnyContractProcedure, input: unknown): unknown {
  const schema = declaration["~orpc"].inputSchema;
  if (!schema) return undefined;
  const result = schema["~standard"].validate(input);
  if (result instanceof Promise) throw new Error("Input records are checked without waiting.");
  if (result.issues) throw inputFault(result.issues);
  return tidied(result.value);
}

/** Stored ids are in lower case, and some records let others pass. A field that is undefined counts as left out. */
function tidied(value: unknown, isId = false): unknown {
  if (typeof value === "string") return isId && UUID_PATTERN.test(value) ? value.toLowerCase() : value;
  if (Array.isArray(value)) return value.map((entry) => tidied(entry, isId));
  if (typeof value !== "object" || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value;
  const given = Object.entries(value).filter(([, entry]) => entry !== undefined);
  return Object.fromEntries(given.map(([field, entry]) => [field, tidied(entry, /^id$|Ids?$/.test(field))]));
}
