import { useIsFocused } from "expo-router";
import { useEffect, useSyncExternalStore } from "react";
import { isInForeground, subscribeForeground } from "@/platform/device/application-state";
import { useLatest } from "@/ui/loading/latest";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

export const LIVE_POLL_MS = 15_000;

export function shouldPoll({ enabled, focused, appActive }: { enabled: boolean; focused: boolean; appActive: boolean }): boolean {
  return enabled && focused && appActive;
}

/**
 * A live read that runs again at a fixed interval while its screen is in front. A failed one is left to whoever asks for it
 * again, and one that is still under way is not overtaken: over a slow network none would ever arrive.
 */
export function usePolledOnlineQuery<Data>(
  load: () => Promise<Data> | Data,
  keys: readonly unknown[],
  { enabled, pollMs = LIVE_POLL_MS }: { enabled: boolean; pollMs?: number },
): OnlineQueryState<Data> {
  const query = useOnlineQuery(load, keys, { onlyFollows: true });
  const latest = useLatest(query);
  const isPolling = shouldPoll({ enabled, focused: useIsFocused(), appActive: useSyncExternalStore(subscribeForeground, isInForeground) });
  useEffect(() => {
    if (!isPolling) return;
    const timer = setInterval(() => {
      const { status, refreshing, reload } = latest.current;
      if (status === "ready" && !refreshing) reload();
    }, pollMs);
    return () => clearInterval(timer);
  }, [isPolling, pollMs, latest]);
  return query;
}
