import { readFailure } from "./read-failure";

export type ApiFailureKind = "unavailable" | "unauthorized" | "forbidden" | "server";

export type ApiOutcome<Data> = { ok: true; data: Data } | { ok: false; kind: ApiFailureKind };

/** Nobody answered, or only with a fault; a refusal is an answer. */
export function isUnanswered(outcome: ApiOutcome<unknown> | null): boolean {
  return outcome?.ok === false && (outcome.kind === "unavailable" || outcome.kind === "server");
}

/** Runs one server call and gives its data or the kind of its failure; it never fails itself. */
export async function readApiOutcome<Data>(call: () => Promise<Data>): Promise<ApiOutcome<Data>> {
  try {
    return { ok: true, data: await call() };
  } catch (error) {
    return { ok: false, kind: classifyApiError(error) };
  }
}

/** For a read: any refusal that is not about the session or a right is a fault of the server's. */
export function classifyApiError(error: unknown): ApiFailureKind {
  const { kind } = readFailure(error);
  if (kind === "no-answer") return "unavailable";
  return kind === "unauthorized" || kind === "forbidden" ? kind : "server";
}

/** Whether no answer came from the server at all. */
export function isNetworkError(error: unknown): boolean {
  return classifyApiError(error) === "unavailable";
}
