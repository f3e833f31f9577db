import { useEffect } from "react";
import { announce } from "@/platform/page/announce";
import { hasLiveRegions } from "@/platform/page/live-regions";

/** Speaks a text of a live region each time it changes, where the platform does not do so itself. */
export function useLiveText(text: string | null | undefined): void {
  useEffect(() => {
    if (!hasLiveRegions && text) announce(text);
  }, [text]);
}
