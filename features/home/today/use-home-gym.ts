import { useEffect, useRef } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { type Account, readAccountSoon } from "@/auth/read-account";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useAsync } from "@/ui/loading/use-async";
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

export function useHomeGym(): { home: HomeGym; reload: () => void } {
  const isLive = useRef(false);
  // What the server has shown does not give way to the copy for an answer that is only late.
  const asked = useAsync(() => readAccountSoon(async () => !isLive.current && (await readSavedGym()) !== null), []);
  const { reload } = asked;
  useScreenRefreshSlot({ reload });
  useFocusReload(reload);
  const access = asked.status === "error" ? ({ ok: false, kind: "unavailable" } as const) : asked.status === "ready" ? asked.data : null;
  const kind = access && !access.ok ? access.kind : null;
  const copyHelps = kind === "unavailable" || kind === "server";
  const saved = useAsync(async () => (copyHelps ? readSavedGym() : null), [kind]);

  const home = ((): HomeGym => {
    if (!access) return { status: "loading", what: "your gym access" };
    if (access.ok) return { status: "live", account: access.data };
    if (copyHelps && saved.status === "loading") return { status: "loading", what: "offline copy" };
    if (copyHelps && saved.status === "ready" && saved.data) return { status: "saved", gym: saved.data, kind: access.kind };
    return { status: "failed", kind: access.kind, copyHelps };
  })();
  useEffect(() => {
    isLive.current = home.status === "live";
  });
  // Where the answer was only late, the copy must not stand there until somebody leaves the tab.
  const isStandIn = home.status === "saved";
  useEffect(() => (isStandIn ? subscribeAnswered(reload) : undefined), [isStandIn, reload]);
  return { home, reload };
}
