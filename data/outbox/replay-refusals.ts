import type { Failure } from "@/api/read-failure";
import type { OutboxKind } from "./outbox-item";

/** The sentences that tell staff why a save was not sent, or what the server said to it. */

export const UNSENDABLE = {
  checkIn: {
    member:
      "The member for this check-in is no longer queued on this phone (it was sent and cleared, or it still needs attention). Discard this save and record again, or resolve the new member first and retry.",
    incomplete: "This check-in is missing its branch or assignment. Discard it and record again.",
  },
  missedVisit: {
    member: "The member for this missed visit still needs attention. Resolve the new member first, then retry.",
    incomplete: "This missed visit is missing its details. Discard it and record again.",
  },
  checkOut: {
    member: "The member for this check-out still needs attention. Resolve it first, then retry.",
    visitGone:
      "The check-in for this check-out is no longer queued on this phone (it was sent and cleared, or discarded), so it was not sent. Record the visit again, then check out.",
    visitRefused: "The visit for this check-out still needs attention. Resolve it first, then retry.",
    incomplete: "This check-out is missing its visit. Discard it and check out again.",
    anotherDay:
      "This check-out was saved offline for a visit from another day, so it was not sent. Check the visit list and check out again if it is still open.",
  },
  addMember: { incomplete: "This member is missing its name. Discard it and add the member again." },
  cashReport: {
    member: "The member for this cash report still needs attention. Resolve the new member first, then retry.",
    incomplete: "This cash report is missing its amount or branch. Discard it and record again.",
  },
};

const REFUSED: Record<OutboxKind, string> = {
  checkIn: "The server refused this check-in.",
  checkOut: "The server refused this check-out.",
  missedVisit: "The server refused this missed visit.",
  addMember: "The server refused this new member (the number may be taken).",
  cashReport: "The server refused this cash report.",
};

const REWORDED = new Map([
  ["staff assignment changed", "Your staff role changed since this was saved. Discard it and record again if needed."],
  ["arrival must not be in the future", "This phone’s clock was ahead when this was saved. Fix the phone’s date and time, then discard and record again."],
]);

const LONGEST_REASON = 300;

export const NOT_ENTITLED_AT_ARRIVAL_COPY = "Not entitled at the tap time — retry after the membership is fixed, or discard.";

/** The server's own reason where it is one readable sentence, else the kind's. */
export function refusalReason(kind: string, { reason: said }: Pick<Failure, "reason">): string {
  const reason = said.trim();
  if (reason && reason.length <= LONGEST_REASON) return REWORDED.get(reason.toLowerCase()) ?? reason;
  return Object.hasOwn(REFUSED, kind) ? REFUSED[kind as OutboxKind] : "The server refused this change.";
}

/** Whether a stored refusal is about the membership at the time of the tap, which an owner can still put right. */
export function isEntitlementAtArrivalRefusal(text: unknown): boolean {
  return typeof text === "string" && /entitlement|not active at arrival|not entitled at arrival/i.test(text);
}
