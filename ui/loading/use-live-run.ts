import { useCallback, useEffect, useRef, useState } from "react";
import { countSaved } from "@/api/saves";
import { isSomethingEntered } from "@/ui/forms/screen-entries";
import { isSheetOpen, subscribeSheetsClosed } from "@/ui/sheets/open-sheets";
import { useLatest } from "./latest";
import { type NewestRun, useNewestRun } from "./newest-run";
import { useAnsweredAgain, useOutdated } from "./use-outdated";

export type LiveRunOptions<Result> = {
  /** Stands in place of `loading` until the first outcome. */
  known?: Result;
  /** There was no answer: it is asked for again until there is one. */
  isNoAnswer: (result: Result) => boolean;
  /**
   * Old data goes once staff have saved something that it can't show, as they would take that for lost. With this it stays even then:
   * for a screen that itself says how old the data is, or shows the save from this phone's copy, and for what no save of theirs changes
   * but those whose answer it takes over.
   */
  staysAfterSaves?: boolean;
  /** After a failure it is read again only once somebody else was answered. */
  onlyFollows?: boolean;
};

type LiveRun<Result> = Omit<NewestRun<Result>, "reread" | "isRunning"> & {
  /** The newest run got no answer: what is there is from before, and this phone's copy may know more. */
  isUnanswered: boolean;
  /** Staff have saved something since the last answer, and it can't be read again: what is shown lacks it, or has gone for it. */
  lacksSave: boolean;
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
  const [lacksSave, setLacksSave] = useState(false);
  /** How many of staff's saves, wherever they were made, the last answer can know of; null before the first one. */
  const shown = useRef<number | null>(null);
  const lost = useRef<Result | null>(null);
  const isBehind = () => shown.current !== null && countSaved() > shown.current;
  const read = async (isNewest: () => boolean) => {
    const made = countSaved();
    const outcome = await run(isNewest);
    if (!outcome) return null;
    const isLost = isNoAnswer(outcome);
    if (!isLost) shown.current = made;
    if (isNewest()) {
      lost.current = isLost ? outcome : null;
      setIsUnanswered(isLost);
      setLacksSave(isLost && isBehind());
    }
    return outcome;
  };
  // With the old rows would go a sheet that stands above them, or what is being entered among them: they stay until that has ended.
  const mayGo = () => !staysAfterSaves && isBehind() && !isSheetOpen() && !isSomethingEntered();
  const {
    reread,
    isRunning,
    amend: amendResult,
    ...newest
  } = useNewestRun(read, keys, loading, { known, saysNothing: (outcome) => isNoAnswer(outcome) && !mayGo() });
  const goLate = useLatest(() => {
    const outcome = lost.current;
    if (outcome && !isRunning() && mayGo()) amendResult((held) => (held.status === "ready" ? outcome : held));
  });
  useEffect(() => subscribeSheetsClosed(() => goLate.current()), [goLate]);
  useOutdated(reread);
  useAnsweredAgain(
    async () => {
      const outcome = await reread();
      return outcome !== null && !isNoAnswer(outcome);
    },
    isUnanswered,
    onlyFollows,
  );
  const amend = useCallback(
    (change: (held: Result) => Result) => {
      // It shows one save more.
      if (shown.current !== null) shown.current = Math.min(shown.current + 1, countSaved());
      amendResult(change);
    },
    [amendResult],
  );
  return { ...newest, amend, isUnanswered, lacksSave };
}
