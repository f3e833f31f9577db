import { readApiOutcome } from "@/data/local/api-outcome";

/** Never fails. */
export const readOutcome = readApiOutcome;

/** The server refused the session, or the right to this gym. */
export function isAccessDenied(error: unknown): boolean {
  if (typeof error !== "object" || error === null) return false;
  const { code, status } = error as { code?: unknown; status?: unknown };
  return code === "UNAUTHORIZED" || code === "FORBIDDEN" || status === 401 || status === 403;
}
