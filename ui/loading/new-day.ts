import { subscribeClock } from "@/platform/page/clock";
import { formatDayOf } from "@/ui/text/display-dates";

/** Calls the listener once for each midnight of the gym, or as soon as the application is back in front after it. */
export function subscribeNewDay(listener: () => void): () => void {
  let day = formatDayOf(Date.now());
  return subscribeClock(() => {
    const today = formatDayOf(Date.now());
    if (today === day) return;
    day = today;
    listener();
  });
}
