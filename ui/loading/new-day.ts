import { useSyncExternalStore } from "react";
import { subscribeClock } from "@/platform/page/clock";
import { formatDayOf } from "@/ui/text/display-dates";

/** Today at the gym, for the keys of a live read whose answer belongs to the day: without a network, that of yesterday would stay. */
export function useGymDay(): string {
  return useSyncExternalStore(subscribeNewDay, readGymDay);
}

const readGymDay = () => formatDayOf(Date.now());

/** Calls the listener once for each midnight of the gym, or as soon as the application is back in front after it. */
export function subscribeNewDay(listener: () => void): () => void {
  let day = readGymDay();
  return subscribeClock(() => {
    const today = readGymDay();
    if (today === day) return;
    day = today;
    listener();
  });
}
