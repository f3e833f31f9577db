import { useLastKnown } from "@/ui/loading/last-known";
import type { AmendableQuery } from "@/ui/loading/online-query";

/**
 * A list behind an open sheet stays as it was read last while nobody answers: with it would go the sheet, and what is typed there. What
 * keeps the list away shows once the sheet is closed.
 */
export function useBehindSheet<Data>(query: AmendableQuery<Data>, hasSheet: boolean): AmendableQuery<Data> {
  const known = useLastKnown(query.data, hasSheet && (query.status === "server" || query.status === "offline"));
  return query.data === null && known !== null ? { ...query, status: "ready", data: known } : query;
}
