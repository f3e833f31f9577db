import { useEffect } from "react";
import { announce } from "@/platform/page/announce";
import { useIsInFront } from "@/platform/page/in-front";
import { hasLiveRegions } from "@/platform/page/live-regions";
import { useIsSeen } from "@/ui/loading/in-order";

/** What is gone again before that, such as "Loading…", would only keep a screen reader from the words that matter. */
const STAYS_MS = 1_000;

/** Speaks of something that appears without a live region, once it has stayed in view for a moment. */
export function useSpokenText(text: string | null | undefined): void {
  const isSeen = useIsSeen();
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!text || !isSeen) return;
    const timer = setTimeout(() => isInFront() && announce(text), STAYS_MS);
    return () => clearTimeout(timer);
  }, [text, isSeen, isInFront]);
}

/** The same for a `Text` with `aria-live`, where that alone does nothing. It may not stand on a view: Android reads those by itself, and all would be heard twice. */
export function useLiveText(text: string | null | undefined): void {
  useSpokenText(hasLiveRegions ? null : text);
}
