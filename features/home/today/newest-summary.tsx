import { createContext, type ReactNode, use, useCallback, useMemo, useRef, useState } from "react";
import type { HomeSummary } from "./derive-local-home-summary";

type NewestSummary = {
  /** The gym's figures as the server gave them last, whichever part of the tab asked. */
  newest: HomeSummary | null;
  /** Lets the other parts have the answer, too. */
  share: (ask: () => Promise<HomeSummary>) => Promise<HomeSummary>;
};

const NewestSummaryContext = createContext<NewestSummary>({ newest: null, share: (ask) => ask() });

export const useNewestSummary = () => use(NewestSummaryContext);

/** What makes one part read again makes the others do so, too. */
const SAME_MOMENT_MS = 100;

/** Parts of one gym's tab read the figures at different moments; within it a figure still reads the same everywhere. */
export function NewestSummaryProvider({ children }: { children: ReactNode }) {
  const [newest, setNewest] = useState<HomeSummary | null>(null);
  const open = useRef<{ askedAt: number; answer: Promise<HomeSummary> } | null>(null);
  const newestAskedAt = useRef(0);
  const share = useCallback<NewestSummary["share"]>((ask) => {
    const askedAt = performance.now();
    if (open.current && askedAt - open.current.askedAt < SAME_MOMENT_MS) return open.current.answer;
    const question = { askedAt, answer: ask() };
    open.current = question;
    const end = (summary?: HomeSummary) => {
      if (open.current === question) open.current = null;
      // An answer may be overtaken by that of a later question.
      if (!summary || askedAt < newestAskedAt.current) return;
      newestAskedAt.current = askedAt;
      setNewest(summary);
    };
    question.answer.then(end, () => end());
    return question.answer;
  }, []);
  return <NewestSummaryContext value={useMemo(() => ({ newest, share }), [newest, share])}>{children}</NewestSummaryContext>;
}
