import { fieldsOf, textOf } from "./fields-of";
/** What a failed call says about itself, whatever was thrown. A lost connection has neither status nor code. */
export type Failure<Reason extends string = string> = {
  status: number | null;
  code: string;
  /** The server's own words for a refusal; empty where it gave none. */
  reason: Reason | "";
  message: string;
};

/**
 * The one place that looks into a failure; each area judges by its own table what the answer means there. Name the refusals that
 * the area tells apart (`contracts/<area>/refusals`), and a misspelt one does not compile.
 */
export function readFailure<Reason extends string = string>(error: unknown): Failure<Reason> {
  const { status, statusCode, code, data, message } = fieldsOf(error);
  return {
    status: [status, statusCode].find((value): value is number => Number.isInteger(value)) ?? null,
    code: textOf(code),
    reason: textOf(fieldsOf(data).error) as Reason | "",
    message: textOf(message),
  };
}

const REFUSALS = { BAD_REQUEST: 400, UNAUTHORIZED: 401, FORBIDDEN: 403, NOT_FOUND: 404, CONFLICT: 409, TOO_MANY_REQUESTS: 429 };

export type RefusalCode = keyof typeof REFUSALS;

/** Whether the server has refused the call in this way, be it told by the code or by the status alone. */
export function isRefusedAs(refusal: RefusalCode, { code, status }: Pick<Failure, "code" | "status">): boolean {
  return code === refusal || status === REFUSALS[refusal];
}
