/** "unavailable" alone leaves open whether the call took effect; the others are definite answers. */
export type CheckInFailureKind = "unauthorized" | "forbidden" | "conflict" | "bad-request" | "not-found" | "rate-limited" | "unavailable";

const KINDS: readonly [kind: CheckInFailureKind, code: string, status: number][] = [
  ["unauthorized", "UNAUTHORIZED", 401],
  ["forbidden", "FORBIDDEN", 403],
  ["conflict", "CONFLICT", 409],
  ["bad-request", "BAD_REQUEST", 400],
  ["not-found", "NOT_FOUND", 404],
  ["rate-limited", "TOO_MANY_REQUESTS", 429],
];

/** The first row that fits by code or by status counts. */
export function failureKind(error: unknown): CheckInFailureKind {
  if (typeof error !== "object" || error === null) return "unavailable";
  const facts = error as { code?: unknown; status?: unknown; statusCode?: unknown };
  const status = facts.status ?? facts.statusCode;
  return KINDS.find(([, code, itsStatus]) => facts.code === code || status === itsStatus)?.[0] ?? "unavailable";
}
