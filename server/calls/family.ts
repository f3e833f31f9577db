import type { AnyContractProcedure, ContractProcedure, InferSchemaInput, InferSchemaOutput } from "@orpc/contract";
import type { Contract } from "@/contracts/contract";
import type { AccountCall, GymCall } from "./call";
import type { KeyRule } from "./request-keys";

/**
 * How one procedure is answered. The server has checked the session, the gym and the input; then come, in this order:
 * `key` for whoever was answered under it before, `allow` (403), `key` for anybody else, `run` in one transaction.
 */
export type Procedure<Call, Input, Output> = {
  /** Whether the caller's role may do this at all. Rights that depend on a record's branch are checked in `run`. */
  allow?: (call: Call, input: Input) => boolean;
  /** For writes that carry a request key. */
  key?: KeyRule<Input, Output, Call>;
  /** Reads and writes the records and gives the answer. It never waits, so two calls never run at the same time. */
  run: (call: Call, input: Input) => Output;
};

type Procedures<Node, Call> =
  Node extends ContractProcedure<infer Input, infer Output, infer _Errors, infer _Meta>
    ? Procedure<Call, InferSchemaOutput<Input>, InferSchemaInput<Output>>
    : { [Key in keyof Node]?: Procedures<Node[Key], Call> };

type AccountKey = "me" | "onboarding" | "onboardingOwner";

export type AnyProcedure = Procedure<never, unknown, unknown>;
export type ProcedureTree = AnyProcedure | { [key: string]: ProcedureTree | undefined };
export type Family = { key: keyof Contract; procedures: ProcedureTree; forAccounts: boolean };

/** The server's side of one root key of the contract. Declared procedures that are left out answer 404. */
export function family<Key extends Exclude<keyof Contract, AccountKey>>(key: Key, procedures: Procedures<Contract[Key], GymCall>): Family {
  return { key, procedures: procedures as ProcedureTree, forAccounts: false };
}

/** One of the procedures that are called without a gym. */
export function accountProcedure<Key extends AccountKey>(key: Key, procedure: Procedures<Contract[Key], AccountCall>): Family {
  return { key, procedures: procedure as ProcedureTree, forAccounts: true };
}

export function isProcedure(node: ProcedureTree | AnyContractProcedure | undefined): node is AnyProcedure {
  return typeof node === "object" && "run" in node && typeof node.run === "function";
}
