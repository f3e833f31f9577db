import { useCallback, useState } from "react";
import { whenRead } from "@/api/saves";
import { getStaffShift } from "@/api/session-epoch";
import { countSave } from "@/data/saves/saves-under-way";
import { announce } from "@/platform/page/announce";
import { useIsInFront, useIsShown } from "@/platform/page/in-front";
import { useLatest } from "@/ui/loading/latest";
import type { FormHost } from "./attempt-form";
import type { FinanceAttemptRow } from "./finance-attempt-store";
import { tellWhoLeft } from "./shown-forms";
import { classifyWriteError, type FinanceWriteFailure, isAmbiguousWriteFailure, writeFailureCopy } from "./write-failure";

type DirectWrite = {
  pending: boolean;
  /** "ambiguous" when nobody can tell whether it was saved. */
  failure: FinanceWriteFailure | null;
  /** True when the call succeeded; never fails. `rows` name what is sent. The same function for the life of the component. */
  run: (write: () => Promise<unknown>, rows: readonly FinanceAttemptRow[]) => Promise<boolean>;
};

/**
 * A write whose procedure takes no request key: sent once, and never held for a retry. Disable its button while `pending`.
 * `action` names it for whoever has left it by the time it fails; the host hears of a saved one only while it is shown.
 */
export function useDirectWrite(action: string, host: Pick<FormHost, "onChanged">): DirectWrite {
  const [pending, setPending] = useState(false);
  const [failure, setFailure] = useState<FinanceWriteFailure | null>(null);
  const isShown = useIsShown();
  const isInFront = useIsInFront();
  const latest = useLatest({ action, host, failure });
  const run = useCallback(
    async (write: () => Promise<unknown>, rows: readonly FinanceAttemptRow[]) => {
      const shift = getStaffShift();
      const wasAmbiguous = latest.current.failure?.kind === "ambiguous";
      setPending(true);
      setFailure(null);
      const problem = await countSave(failureOf(write, wasAmbiguous));
      const isAwaited = isShown.current;
      await whenRead();
      setFailure(problem);
      setPending(false);
      if (problem) {
        const { kind, message } = problem;
        void tellWhoLeft({ shift, action: latest.current.action, message, mayBeSaved: isAmbiguousWriteFailure(kind) || wasAmbiguous, rows, isTold: isInFront });
      } else if (isAwaited) {
        announce("Saved.");
        latest.current.host.onChanged();
      }
      return problem === null;
    },
    [isShown, isInFront, latest],
  );
  return { pending, failure, run };
}

async function failureOf(write: () => Promise<unknown>, wasAmbiguous: boolean): Promise<FinanceWriteFailure | null> {
  try {
    await write();
    return null;
  } catch (error) {
    const kind = classifyWriteError(error);
    return {
      kind,
      message: kind === "ambiguous" ? "The result is unclear — check the records before trying again." : writeFailureCopy(kind, { wasAmbiguous }),
    };
  }
}
