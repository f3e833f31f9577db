import { businessDateOf, safeZone } from "@/data/local/business-date";
import { formatDay } from "@/ui/text/display-dates";

/** The day of an instant in the gym's zone; without a zone the day as written, which is the one in UTC. */
export function dayOfInstant(instant: string, timezone?: string): string {
  const time = Date.parse(instant);
  return formatDay(timezone && !Number.isNaN(time) ? businessDateOf(time, safeZone(timezone)) : instant);
}
