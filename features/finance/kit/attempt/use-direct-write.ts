import { type SaveStatus, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { ANSWER_LIMIT_MS } from "@/platform/network/answer-limit";
import { useIsShown } from "@/platform/page/in-front";
import { useLatest } from "@/ui/loading/latest";
import type { FormHost } from "./attempt-form";
import { type FinanceAttemptRow, rowsText } from "./finance-attempt-store";
import { classifyWriteError, serverDetailForWrite, writeFailureCopy } from "./write-failure";

type DirectWrite = {
  pending: boolean;
  /** Without a `kind` when nobody can tell whether it was saved. */
  failure: SaveStatus | null;
  /** `rows` name what is sent, and `subject` is the id of what it changes. */
  run: (write: () => Promise<unknown>, rows: readonly FinanceAttemptRow[], subject: string) => void;
};

/**
 * A write whose procedure takes no request key: sent once, and never held for a retry. Disable its button while `pending`.
 * `title` names it for whoever has left it by the time it fails; the host hears of a saved one only while it is shown.
 */
export function useDirectWrite(title: string, host: Pick<FormHost, "onChanged">): DirectWrite {
  const { busy, status, run } = useToldSave({ title, facts: null });
  const isShown = useIsShown();
  const latest = useLatest(host);
  return {
    pending: busy,
    failure: status?.tone === "danger" ? status : null,
    run(write, rows, subject) {
      let isAwaited = false;
      const send = async () => {
        await write();
        isAwaited = isShown.current;
      };
      const work = (mayBeSaved: boolean) =>
        sendUnkeyed(send, {
          limitMs: ANSWER_LIMIT_MS,
          saved() {
            if (isAwaited) latest.current.onChanged();
            return "";
          },
          refused(error) {
            const kind = classifyWriteError(error);
            return writeFailureCopy(kind, { detail: serverDetailForWrite(kind, error), wasAmbiguous: mayBeSaved });
          },
          unclear: () => "The result is unclear — check the records before trying again.",
          isThere: () => false,
        });
      run(work, { subject, typed: rowsText(rows) });
    },
  };
}
