import type { ApiFailureKind } from "@/api/api-outcome";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { keptCopy } from "@/data/outbox/outbox";
import type { KeptState } from "@/data/outbox/outbox-item";
import type { MemberPanelContext } from "./member-record";

type Facts = Pick<MemberPanelContext, "memberId" | "online"> & {
  isLive: boolean;
  failure: ApiFailureKind | null;
  /** Of a member who was added on this phone. */
  kept: KeptState;
};

/** Where the record comes from, when that is not the server. While the server's is only awaited nothing is said, or the text would flash up. */
export function recordNotes({ memberId, online, isLive, failure, kept }: Facts): string[] {
  return [
    online && !isLive && (failure === "unavailable" || failure === "server") ? "Offline copy. Saves below stay on this phone until it is online." : "",
    online ? "" : "Offline. Every save below stays on this phone until online.",
    isLocalOptimisticId(memberId) ? keptCopy(kept, WAITING_COPY) : "",
  ].filter(Boolean);
}

const WAITING_COPY = "Saved on this phone · will send when online. The member number is assigned when it is sent, unless one was typed.";
