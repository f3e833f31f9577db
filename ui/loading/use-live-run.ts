import { useRef } from "react";
import { type NewestRun, useNewestRun } from "./newest-run";
import { useOutdated } from "./use-outdated";

type LiveRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result;
  /** There was no answer: what was read before stays, and is read again once the network answers. */
  isNoAnswer: (result: Result) => boolean;
};

/**
 * A live read whose outcomes have a form of their own. By itself it reads again, unseen, whenever the data may be out of date (see
 * `useOutdated`). Then ready data stays unless the server refuses it: nobody has asked, and the last facts help more than none.
 */
export function useLiveRun<Result extends { status: string }>(
  run: (isNewest: () => boolean) => Promise<Result | null>,
  keys: readonly unknown[],
  loading: Result,
  { known, isNoAnswer }: LiveRunOptions<Result>,
): Omit<NewestRun<Result>, "reread"> {
  const isUnanswered = useRef(false);
  /** Somebody else got an answer while this read was under way, which its own failure comes too late to hear of. */
  const isAnswered = useRef(false);
  const read = async (isNewest: () => boolean) => {
    isAnswered.current = false;
    const outcome = await run(isNewest);
    if (!outcome) return null;
    isUnanswered.current = isNoAnswer(outcome);
    if (isUnanswered.current && isAnswered.current) void reread();
    return outcome;
  };
  const { reread, ...newest } = useNewestRun(read, keys, loading, { known, saysNothing: isNoAnswer });
  useOutdated(reread, () => {
    isAnswered.current = true;
    if (isUnanswered.current) void reread();
  });
  return newest;
}
