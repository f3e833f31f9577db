import { useCallback, useRef, useState } from "react";
import { tellOfHeldSaves } from "@/api/held-saves";

let worksUnderWay = 0;
tellOfHeldSaves(() => worksUnderWay > 0);

/**
 * One work at a time: a second tap does nothing until the first work has ended. The guard holds from the tap on, before
 * anything is drawn anew. A work that fails by surprise frees the button and goes on as an unhandled failure. What is saved goes
 * through `useSave`, which also tells how it ended.
 */
export function useOneAtATime(): { busy: boolean; run: (work: () => Promise<unknown>) => void } {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const run = useCallback((work: () => Promise<unknown>) => {
    if (running.current) return;
    running.current = true;
    worksUnderWay += 1;
    setBusy(true);
    // Also a work that fails before it gives a promise must not lock the button.
    void Promise.resolve()
      .then(work)
      .finally(() => {
        running.current = false;
        worksUnderWay -= 1;
        setBusy(false);
      });
  }, []);
  return { busy, run };
}
