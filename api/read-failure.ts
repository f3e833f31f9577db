import { fieldsOf, textOf } from "./fields-of";

/** What a failed call means. Only after "no-answer" and "server" may it have taken effect; all others are the server's refusals. */
export type FailureKind = "no-answer" | "unauthorized" | "forbidden" | "not-found" | "conflict" | "invalid" | "too-many" | "server";

/** What a failed call says about itself, whatever was thrown. A lost connection has neither status nor code. */
export type Failure<Reason extends string = string> = {
  kind: FailureKind;
  status: number | null;
  code: string;
  /** The server's own words for a refusal; empty where it gave none. */
  reason: Reason | "";
  message: string;
};

/**
 * The one place that looks into a failure; an area adds its sentences and its reasons. Name the refusals that the area tells apart
 * (`RefusalOf<"path">`), and a misspelt one does not compile.
 */
export function readFailure<Reason extends string = string>(error: unknown): Failure<Reason> {
  const { status: first, statusCode, code, data, message } = fieldsOf(error);
  const status = [first, statusCode].find((value): value is number => Number.isInteger(value)) ?? null;
  return {
    kind: kindOf(status, textOf(code)),
    status,
    code: textOf(code),
    reason: textOf(fieldsOf(data).error) as Reason | "",
    message: textOf(message),
  };
}

/** Nothing was learnt: a fault of the server's, and its limit on requests, pass as a lost connection does. */
export function isUnanswered(error: unknown): boolean {
  const { kind } = readFailure(error);
  return kind === "no-answer" || kind === "server" || kind === "too-many";
}

const REFUSALS: readonly [status: number, code: string, kind: FailureKind][] = [
  [400, "BAD_REQUEST", "invalid"],
  [401, "UNAUTHORIZED", "unauthorized"],
  [403, "FORBIDDEN", "forbidden"],
  [404, "NOT_FOUND", "not-found"],
  [409, "CONFLICT", "conflict"],
  [429, "TOO_MANY_REQUESTS", "too-many"],
];

/** The server's refusals bring both, and the sign-in service's status decides, since it has codes of its own. */
function kindOf(status: number | null, code: string): FailureKind {
  const refusal = REFUSALS.find(([ofStatus, ofCode]) => (status ? status === ofStatus : code === ofCode));
  if (refusal) return refusal[2];
  if (!status) return "no-answer";
  return status >= 400 && status < 500 && status !== 408 ? "invalid" : "server";
}
