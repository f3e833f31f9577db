import { useEffect, useState } from "react";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { isAnyAttemptUnclear, watchRequestsUnderWay } from "@/features/finance/kit/attempt/attempt-store";

type Opened<Row> = { openId: string | null; changes: number; rereads: number; refused: Row | null };

type OpenRecord<Row> = {
  openId: string | null;
  /** A key for the section's lists: after a saved write they start from loading. */
  changes: number;
  /** For `useSignalledQuery`: after a refusal, and when the tab asks, everything on screen is read again and stays meanwhile. */
  signal: number;
  /** The row whose sheet is open. One that a refusal has removed from the list stays, so that its sentence can be read. */
  shown: (listed: readonly Row[]) => Row | null;
  open: (id: string) => void;
  close: () => void;
  /** For the form in the sheet `id`. Its `row` stays in view when it leaves the list with a refusal. */
  hostOf: (id: string, row?: Row) => FormHost;
};

/** Which sheet of a finance section is open, and when its lists are to be read again. */
export function useOpenRecord<Row extends { id: string }>(refreshSignal = 0, initialId: string | null = null): OpenRecord<Row> {
  const [{ openId, changes, rereads, refused }, update] = useState<Opened<Row>>({ openId: initialId, changes: 0, rereads: 0, refused: null });
  // Sent before the section was opened: its lists may have been read before the answer.
  useEffect(() => watchRequestsUnderWay(() => update((now) => ({ ...now, rereads: now.rereads + 1 }))), []);
  return {
    openId,
    changes,
    signal: refreshSignal + rereads,
    shown: (listed) => listed.find(({ id }) => id === openId) ?? (refused?.id === openId ? refused : null),
    open: (id) => update((now) => ({ ...now, openId: id, refused: null })),
    close: () => {
      // Who leaves an unclear request looks in the lists for what it may have recorded.
      const more = isAnyAttemptUnclear() ? 1 : 0;
      update((now) => ({ ...now, openId: null, refused: null, rereads: now.rereads + more }));
    },
    hostOf: (id, row) => ({
      onChanged: () =>
        update((now) =>
          // The answer may come late, while another sheet has been opened and holds entries.
          now.openId === null || now.openId === id ? { ...now, openId: null, refused: null, changes: now.changes + 1 } : { ...now, rereads: now.rereads + 1 },
        ),
      onRefresh: () => update((now) => ({ ...now, refused: row ?? null, rereads: now.rereads + 1 })),
    }),
  };
}
