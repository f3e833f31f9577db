import { useState } from "react";
import type { OnlineQueryState } from "@/ui/loading/online-query";

/** What was read last stands in while the network is away; a refusal takes it off the screen. */
export function useLastGood<Data>({ status, data }: OnlineQueryState<Data>): Data | null {
  const [last, setLast] = useState(data);
  if (data !== null && data !== last) setLast(data);
  if (status === "session-expired" || status === "no-access") return null;
  return data ?? last;
}
