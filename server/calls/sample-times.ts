import { type BusinessDate, startOfDay } from "@/server/store/business-dates";

export function daysAgo(now: string, days: number): string {
  return new Date(Date.parse(now) - days * 86_400_000).toISOString();
}

/** The instant of a clock time on a day of the gym. */
export function instantOn(date: BusinessDate, minutes: number, timezone: string): string {
  return new Date(startOfDay(date, timezone) + minutes * 60_000).toISOString();
}
