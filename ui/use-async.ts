import { useCallback, useEffect, useMemo, useRef, useState } from "react";

type AsyncResult<Data> = { status: "loading" } | { status: "ready"; data: Data } | { status: "error"; message: string };

/** `reload` is the same function for the life of the hook. */
export type AsyncState<Data> = AsyncResult<Data> & { reload: () => void };

const LOADING = { status: "loading" } as const;

/**
 * One read of a screen. It runs when the screen opens, when an element of `keys` is another one, and on `reload`, which
 * keeps ready data on screen meanwhile. A new `load` alone starts nothing. Only the newest run counts.
 */
export function useAsync<Data>(load: () => Promise<Data>, keys: readonly unknown[]): AsyncState<Data> {
  const [currentKeys, setCurrentKeys] = useState(keys);
  const [result, setResult] = useState<AsyncResult<Data>>(LOADING);
  const [reloads, setReloads] = useState(0);
  const reloadRequested = useRef(false);

  // Done while drawing, so that the answer for the old keys is never taken for that of the new ones.
  const keysChanged = keys.length !== currentKeys.length || keys.some((key, index) => !Object.is(key, currentKeys[index]));
  if (keysChanged) {
    setCurrentKeys(keys);
    setResult(LOADING);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the keys and a reload start a run, never a new load function.
  useEffect(() => {
    let newest = true;
    const settle = (outcome: AsyncResult<Data>) => {
      if (newest) setResult(outcome);
    };
    const isReload = reloadRequested.current;
    reloadRequested.current = false;
    setResult((previous) => (isReload && previous.status === "ready" ? previous : LOADING));
    void run(load).then(settle);
    return () => {
      newest = false;
    };
  }, [currentKeys, reloads]);

  const reload = useCallback(() => {
    reloadRequested.current = true;
    setReloads((count) => count + 1);
  }, []);

  const current = keysChanged ? LOADING : result;
  return useMemo(() => ({ ...current, reload }), [current, reload]);
}

async function run<Data>(load: () => Promise<Data>): Promise<AsyncResult<Data>> {
  try {
    return { status: "ready", data: await load() };
  } catch (error) {
    return { status: "error", message: error instanceof Error ? error.message : "Something went wrong." };
  }
}
