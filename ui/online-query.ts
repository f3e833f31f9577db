import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import { classifyApiError } from "@/data/local/api-outcome";
import { readNetworkState } from "@/platform/network-state";

export type OnlineFailureKind = "offline" | "session-expired" | "no-access" | "server";

type Query<Data> = { status: "ready"; data: Data } | { status: "loading" | OnlineFailureKind; data: null };

export type OnlineQueryState<Data> = Query<Data> & {
  /** True while a run that `reload` asked for is under way. */
  refreshing: boolean;
  /** The same function for the life of the hook. */
  reload: () => void;
};

const LOADING = { status: "loading", data: null } as const;

/**
 * One live read of a screen section. It runs when the section is first shown, when an element of `keys` changes, and on
 * `reload`, which keeps ready data on screen meanwhile. A new `load` alone starts nothing. Only the newest run counts.
 *
 * "loading" → "ready" | "offline" | "session-expired" | "no-access" | "server"; any failure drops the data.
 */
export function useOnlineQuery<Data>(load: () => Promise<Data> | Data, keys: readonly unknown[]): OnlineQueryState<Data> {
  const [currentKeys, setCurrentKeys] = useState(keys);
  const [query, setQuery] = useState<Query<Data>>(LOADING);
  const [refreshing, setRefreshing] = useState(false);
  const [reloads, setReloads] = useState(0);
  const reloadRequested = useRef(false);

  // Done while drawing, so that data of the old keys is never seen under the new ones.
  const keysChanged = !sameElements(currentKeys, keys);
  if (keysChanged) {
    setCurrentKeys(keys);
    setQuery(LOADING);
    setRefreshing(false);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the keys and a reload start a run, never a new load function.
  useEffect(() => {
    let newest = true;
    const isReload = reloadRequested.current;
    reloadRequested.current = false;
    setRefreshing(isReload);
    setQuery((previous) => (isReload && previous.status === "ready" ? previous : LOADING));
    void readLive(load, () => newest).then((outcome) => {
      if (!newest || !outcome) return;
      setRefreshing(false);
      setQuery(outcome);
    });
    return () => {
      newest = false;
    };
  }, [currentKeys, reloads]);

  const reload = useCallback(() => {
    reloadRequested.current = true;
    setReloads((count) => count + 1);
  }, []);

  const current = keysChanged ? LOADING : query;
  return useMemo(() => ({ ...current, refreshing, reload }), [current, refreshing, reload]);
}

/** Without an answer from the server, only a phone that reports a connection puts the blame on the server. */
export function classifyOnlineFailure(error: unknown, connected: boolean | null): OnlineFailureKind {
  switch (classifyApiError(error)) {
    case "unauthorized":
      return "session-expired";
    case "forbidden":
      return "no-access";
    case "server":
      return "server";
    case "unavailable":
      return connected ? "server" : "offline";
  }
}

/** Null when the run was superseded before its load began. */
async function readLive<Data>(load: () => Promise<Data> | Data, isNewest: () => boolean): Promise<Query<Data> | null> {
  const connected = await readConnected();
  if (!isNewest()) return null;
  if (connected === false) return { status: "offline", data: null };
  try {
    return { status: "ready", data: await load() };
  } catch (error) {
    return { status: classifyOnlineFailure(error, await readConnected()), data: null };
  }
}

/** Null when the phone cannot say; a load is then tried. */
async function readConnected(): Promise<boolean | null> {
  try {
    const { connected, internetReachable } = await readNetworkState();
    if (connected === false || internetReachable === false) return false;
    return connected ? true : null;
  } catch {
    return null;
  }
}

function sameElements(before: readonly unknown[], after: readonly unknown[]): boolean {
  return before.length === after.length && before.every((element, index) => Object.is(element, after[index]));
}
