import { errorStatus } from "./error-status";

export type ApiFailureKind = "unavailable" | "unauthorized" | "forbidden" | "server";

export type ApiOutcome<Data> = { ok: true; data: Data } | { ok: false; kind: ApiFailureKind };

/** Runs one server call and gives its data or the kind of its failure; it never fails itself. */
export async function readApiOutcome<Data>(call: () => Promise<Data>): Promise<ApiOutcome<Data>> {
  try {
    return { ok: true, data: await call() };
  } catch (error) {
    return { ok: false, kind: classifyApiError(error) };
  }
}

export function classifyApiError(error: unknown): ApiFailureKind {
  const status = errorStatus(error);
  if (status === null || status === 0) return "unavailable";
  if (status === 401) return "unauthorized";
  return status === 403 ? "forbidden" : "server";
}

/** Whether no answer came from the server at all. */
export function isNetworkError(error: unknown): boolean {
  return classifyApiError(error) === "unavailable";
}
