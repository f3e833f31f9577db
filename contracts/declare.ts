import { oc } from "@orpc/contract";
import type { GenericSchema } from "valibot";

export type ProcedureMethod = "GET" | "POST" | "PUT" | "PATCH" | "DELETE";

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

export type ServerErrorCode = keyof typeof SERVER_ERROR_STATUS;

export type ServerError = {
  code: ServerErrorCode;
  status: number;
  message: string;
  data?: { error?: string; [detail: string]: unknown };
};

type Declaration<Input extends GenericSchema | undefined, Output extends GenericSchema> = {
  method: ProcedureMethod;
  /** The plain-HTTP route, relative to the server's API root. */
  path: `/${string}`;
  summary?: string;
  successStatus?: 200 | 201 | 202;
  /** Left out where the procedure takes nothing. */
  input?: Input;
  output: Output;
};

/** Declares one procedure of the server: its route and the records that it takes and gives. */
export function declare<Output extends GenericSchema>(declaration: Declaration<undefined, Output>): ReturnType<typeof withoutInput<Output>>;
export function declare<Input extends GenericSchema, Output extends GenericSchema>(
  declaration: Declaration<Input, Output> & { input: Input },
): ReturnType<typeof withInput<Input, Output>>;
export function declare(declaration: Declaration<GenericSchema | undefined, GenericSchema>) {
  return declaration.input ? withInput(declaration, declaration.input) : withoutInput(declaration);
}

function withoutInput<Output extends GenericSchema>(declaration: Declaration<undefined, Output> | Declaration<GenericSchema | undefined, Output>) {
  return oc.route(routeOf(declaration)).output(declaration.output);
}

function withInput<Input extends GenericSchema, Output extends GenericSchema>(
  declaration: Declaration<Input, Output> | Declaration<GenericSchema | undefined, Output>,
  input: Input,
) {
  return oc.route(routeOf(declaration)).input(input).output(declaration.output);
}

function routeOf({ method, path, summary, successStatus }: Omit<Declaration<undefined, GenericSchema>, "input" | "output">) {
  return { method, path, summary, successStatus };
}
