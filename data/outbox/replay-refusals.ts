import type { Failure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { type OutboxKind, offlineKindOf } from "@/data/outbox/kinds/offline-kinds";

const REWORDED = new Map<string, string>([
  ["staff assignment changed", "Your staff role changed since this was saved. Discard it and record again if needed."],
  ["arrival must not be in the future", "This phone’s clock was ahead when this was saved. Fix the phone’s date and time, then discard and record again."],
] satisfies [reason: RefusalOf<"attendanceVisits">, copy: string][]);

const LONGEST_REASON = 300;

export const NOT_ENTITLED_AT_ARRIVAL_COPY = "Not entitled at the tap time — retry after the membership is fixed, or discard.";

/** For whatever was saved for somebody new who was discarded. */
export const MEMBER_DISCARDED_COPY =
  "The new member was discarded, so this can’t be sent. Add them again if you haven’t yet, record this for them, then discard this save.";

/** The server's own reason where it is one readable sentence, else the kind's. */
export function refusalReason(kind: OutboxKind, { reason: said }: Pick<Failure, "reason">): string {
  const reason = said.trim();
  if (reason && reason.length <= LONGEST_REASON) return REWORDED.get(reason.toLowerCase()) ?? reason;
  return offlineKindOf(kind).copy.refused;
}

/** Whether a stored refusal is about the membership at the time of the tap, which an owner can still put right. */
export function isEntitlementAtArrivalRefusal(text: unknown): boolean {
  return typeof text === "string" && /entitlement|not active at arrival|not entitled at arrival/i.test(text);
}
