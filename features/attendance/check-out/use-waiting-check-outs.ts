import { useState } from "react";
import type { EndedHere } from "@/data/local/readers";
import { localOptimisticId } from "@/data/outbox/local-rows";
import { ALL_SAVES } from "@/data/outbox/outbox";
import { useOutboxList } from "@/data/outbox/use-outbox";

type Visit = { id: string; requestKey?: string; checkedOutAt: string | null } & EndedHere;

/**
 * Ends the visits whose check-out waits on this phone: whoever was checked out has left, and a second check-out would only be refused. One that
 * was sent counts on until the visits come with another `read`, the answer that they are from.
 */
export function useWaitingCheckOuts(accountId: string | null, businessId: string, read: unknown) {
  const { items } = useOutboxList(accountId, businessId, ALL_SAVES);
  const [last, setLast] = useState({ read, items, saves: items });
  const saves = last.read === read ? [...new Map([...last.saves, ...items].map((save) => [save.id, save])).values()] : items;
  if (last.read !== read || last.items !== items) setLast({ read, items, saves });

  const waiting = saves.filter(({ kind, state }) => kind === "checkOut" && state !== "needsAttention");
  const checkOuts = new Map(waiting.map((save) => [save.payload.visitId, save]));
  return <Listed extends Visit>(visits: readonly Listed[]): Listed[] =>
    visits.map((visit) => {
      const { id, requestKey, checkedOutAt } = visit;
      // The server may have the visit already, while this phone has yet to hear of it.
      const checkOut = checkedOutAt ? null : (checkOuts.get(id) ?? (requestKey && checkOuts.get(localOptimisticId(requestKey))));
      return checkOut ? { ...visit, checkedOutAt: checkOut.occurredAt, isCheckOutWaiting: items.includes(checkOut) } : visit;
    });
}
