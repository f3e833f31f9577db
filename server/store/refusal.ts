import { ORPCError } from "@orpc/client";

const CODES = {
  400: "BAD_REQUEST",
  401: "UNAUTHORIZED",
  403: "FORBIDDEN",
  404: "NOT_FOUND",
  405: "METHOD_NOT_SUPPORTED",
  409: "CONFLICT",
  429: "TOO_MANY_REQUESTS",
} as const;

export type RefusalStatus = keyof typeof CODES;

/** A refused call. The reason is read by callers word for word; the message is shown by some screens. */
export class Refusal extends ORPCError<string, { error: string }> {
  constructor(status: RefusalStatus, reason: string, message = reason) {
    super(CODES[status], { status, message: message.slice(0, 299), data: { error: reason } });
  }
}

/**
 * Ends the call with a refusal: 400 for wrong values, 403 for a missing right, 404 for unknown ids, 409 for changed state,
 * duplicates and stale fences. Everything that the call has written so far is undone.
 */
export function refuse(status: Exclude<RefusalStatus, 401 | 405>, reason: string, message?: string): never {
  throw new Refusal(status, reason, message);
}
