import { useCallback, useMemo } from "react";
import { classifyApiError } from "@/api/api-outcome";
import { noteShown } from "@/api/saves";
import { readNetworkState } from "@/platform/network/network-state";
import { type LiveRunOptions, useLiveRun } from "./use-live-run";

export type OnlineFailureKind = "offline" | "session-expired" | "no-access" | "server";

type Query<Data> = { status: "ready"; data: Data } | { status: "loading" | OnlineFailureKind; data: null };

export type OnlineQueryState<Data> = Query<Data> & {
  /** True while a run that `reload` asked for is under way. */
  refreshing: boolean;
  /** Staff have saved something since the last answer, and it can't be read again, or not soon: what is shown may lack it. */
  lacksSave?: boolean;
  /** The same function for the life of the hook. */
  reload: () => void;
};

export type AmendableQuery<Data> = OnlineQueryState<Data> & {
  /** Takes over what the answer of a save says, as the data is read again much later over a slow network. The same function for the life of the hook. */
  amend: (change: (data: Data) => Data) => void;
};

const LOADING = { status: "loading", data: null } as const;

/**
 * One live read of a screen section, for each set of `keys` and on `reload`, which keeps ready data on screen meanwhile. What may be
 * out of date it reads again by itself, unseen (see `useLiveRun`).
 *
 * "loading" → "ready" | "offline" | "session-expired" | "no-access" | "server"; any failure drops the data, but that of an unseen read
 * only where the server refuses it.
 */
export function useOnlineQuery<Data>(
  load: () => Promise<Data> | Data,
  keys: readonly unknown[],
  options: Pick<LiveRunOptions<Query<Data>>, "onlyFollows"> = {},
): AmendableQuery<Data> {
  const {
    result,
    refreshing,
    lacksSave,
    reload,
    amend: amendResult,
  } = useLiveRun<Query<Data>>((isNewest) => readLive(load, isNewest), keys, LOADING, { isNoAnswer, ...options });
  const amend = useCallback(
    (change: (data: Data) => Data) => {
      noteShown();
      amendResult((held) => (held.status === "ready" ? { ...held, data: change(held.data) } : held));
    },
    [amendResult],
  );
  return useMemo(() => ({ ...result, refreshing, lacksSave, reload, amend }), [result, refreshing, lacksSave, reload, amend]);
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
