import { isNewerVisit } from "@/data/local/newer-visit";
import type { LocalVisit } from "@/data/local/readers";
import { isLocalOptimisticId, outboxIdOf } from "@/data/outbox/local-rows";

export const SHOWN_VISITS = 10;

/**
 * The server's visits, and what this phone knows beyond them: an arrival that waits here, and whatever became of a visit after the
 * server had been asked. Whoever missed it would enter it again. Both lists, and what comes of them, have the newest first.
 */
export function joinVisits(ofServer: readonly LocalVisit[], ofPhone: readonly LocalVisit[]): LocalVisit[] {
  const known = new Set(ofServer.map(visitKey));
  const copies = new Map(ofPhone.map((visit) => [visitKey(visit), visit]));
  const listedSince = ofServer.length < SHOWN_VISITS ? "" : ofServer.at(-1)!.arrivedAt;
  const isUnlisted = (visit: LocalVisit) => !known.has(visitKey(visit)) && (isLocalOptimisticId(visit.id) || visit.arrivedAt > listedSince);
  const listed = ofServer.map((visit) => {
    const copy = copies.get(visitKey(visit));
    return copy && isNewerVisit(copy, visit) ? copy : visit;
  });
  return [...ofPhone.filter(isUnlisted), ...listed].sort((a, b) => (a.arrivedAt < b.arrivedAt ? 1 : a.arrivedAt > b.arrivedAt ? -1 : 0));
}

/** Names a visit for as long as it is shown: the server has it under the key by which it waited here, but gives it another id. */
export function visitKey({ id, requestKey }: LocalVisit): string {
  return requestKey ?? (isLocalOptimisticId(id) ? outboxIdOf(id) : id);
}
