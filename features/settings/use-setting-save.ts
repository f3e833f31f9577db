import { useCallback, useState } from "react";
import { useSave } from "@/data/saves/use-save";

/** What is said of the last save; spread on a `StatusLine`. */
export type SaveStatus = { message: string; tone: "muted" | "danger" };

export const succeeded = (message: string): SaveStatus => ({ message, tone: "muted" });
export const failed = (message: string): SaveStatus => ({ message, tone: "danger" });

/**
 * One save at a time, with what is said of its outcome: nothing while it runs, then what the work gives.
 * `onBusyChange` lets the panel around a form keep the form's sheet open meanwhile.
 */
export function useSettingSave(onBusyChange?: (busy: boolean) => void) {
  const { busy, save } = useSave();
  const [status, setStatus] = useState<SaveStatus | null>(null);
  const run = (work: () => Promise<SaveStatus | null>) =>
    save(async () => {
      onBusyChange?.(true);
      setStatus(null);
      try {
        setStatus(await work());
      } finally {
        onBusyChange?.(false);
      }
    });
  return { busy, status, run, say: setStatus, clear: useCallback(() => setStatus(null), []) };
}
