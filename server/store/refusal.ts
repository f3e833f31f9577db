import { ORPCError } from "@orpc/client";
import type { AccountRefusal } from "@/contracts/account/refusals";
import type { AttendanceRefusal } from "@/contracts/attendance/refusals";
import type { ServiceRefusal } from "@/contracts/fields/refusals";
import type { GymRefusal } from "@/contracts/gym/refusals";
import type { MembersRefusal } from "@/contracts/members/refusals";
import type { MessagesRefusal } from "@/contracts/messages/refusals";
import type { PaymentsRefusal } from "@/contracts/payments/refusals";
import type { TeamRefusal } from "@/contracts/team/refusals";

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

/** What the phone must know by its words is listed in the contracts; any other reason is a sentence for people. */
export type RefusalReason =
  AccountRefusal | AttendanceRefusal | GymRefusal | MembersRefusal | MessagesRefusal | PaymentsRefusal | ServiceRefusal | TeamRefusal | `${string}.`;

/**
 * Ends the call with a refusal: 400 for wrong values, 403 for a missing right, 404 for unknown ids, 409 for changed state,
 * duplicates and stale fences. Everything that the call has written so far is undone.
 */
export function refuse(status: Exclude<RefusalStatus, 401 | 405>, reason: RefusalReason, message?: string): never {
  throw new Refusal(status, reason, message);
}
