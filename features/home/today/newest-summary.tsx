import { createContext, type ReactNode, use, useCallback, useMemo, useRef, useState } from "react";
import type { HomeSummary } from "./derive-local-home-summary";

type NewestSummary = {
  /** The gym's figures as the server gave them last, whichever part of the tab asked. */
  newest: HomeSummary | null;
  /** Lets the other parts have the answer, too. */
  share: <Summary extends HomeSummary>(ask: () => Promise<Summary>) => Promise<Summary>;
};

const NewestSummaryContext = createContext<NewestSummary>({ newest: null, share: (ask) => ask() });

export const useNewestSummary = () => use(NewestSummaryContext);

/** Parts of one gym's tab read the figures at different moments; within it a figure still reads the same everywhere. */
export function NewestSummaryProvider({ children }: { children: ReactNode }) {
  const [newest, setNewest] = useState<HomeSummary | null>(null);
  const asked = useRef(0);
  const answered = useRef(0);
  const share = useCallback<NewestSummary["share"]>(async (ask) => {
    asked.current += 1;
    const turn = asked.current;
    const summary = await ask();
    // An answer may be overtaken by that of a later question.
    if (turn > answered.current) {
      answered.current = turn;
      setNewest(summary);
    }
    return summary;
  }, []);
  return <NewestSummaryContext value={useMemo(() => ({ newest, share }), [newest, share])}>{children}</NewestSummaryContext>;
}
