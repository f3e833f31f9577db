import { isRefusedAs, type RefusalCode, readFailure } from "@/api/read-failure";

/** "unavailable" alone leaves open whether the call took effect; the others are definite answers. */
export type CheckInFailureKind = "unauthorized" | "forbidden" | "conflict" | "bad-request" | "not-found" | "rate-limited" | "unavailable";

export type CheckInRefusal = Exclude<CheckInFailureKind, "unavailable">;

const KINDS: readonly [kind: CheckInFailureKind, refusal: RefusalCode][] = [
  ["unauthorized", "UNAUTHORIZED"],
  ["forbidden", "FORBIDDEN"],
  ["conflict", "CONFLICT"],
  ["bad-request", "BAD_REQUEST"],
  ["not-found", "NOT_FOUND"],
  ["rate-limited", "TOO_MANY_REQUESTS"],
];

/** The first row that fits counts. */
export function failureKind(error: unknown): CheckInFailureKind {
  const failure = readFailure(error);
  return KINDS.find(([, refusal]) => isRefusedAs(refusal, failure))?.[0] ?? "unavailable";
}

/** Null when the call may have taken effect. */
export function refusalKind(error: unknown): CheckInRefusal | null {
  const kind = failureKind(error);
  return kind === "unavailable" ? null : kind;
}
