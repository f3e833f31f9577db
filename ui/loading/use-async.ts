import { useMemo } from "react";
import { useNewestRun } from "./newest-run";
import { useAnsweredAgain } from "./use-outdated";

type AsyncResult<Data> = { status: "loading" } | { status: "ready"; data: Data } | { status: "error"; message: string };

/** `reload` is the same function for the life of the hook. */
export type AsyncState<Data> = AsyncResult<Data> & { reload: () => void };

const LOADING = { status: "loading" } as const;

/**
 * One read, for each set of `keys` and on `reload`, which keeps ready data on screen meanwhile. It never repeats by itself: it is for
 * the phone's copy, and for what is told once.
 */
export function useAsync<Data>(load: () => Promise<Data>, keys: readonly unknown[]): AsyncState<Data> {
  const { result, reload } = useNewestRun<AsyncResult<Data>>(() => read(load), keys, LOADING);
  return useMemo(() => ({ ...result, reload }), [result, reload]);
}

/**
 * The same for what staff can't go on without, such as a gate or the facts that a form starts with: as long as there is no answer, and
 * only then, it is asked for again, unseen. What is `known` already stands until the answer.
 */
export function useAnswer<Data>(
  load: () => Promise<Data>,
  keys: readonly unknown[],
  isUnanswered: (data: Data) => boolean,
  known?: Data | null,
): AsyncState<Data> {
  const lacksAnswer = (outcome: AsyncResult<Data>) => outcome.status === "error" || (outcome.status === "ready" && isUnanswered(outcome.data));
  const { result, reload, reread } = useNewestRun<AsyncResult<Data>>(() => read(load), keys, LOADING, {
    known: known == null ? undefined : { status: "ready", data: known },
    saysNothing: (outcome, held) => lacksAnswer(outcome) && !lacksAnswer(held),
  });
  const readAgain = async () => {
    const outcome = await reread();
    return outcome !== null && !lacksAnswer(outcome);
  };
  useAnsweredAgain(readAgain, lacksAnswer(result));
  return useMemo(() => ({ ...result, reload }), [result, reload]);
}

async function read<Data>(load: () => Promise<Data>): Promise<AsyncResult<Data>> {
  try {
    return { status: "ready", data: await load() };
  } catch (error) {
    return { status: "error", message: error instanceof Error ? error.message : "Something went wrong." };
  }
}
