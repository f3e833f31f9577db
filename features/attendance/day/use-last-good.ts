import { useLastKnown } from "@/ui/loading/last-known";
import type { OnlineQueryState } from "@/ui/loading/online-query";

/** What was read last stands in while the network is away; a refusal takes it off the screen. */
export function useLastGood<Data>({ status, data }: OnlineQueryState<Data>): Data | null {
  return useLastKnown(data, status !== "session-expired" && status !== "no-access");
}
