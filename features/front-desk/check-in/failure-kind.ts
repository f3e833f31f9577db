import { readFailure } from "@/api/read-failure";

/** "unavailable" alone leaves open whether the call took effect; the others are definite answers. */
export type CheckInFailureKind = "unauthorized" | "forbidden" | "conflict" | "bad-request" | "not-found" | "rate-limited" | "unavailable";

export type CheckInRefusal = Exclude<CheckInFailureKind, "unavailable">;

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
  const { code, status } = readFailure(error);
  return KINDS.find(([, itsCode, itsStatus]) => code === itsCode || status === itsStatus)?.[0] ?? "unavailable";
}

/** Null when the call may have taken effect. */
export function refusalKind(error: unknown): CheckInRefusal | null {
  const kind = failureKind(error);
  return kind === "unavailable" ? null : kind;
}
