import { use, useCallback, useEffect, useRef, useState } from "react";
import { isSomethingEntered, ScreenEntries } from "@/ui/forms/screen-entries";

export type NewestRun<Result> = {
  result: Result;
  /** True while a run that `reload` asked for is under way. */
  refreshing: boolean;
  /**
   * Somebody asked for it: a ready result stays until its outcome, which replaces it whatever it is; but for one that says nothing while
   * something is entered on the screen, which would go with it.
   */
  reload: () => void;
  /**
   * What is shown may be out of date. Nobody sees this run, and it never overtakes one under way, which may have been answered
   * too early: one more follows. What was begun since then is new enough. Gives the outcome of the last of them, and null when the
   * section has gone or nothing had to be read.
   */
  reread: (since?: number) => Promise<Result | null>;
  /** Takes over what is known of it from elsewhere, as from the answer of a save. */
  amend: (change: (result: Result) => Result) => void;
};

type NewestRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result | undefined;
  /** A reread with such an outcome leaves the ready result standing that is there. */
  saysNothing?: (outcome: Result, held: Result) => boolean;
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
  const entries = use(ScreenEntries);
  const [ordered, setOrdered] = useState<{ keys: readonly unknown[]; cause: Cause }>({ keys, cause: "keys" });
  const [result, setResult] = useState(known);
  const [refreshing, setRefreshing] = useState(false);
  /** From the order on, which a slow phone carries out later. */
  const isRunning = useRef(false);
  const isOutdated = useRef(false);
  /** By the monotonic clock. */
  const begunAt = useRef(0);
  const isAmended = useRef(false);
  const waiting = useRef<((outcome: Result | null) => void)[]>([]);

  // Done while drawing, so that data of the old keys is never seen under the new ones.
  const keysChanged = !sameElements(ordered.keys, keys);
  if (keysChanged) {
    setOrdered({ keys, cause: "keys" });
    setResult(known);
    setRefreshing(false);
  }

  const begin = useCallback((cause: Cause) => {
    isRunning.current = true;
    setOrdered((last) => ({ keys: last.keys, cause }));
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the keys, a reload and a reread start a run, never a new function.
  useEffect(() => {
    let newest = true;
    const { cause } = ordered;
    isRunning.current = true;
    isOutdated.current = false;
    begunAt.current = performance.now();
    isAmended.current = false;
    setRefreshing(cause === "reload");
    if (cause === "reload") setResult((previous) => (previous.status === "ready" ? previous : loading));
    void run(() => newest).then((outcome) => {
      if (!newest || !outcome) return;
      setRefreshing(false);
      const isFromBefore = isAmended.current && isOutdated.current;
      const isQuiet = cause === "reread" || (cause === "reload" && isSomethingEntered(entries));
      const isUnheard = (held: Result) => isQuiet && held.status === "ready" && saysNothing?.(outcome, held);
      setResult((held) => (isFromBefore || isUnheard(held) ? held : outcome));
      if (isOutdated.current) return begin("reread");
      isRunning.current = false;
      for (const resolve of waiting.current.splice(0)) resolve(outcome);
    });
    return () => {
      newest = false;
    };
  }, [ordered]);

  // Whoever waits for a section that has gone waits for nothing.
  useEffect(
    () => () => {
      for (const resolve of waiting.current.splice(0)) resolve(null);
    },
    [],
  );

  const reload = useCallback(() => begin("reload"), [begin]);
  const reread = useCallback(
    (since = Infinity) => {
      const isNewEnough = begunAt.current >= since;
      if (isNewEnough && !isRunning.current) return Promise.resolve(null);
      const end = new Promise<Result | null>((resolve) => waiting.current.push(resolve));
      if (!isRunning.current) begin("reread");
      else if (!isNewEnough) isOutdated.current = true;
      return end;
    },
    [begin],
  );

  const amend = useCallback((change: (held: Result) => Result) => {
    isAmended.current = true;
    setResult(change);
  }, []);

  return { result: keysChanged ? known : result, refreshing, reload, reread, amend };
}

function sameElements(before: readonly unknown[], after: readonly unknown[]): boolean {
  return before.length === after.length && before.every((element, index) => Object.is(element, after[index]));
}
