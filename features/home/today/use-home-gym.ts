import { useEffect, useRef } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { type Account, knownAccount, readAccountSoon } from "@/auth/read-account";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useAsync } from "@/ui/loading/use-async";
import { isNoAnswer, useLiveAnswer } from "@/ui/loading/use-live-answer";
import { readSavedGym, type SavedGym } from "./read-saved-gym";

/**
 * - live: the server has named the account's gyms
 * - saved: it could not, and this phone holds a copy of the gym that it worked in last
 * - failed: neither; `copyHelps` where a copy would have been shown
 */
type HomeGym =
  | { status: "loading"; what: string }
  | { status: "live"; account: Account }
  | { status: "saved"; gym: SavedGym; kind: ApiFailureKind }
  | { status: "failed"; kind: ApiFailureKind; copyHelps: boolean };

/** What the server has shown stays until somebody asks for it anew in vain; for an answer that is only late it never gives way to the copy. */
export function useHomeGym(): { home: HomeGym; reload: () => void } {
  const isLive = useRef(false);
  const { answer, reload } = useLiveAnswer(() => readAccountSoon(async () => !isLive.current && (await readSavedGym()) !== null), [], knownAccount());
  useEffect(() => {
    isLive.current = answer.status === "ready";
  });
  useScreenRefreshSlot({ reload });
  const copyHelps = isNoAnswer(answer);
  const saved = useAsync(async () => (copyHelps ? readSavedGym() : null), [copyHelps]);

  const home = ((): HomeGym => {
    if (answer.status === "loading") return { status: "loading", what: "your gym access" };
    if (answer.status === "ready") return { status: "live", account: answer.data };
    if (copyHelps && saved.status === "loading") return { status: "loading", what: "offline copy" };
    if (copyHelps && saved.status === "ready" && saved.data) return { status: "saved", gym: saved.data, kind: answer.kind };
    return { status: "failed", kind: answer.kind, copyHelps };
  })();
  return { home, reload };
}
