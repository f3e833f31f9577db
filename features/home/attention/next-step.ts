import type { OutboxItem } from "@/data/outbox/outbox-item";
import { isEntitlementAtArrivalRefusal, NOT_ENTITLED_AT_ARRIVAL_COPY } from "@/data/outbox/replay-refusals";

/** What helps where the reason names the cause alone; null where it says so itself, or where nobody knows. */
export function nextStepCopy({ kind, lastError }: Pick<OutboxItem, "kind" | "lastError">): string | null {
  if (kind === "checkIn" && isEntitlementAtArrivalRefusal(lastError)) return NOT_ENTITLED_AT_ARRIVAL_COPY;
  return NEXT_STEPS.find(([cause]) => cause.test(lastError))?.[1] ?? null;
}

/** Whatever is to be entered again is read from the card, so that discarding it comes last. */
const NEXT_STEPS: readonly [cause: RegExp, step: string][] = [
  [/\barchived\b/i, "Retry after the member is restored, or discard."],
  [
    /\binvalid branch\b|\bbranch is (deactivated|not an active branch)/i,
    "Retry after the branch is open again, or record it at another one and then discard this save.",
  ],
  [/\bnumber is already taken\b/i, "Add the member again with another number, then discard this save."],
  [/\bdated in the future\b/i, "Fix the phone’s date and time if they are wrong. Record the payment again with the right date, then discard this save."],
  [/\balready checked out\b|\binvalidated visit\b/i, "Nothing is left to send: discard this save."],
  [/^The check-in for this check-out is no longer queued/, "Then discard this save. If the visit was a mistake, only discard it."],
  [/\bdo not have the right\b/i, "Retry once an owner has given this account the right, or discard."],
  // Its answer may have been lost, and a second visit would count twice.
  [/^This was recorded offline more than 7 days ago\b/, "It may already be recorded — check the member’s visits online before recording again."],
  [/\boutside the 7-day window\b/i, "It is too old to be accepted: discard this save."],
];
