import { useRef, useState } from "react";
import { countSaved, isMissing, LONGEST_READ_MS } from "@/api/saves";
import { type NewestRun, useNewestRun } from "./newest-run";
import { useAnsweredAgain, useOutdated } from "./use-outdated";

export type LiveRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result;
  /** There was no answer: it is asked for again until there is one. */
  isNoAnswer: (result: Result) => boolean;
  /** After a failure it is read again only once somebody else was answered. */
  onlyFollows?: boolean;
};

type LiveRun<Result> = Omit<NewestRun<Result>, "reread"> & {
  /** The newest run got no answer: what is there is from before, and this phone's copy may know more. */
  isUnanswered: boolean;
  /** Staff have saved something since the last answer, and it can't be read again, or not soon: what is shown may lack it. */
  lacksSave: boolean;
};

/**
 * A live read whose outcomes have a form of their own. By itself it reads again, unseen, whenever the data may be out of date (see
 * `useOutdated`), and until it is answered. Without an answer that takes nothing away: the last facts help more than none, and with
 * them would go whatever staff have open there.
 */
export function useLiveRun<Result extends { status: string }>(
  run: (isNewest: () => boolean) => Promise<Result | null>,
  keys: readonly unknown[],
  loading: Result,
  { known, isNoAnswer, onlyFollows }: LiveRunOptions<Result>,
): LiveRun<Result> {
  const [isUnanswered, setIsUnanswered] = useState(false);
  const [lacksSave, setLacksSave] = useState(false);
  /** How many of staff's saves, wherever they were made, the last answer can know of. Before the first one nothing is shown. */
  const shown = useRef(Infinity);
  const read = async (isNewest: () => boolean) => {
    const made = countSaved();
    const outcome = await run(isNewest);
    if (!outcome) return null;
    const isLost = isNoAnswer(outcome);
    if (!isLost) shown.current = made;
    if (isNewest()) {
      setIsUnanswered(isLost);
      // An answer from before the save leaves it at what was said.
      setLacksSave((isSaid) => (isLost || isSaid) && isMissing(shown.current));
    }
    return outcome;
  };
  const { reread, ...newest } = useNewestRun(read, keys, loading, { known, saysNothing: isNoAnswer });
  useOutdated((since) => {
    const timer = setTimeout(() => setLacksSave(isMissing(shown.current)), LONGEST_READ_MS);
    return reread(since).finally(() => clearTimeout(timer));
  });
  useAnsweredAgain(
    async () => {
      const outcome = await reread();
      return outcome !== null && !isNoAnswer(outcome);
    },
    isUnanswered,
    onlyFollows,
  );
  return { ...newest, isUnanswered, lacksSave };
}
