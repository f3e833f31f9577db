import { useRef, useState } from "react";
import { type NewestRun, useNewestRun } from "./newest-run";
import { useOutdated } from "./use-outdated";

type LiveRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result;
  /** There was no answer: what was read before stays, and is read again once the network answers. */
  isNoAnswer: (result: Result) => boolean;
};

type LiveRun<Result> = Omit<NewestRun<Result>, "reread"> & {
  /** The newest run got no answer: what is there is from before, and this phone's copy may know more. */
  isUnanswered: boolean;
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
): LiveRun<Result> {
  const [isUnanswered, setIsUnanswered] = useState(false);
  /** The same ahead of the drawing. */
  const wasUnanswered = useRef(false);
  /** Somebody else got an answer while this read was under way, which its own failure comes too late to hear of. */
  const isAnswered = useRef(false);
  const read = async (isNewest: () => boolean) => {
    isAnswered.current = false;
    const outcome = await run(isNewest);
    if (!outcome) return null;
    wasUnanswered.current = isNoAnswer(outcome);
    if (isNewest()) setIsUnanswered(wasUnanswered.current);
    if (wasUnanswered.current && isAnswered.current) void reread();
    return outcome;
  };
  const { reread, ...newest } = useNewestRun(read, keys, loading, { known, saysNothing: isNoAnswer });
  useOutdated(reread, () => {
    isAnswered.current = true;
    if (wasUnanswered.current) void reread();
  });
  return { ...newest, isUnanswered };
}
