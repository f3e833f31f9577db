import { useCallback, useEffect, useRef, useState } from "react";

export type NewestRun<Result> = {
  result: Result;
  /** True while a run that `reload` asked for is under way. */
  refreshing: boolean;
  /** Somebody asked for it: a ready result stays until its outcome, which replaces it whatever it is. */
  reload: () => void;
  /**
   * What is shown may be out of date. Nobody sees this run, and it never overtakes one under way, which may have been answered
   * too early: one more follows. Gives the outcome of the last of them, and null when the section has gone.
   */
  reread: () => Promise<Result | null>;
  /** Takes over what is known of it from elsewhere, as from the answer of a save. */
  amend: (change: (result: Result) => Result) => void;
};

type NewestRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result | undefined;
  /** A reread with such an outcome leaves a ready result standing. */
  saysNothing?: (result: Result) => boolean;
};

type Cause = "keys" | "reload" | "reread";

/**
 * Runs a read when the section is first shown, when an element of `keys` is another one, on `reload` and on `reread`, which are the
 * same functions for the life of the hook. A new `run` alone starts nothing. Only the newest run counts; `loading` stands until it
 * has ended, and a run that finds itself overtaken may end with null.
 */
export function useNewestRun<Result extends { status: string }>(
  run: (isNewest: () => boolean) => Promise<Result | null>,
  keys: readonly unknown[],
  loading: Result,
  { known = loading, saysNothing }: NewestRunOptions<Result> = {},
): NewestRun<Result> {
  const [currentKeys, setCurrentKeys] = useState(keys);
  const [result, setResult] = useState(known);
  const [refreshing, setRefreshing] = useState(false);
  const [runs, setRuns] = useState(0);
  const cause = useRef<Cause>("keys");
  const isRunning = useRef(false);
  const isOutdated = useRef(false);
  const isAmended = useRef(false);
  const waiting = useRef<((outcome: Result | null) => void)[]>([]);

  // Done while drawing, so that data of the old keys is never seen under the new ones.
  const keysChanged = !sameElements(currentKeys, keys);
  if (keysChanged) {
    setCurrentKeys(keys);
    setResult(known);
    setRefreshing(false);
  }

  const begin = useCallback((wanted: Cause) => {
    cause.current = wanted;
    setRuns((count) => count + 1);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the keys, a reload and a reread start a run, never a new function.
  useEffect(() => {
    let newest = true;
    const ofRun = cause.current;
    cause.current = "keys";
    isRunning.current = true;
    isOutdated.current = false;
    isAmended.current = false;
    setRefreshing(ofRun === "reload");
    if (ofRun === "reload") setResult((previous) => (previous.status === "ready" ? previous : loading));
    void run(() => newest).then((outcome) => {
      if (!newest || !outcome) return;
      setRefreshing(false);
      const isFromBefore = isAmended.current && isOutdated.current;
      setResult((previous) => (isFromBefore || (ofRun === "reread" && previous.status === "ready" && saysNothing?.(outcome)) ? previous : outcome));
      isRunning.current = false;
      if (isOutdated.current) return begin("reread");
      for (const resolve of waiting.current.splice(0)) resolve(outcome);
    });
    return () => {
      newest = false;
    };
  }, [currentKeys, runs]);

  // Whoever waits for a section that has gone waits for nothing.
  useEffect(
    () => () => {
      for (const resolve of waiting.current.splice(0)) resolve(null);
    },
    [],
  );

  const reload = useCallback(() => begin("reload"), [begin]);
  const reread = useCallback(() => {
    const end = new Promise<Result | null>((resolve) => waiting.current.push(resolve));
    if (isRunning.current) isOutdated.current = true;
    else {
      isRunning.current = true;
      begin("reread");
    }
    return end;
  }, [begin]);

  const amend = useCallback((change: (held: Result) => Result) => {
    isAmended.current = true;
    setResult(change);
  }, []);

  return { result: keysChanged ? known : result, refreshing, reload, reread, amend };
}

function sameElements(before: readonly unknown[], after: readonly unknown[]): boolean {
  return before.length === after.length && before.every((element, index) => Object.is(element, after[index]));
}
