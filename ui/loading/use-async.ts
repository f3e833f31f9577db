import { useMemo } from "react";
import { useNewestRun } from "./newest-run";

type AsyncResult<Data> = { status: "loading" } | { status: "ready"; data: Data } | { status: "error"; message: string };

/** `reload` is the same function for the life of the hook. */
export type AsyncState<Data> = AsyncResult<Data> & { reload: () => void };

const LOADING = { status: "loading" } as const;

/**
 * One read, for each set of `keys` and on `reload`, which keeps ready data on screen meanwhile. It never repeats by itself: it is for
 * gates, for what a form starts with and for the phone's copy. What is `known` already stands until the answer.
 */
export function useAsync<Data>(load: () => Promise<Data>, keys: readonly unknown[], known?: Data | null): AsyncState<Data> {
  const { result, reload } = useNewestRun<AsyncResult<Data>>(() => read(load), keys, LOADING, {
    known: known == null ? undefined : { status: "ready", data: known },
  });
  return useMemo(() => ({ ...result, reload }), [result, reload]);
}

async function read<Data>(load: () => Promise<Data>): Promise<AsyncResult<Data>> {
  try {
    return { status: "ready", data: await load() };
  } catch (error) {
    return { status: "error", message: error instanceof Error ? error.message : "Something went wrong." };
  }
}
