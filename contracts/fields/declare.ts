import { type AnySchema, ContractProcedure, type Schema } from "@orpc/contract";
import type { GenericSchema } from "valibot";

type ProcedureMethod = "GET" | "POST" | "PUT" | "PATCH" | "DELETE";

/** The codes that a refused call carries; a call without an answer carries neither code nor status. */
export const SERVER_ERROR_STATUS = {
  UNAUTHORIZED: 401,
  FORBIDDEN: 403,
  NOT_FOUND: 404,
  CONFLICT: 409,
  BAD_REQUEST: 400,
  TOO_MANY_REQUESTS: 429,
  INTERNAL_SERVER_ERROR: 500,
  SERVICE_UNAVAILABLE: 503,
  TIMEOUT: 504,
} as const;

type Declaration<Output extends GenericSchema, Reason extends string> = {
  method: ProcedureMethod;
  /**
   * Said of a call that is no GET and yet changes nothing that anybody else shows. All others count as saves, after which whatever
   * is shown is read again: a live read that counts as one would read itself again without end.
   */
  changesNothingShown?: boolean;
  /** The plain-HTTP route, relative to the server's API root. */
  path: `/${string}`;
  summary?: string;
  successStatus?: 200 | 201 | 202;
  output: Output;
  /** Why it may be refused, besides `COMMON_REFUSALS` and whole sentences; the phone tells the reasons apart by these very words. */
  refuses?: readonly Reason[];
};

type Declared<Input extends AnySchema, Output extends GenericSchema, Reason extends string> = ContractProcedure<
  Input,
  Output,
  Record<never, never>,
  { refuses: readonly Reason[]; changesNothingShown: boolean }
>;

/** Declares one procedure of the server: its route, the records that it takes (if any) and gives, and why it refuses. */
export function declare<Output extends GenericSchema, Reason extends string = never>(
  declaration: Declaration<Output, Reason> & { input?: undefined },
): Declared<Schema<unknown, unknown>, Output, Reason>;
export function declare<Input extends GenericSchema, Output extends GenericSchema, Reason extends string = never>(
  declaration: Declaration<Output, Reason> & { input: Input },
): Declared<Input, Output, Reason>;
export function declare({
  input,
  output,
  refuses = [],
  changesNothingShown = false,
  ...route
}: Declaration<GenericSchema, string> & { input?: GenericSchema }) {
  return new ContractProcedure({
    route,
    inputSchema: input,
    outputSchema: output,
    errorMap: {},
    meta: { refuses, changesNothingShown },
  });
}
