import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { failed, type SaveStatus } from "@/data/saves/send-attempt";

/** Why nothing can be changed about a member who waits on this phone: the server has yet to hear of them. Null for all others. */
export function notSentYet(memberId: string): SaveStatus | null {
  return isLocalOptimisticId(memberId) ? failed("This new member waits on this phone to be sent. Try again once they are.") : null;
}
