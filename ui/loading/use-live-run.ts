import { useRef, useState } from "react";
import type { SaveNews } from "@/api/saves";
import { isSomethingEntered } from "@/ui/forms/screen-entries";
import { type NewestRun, useNewestRun } from "./newest-run";
import { useAnsweredAgain, useOutdated } from "./use-outdated";

export type LiveRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result;
  /** There was no answer: it is asked for again until there is one. */
  isNoAnswer: (result: Result) => boolean;
  /**
   * What was read before stays without an answer even where it lacks what staff have just saved: this phone's copy has it, it says so
   * itself, or nobody looks for it there.
   */
  staysAfterSaves?: boolean;
  /** After a failure it is read again only once somebody else was answered. */
  onlyFollows?: boolean;
};

type LiveRun<Result> = Omit<NewestRun<Result>, "reread"> & {
  /** The newest run got no answer: what is there is from before, and this phone's copy may know more. */
  isUnanswered: boolean;
};

/**
 * A live read whose outcomes have a form of their own. By itself it reads again, unseen, whenever the data may be out of date (see
 * `useOutdated`), and until it is answered. Ready data stays meanwhile, as the last facts help more than none, unless the server
 * refuses it or staff would look in vain for what they have just saved, and enter it once more.
 */
export function useLiveRun<Result extends { status: string }>(
  run: (isNewest: () => boolean) => Promise<Result | null>,
  keys: readonly unknown[],
  loading: Result,
  { known, isNoAnswer, staysAfterSaves = false, onlyFollows }: LiveRunOptions<Result>,
): LiveRun<Result> {
  const [isUnanswered, setIsUnanswered] = useState(false);
  const saves = useRef({ made: 0, shown: 0 });
  const read = async (isNewest: () => boolean) => {
    const { made } = saves.current;
    const outcome = await run(isNewest);
    if (!outcome) return null;
    const isLost = isNoAnswer(outcome);
    if (!isLost) saves.current.shown = made;
    if (isNewest()) setIsUnanswered(isLost);
    return outcome;
  };
  // With the old rows would go whatever is being entered among them: they then stay until it is saved or given up.
  const mayGo = () => !staysAfterSaves && saves.current.made > saves.current.shown && !isSomethingEntered();
  const { reread, ...newest } = useNewestRun(read, keys, loading, { known, saysNothing: (outcome) => isNoAnswer(outcome) && !mayGo() });
  useOutdated((news: SaveNews) => {
    if (news === "saved") saves.current.made += 1;
    return reread();
  });
  useAnsweredAgain(
    async () => {
      const outcome = await reread();
      return outcome !== null && !isNoAnswer(outcome);
    },
    isUnanswered,
    onlyFollows,
  );
  return { ...newest, isUnanswered };
}
