import { useState } from "react";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";

type OpenRecord<Row> = {
  openId: string | null;
  /** The row whose sheet is open. One that has left the list meanwhile stays, and with it what is typed in its sheet. */
  shown: (listed: readonly Row[]) => Row | null;
  open: (id: string) => void;
  close: () => void;
  /** For the form in the sheet `id`, which closes once it has saved. */
  hostOf: (id: string) => FormHost;
};

/** Which sheet of a finance section is open. */
export function useOpenRecord<Row extends { id: string }>(initialId: string | null = null): OpenRecord<Row> {
  const [openId, setOpenId] = useState(initialId);
  const [last, setLast] = useState<Row | null>(null);
  return {
    openId,
    shown: (listed) => {
      const row = listed.find(({ id }) => id === openId) ?? (last?.id === openId ? last : null);
      if (row && row !== last) setLast(row);
      return row;
    },
    open: setOpenId,
    close: () => setOpenId(null),
    // The answer may come late, while another sheet has been opened and holds entries.
    hostOf: (id) => ({ onChanged: () => setOpenId((now) => (now === id ? null : now)) }),
  };
}
