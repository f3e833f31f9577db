/*
 * Lets code in the server call a procedure by its path in the contract and get the answer at once,
 * without a promise. Reading a property goes one step down the contract and the offered procedures
 * together; at a declared procedure this ends in a function. Calling it hands the input to
 * `answerCall`.
 */
import type { AnyContractProcedure, ContractProcedure, InferSchemaInput } from "@orpc/contract";
import { isContractProcedure } from "@orpc/contract";
import { type Contract, contract } from "@/contracts/contract";
import { answerCall } from "./answer-call";
import type { GymCall } from "./call";
import { isProcedure, type ProcedureTree } from "./family";

/** The procedures as somebody of the staff calls them, without request keys. */
export type StaffCalls = Calls<Contract>;

type Calls<Node> =
  Node extends ContractProcedure<infer Input, infer Output, infer _Errors, infer _Meta>
    ? (input: WithoutKey<InferSchemaInput<Input>>) => InferSchemaInput<Output>
    : { readonly [Key in keyof Node]: Calls<Node[Key]> };

type WithoutKey<Input> = Input extends object ? Omit<Input, "requestKey" | "idempotencyKey"> : Input;

/** Calls from within the server. Rights and input are checked like those of every call, but no answer is remembered. */
export function staffCalls(call: GymCall, offered: ProcedureTree): StaffCalls {
  return callsBelow(call, { declared: contract, offered, path: [] }) as StaffCalls;
}

type Place = { declared: object; offered: ProcedureTree | undefined; path: readonly string[] };

function callsBelow(call: GymCall, { declared, offered, path }: Place): unknown {
  if (isContractProcedure(declared)) return (input: object) => answer(call, { declared, offered, path }, input);
  const below = (key: string): Place => ({
    declared: (declared as Record<string, object>)[key] as object,
    offered: isProcedure(offered) ? undefined : offered?.[key],
    path: [...path, key],
  });
  // Steps are made as they are read, so a procedure that is not offered fails only when it is
  // called.
  return new Proxy({}, { get: (_, key) => callsBelow(call, below(String(key))) });
}

function answer(call: GymCall, { declared, offered, path }: Place & { declared: AnyContractProcedure }, input: object): unknown {
  if (!isProcedure(offered)) throw new Error(`${path.join(".")} is not offered.`);
  const { key, ...procedure } = offered;
  // The key's rule was taken off above, so nothing is remembered, but the input still has a field
  // for it, which gets a random value here.
  const keyed = key ? { [key.field]: crypto.randomUUID(), ...input } : input;
  return answerCall({ path: path.join("."), declaration: declared, procedure, call, input: keyed });
}
