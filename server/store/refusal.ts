import { ORPCError } from "@orpc/client";
import type { ProcedureRefusal } from "@/contracts/contract";

const CODES = {
  400: "BAD_REQUEST",
  401: "UNAUTHORIZED",
  403: "FORBIDDEN",
  404: "NOT_FOUND",
  405: "METHOD_NOT_SUPPORTED",
  409: "CONFLICT",
  429: "TOO_MANY_REQUESTS",
} as const;

type RefusalStatus = keyof typeof CODES;

/** A refused call. The reason is read by callers word for word; the message is shown by some screens. */
export class Refusal extends ORPCError<string, { error: string }> {
  constructor(status: RefusalStatus, reason: string, message = reason) {
    super(CODES[status], { status, message: message.slice(0, 299), data: { error: reason } });
  }
}

/** What a procedure may say is listed where it is declared; these come from outside of them. Any other reason is a sentence for people. */
export type RefusalReason =
  | ProcedureRefusal
  | "no code was sent there"
  | "no family records online payments"
  | "no invitation waits for this address"
  | "only the gym's owner may do this"
  | "records of this kind are secret"
  | "the application's origin header is missing"
  | "the body is no JSON"
  | "they work in this gym already"
  | "this account never worked in the sample gym"
  | "this procedure is not offered"
  | "too many invitations were sent; try again later"
  | "unknown address"
  | "unknown control"
  | "unknown procedure"
  | "your role may not invite this role"
  | `${string}.`;

/**
 * Ends the call with a refusal: 400 for wrong values and for what can't be done now, 403 for a missing right, 404 for unknown ids,
 * 409 for a repeated or outdated request. Of money refused with 409 staff are told that it is on record already, and so don't enter
 * it again. Everything that the call has written so far is undone.
 */
export function refuse(status: Exclude<RefusalStatus, 401 | 405>, reason: RefusalReason, message?: string): never {
  throw new Refusal(status, reason, message);
}
