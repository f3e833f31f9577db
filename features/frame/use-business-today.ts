import { useSyncExternalStore } from "react";
import { businessToday } from "@/data/local/business-date";
import { subscribeClock } from "@/platform/page/clock";

/** The gym's date, also on a screen that stands open over midnight; the UTC date for a zone that the phone does not know. */
export function useBusinessToday(timezone: string): string {
  return useSyncExternalStore(subscribeClock, () => businessToday(timezone));
}
