import { useMemo, useRef } from "react";
import { classifyApiError } from "@/api/api-outcome";
import { readNetworkState } from "@/platform/network/network-state";
import { useNewestRun } from "./newest-run";
import { useOutdated } from "./use-outdated";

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
 * One live read of a screen section, for each set of `keys` and on `reload`, which keeps ready data on screen meanwhile.
 *
 * "loading" → "ready" | "offline" | "session-expired" | "no-access" | "server"; any failure drops the data.
 *
 * By itself it reads again, unseen, whenever the data may be out of date (see `useOutdated`). Then the data stays unless the server
 * refuses it: nobody has asked, and the last facts help more than none.
 */
export function useOnlineQuery<Data>(load: () => Promise<Data> | Data, keys: readonly unknown[]): OnlineQueryState<Data> {
  const isUnanswered = useRef(false);
  const read = async (isNewest: () => boolean) => {
    const outcome = await readLive(load, isNewest);
    if (outcome) isUnanswered.current = isNoAnswer(outcome);
    return outcome;
  };
  const { result, refreshing, reload, reread } = useNewestRun<Query<Data>>(read, keys, LOADING, { saysNothing: isNoAnswer });
  useOutdated(reread, () => isUnanswered.current);
  return useMemo(() => ({ ...result, refreshing, reload }), [result, refreshing, reload]);
}

const isNoAnswer = ({ status }: { status: string }): boolean => status === "offline" || status === "server";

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
