import type { ApiFailureKind, ApiOutcome } from "@/api/api-outcome";
import { useLiveRun } from "./use-live-run";

type Answer<Data> = { status: "loading" } | { status: "ready"; data: Data } | { status: "failed"; kind: ApiFailureKind };

export type LiveAnswer<Data> = {
  answer: Answer<Data>;
  /** The last read got no answer, whatever still stands there: this phone's copy may know more by now. */
  isUnanswered: boolean;
  reload: () => void;
};

const LOADING = { status: "loading" } as const;

/** A live read for which this phone's copy can stand in, so that a failure has to say which one it was. It reads again by itself, as `useOnlineQuery` does. */
export function useLiveAnswer<Data>(ask: () => Promise<ApiOutcome<Data>>, keys: readonly unknown[], known?: Data | null): LiveAnswer<Data> {
  const read = async (): Promise<Answer<Data>> => {
    const outcome = await ask();
    return outcome.ok ? { status: "ready", data: outcome.data } : { status: "failed", kind: outcome.kind };
  };
  const { result, isUnanswered, reload } = useLiveRun<Answer<Data>>(read, keys, LOADING, {
    known: known == null ? undefined : { status: "ready", data: known },
    isNoAnswer,
  });
  return { answer: result, isUnanswered, reload };
}

/** Nobody answered, or only with a fault; a refusal is an answer. */
export function isNoAnswer(answer: Answer<unknown>): boolean {
  return answer.status === "failed" && (answer.kind === "unavailable" || answer.kind === "server");
}
