import { useCallback, useEffect, useRef, useState } from "react";

type NewestRun<Result> = {
  result: Result;
  /** True while a run that `reload` asked for is under way. */
  refreshing: boolean;
  /** The same function for the life of the hook. */
  reload: () => void;
};

/**
 * Runs a read when the section is first shown, when an element of `keys` is another one, and on `reload`, which keeps a
 * ready result on screen meanwhile. A new `run` alone starts nothing. Only the newest run counts; `loading` stands until it
 * has ended, and a run that finds itself overtaken may end with null.
 */
export function useNewestRun<Result extends { status: string }>(
  run: (isNewest: () => boolean) => Promise<Result | null>,
  keys: readonly unknown[],
  loading: Result,
): NewestRun<Result> {
  const [currentKeys, setCurrentKeys] = useState(keys);
  const [result, setResult] = useState(loading);
  const [refreshing, setRefreshing] = useState(false);
  const [reloads, setReloads] = useState(0);
  const reloadRequested = useRef(false);

  // Done while drawing, so that data of the old keys is never seen under the new ones.
  const keysChanged = !sameElements(currentKeys, keys);
  if (keysChanged) {
    setCurrentKeys(keys);
    setResult(loading);
    setRefreshing(false);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the keys and a reload start a run, never a new function.
  useEffect(() => {
    let newest = true;
    const isReload = reloadRequested.current;
    reloadRequested.current = false;
    setRefreshing(isReload);
    setResult((previous) => (isReload && previous.status === "ready" ? previous : loading));
    void run(() => newest).then((outcome) => {
      if (!newest || !outcome) return;
      setRefreshing(false);
      setResult(outcome);
    });
    return () => {
      newest = false;
    };
  }, [currentKeys, reloads]);

  const reload = useCallback(() => {
    reloadRequested.current = true;
    setReloads((count) => count + 1);
  }, []);

  return { result: keysChanged ? loading : result, refreshing, reload };
}

function sameElements(before: readonly unknown[], after: readonly unknown[]): boolean {
  return before.length === after.length && before.every((element, index) => Object.is(element, after[index]));
}
