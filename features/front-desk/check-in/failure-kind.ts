import { type FailureKind, readFailure } from "@/api/read-failure";

/** "unavailable" alone leaves open whether the call took effect; the others are definite answers. */
export type CheckInFailureKind = "unauthorized" | "forbidden" | "conflict" | "bad-request" | "not-found" | "rate-limited" | "unavailable";

export type CheckInRefusal = Exclude<CheckInFailureKind, "unavailable">;

const KINDS: Record<FailureKind, CheckInFailureKind> = {
  unauthorized: "unauthorized",
  forbidden: "forbidden",
  conflict: "conflict",
  invalid: "bad-request",
  "not-found": "not-found",
  "too-many": "rate-limited",
  "no-answer": "unavailable",
  server: "unavailable",
};

export function failureKind(error: unknown): CheckInFailureKind {
  return KINDS[readFailure(error).kind];
}

/** Null when the call may have taken effect. */
export function refusalKind(error: unknown): CheckInRefusal | null {
  const kind = failureKind(error);
  return kind === "unavailable" ? null : kind;
}
