import type { LocalVisit } from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";

export const SHOWN_VISITS = 10;

/**
 * The server's visits, and what this phone knows beyond them: an arrival or a check-out that waits here, or was sent after the server had
 * been asked. Whoever missed it would enter it again. Both lists, and what comes of them, have the newest first.
 */
export function joinVisits(ofServer: readonly LocalVisit[], ofPhone: readonly LocalVisit[]): LocalVisit[] {
  const known = new Set(ofServer.map(visitKey));
  const ended = new Map(ofPhone.filter(({ checkedOutAt }) => checkedOutAt).map((visit) => [visitKey(visit), visit]));
  const listedSince = ofServer.length < SHOWN_VISITS ? "" : ofServer.at(-1)!.arrivedAt;
  const isUnlisted = (visit: LocalVisit) => !known.has(visitKey(visit)) && (isLocalOptimisticId(visit.id) || visit.arrivedAt > listedSince);
  const listed = ofServer.map((visit) => {
    const end = ended.get(visitKey(visit));
    // A correction of which this phone has yet to hear may have opened it again.
    const isReopened = visit.latestCorrectionId && visit.latestCorrectionId !== end?.latestCorrectionId;
    return visit.checkedOutAt || isReopened ? visit : (end ?? visit);
  });
  return [...ofPhone.filter(isUnlisted), ...listed].sort((a, b) => (a.arrivedAt < b.arrivedAt ? 1 : a.arrivedAt > b.arrivedAt ? -1 : 0));
}

/** Names a visit for as long as it is shown: the server has it under the key by which it waited here, but gives it another id. */
export function visitKey({ id, requestKey }: LocalVisit): string {
  return requestKey ?? (isLocalOptimisticId(id) ? outboxIdOf(id) : id);
}
