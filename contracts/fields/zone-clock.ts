/** What a wall clock shows. */
export type ZoneClock = { year: number; month: number; day: number; hour: number; minute: number; second: number };

/** Making a format costs far more than using one. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** The wall clock of a time zone at an instant. Fails for a zone that this engine does not know: ask `isKnownTimeZone` first. */
export function zoneClockAt(instant: Date | number, timeZone: string): ZoneClock {
  const clock: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
  for (const { type, value } of formatOf(timeZone).formatToParts(instant)) clock[type] = Number(value);
  const { year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0 } = clock;
  // Some engines write midnight as hour 24.
  return { year, month, day, hour: hour % 24, minute, second };
}

export function isKnownTimeZone(timeZone: string): boolean {
  try {
    formatOf(timeZone);
    return true;
  } catch {
    return false;
  }
}

function formatOf(timeZone: string): Intl.DateTimeFormat {
  let format = formats.get(timeZone);
  if (!format) {
    const numeric = "numeric";
    format = new Intl.DateTimeFormat("en-US", {
      timeZone,
      calendar: "gregory",
      numberingSystem: "latn",
      hourCycle: "h23",
      year: numeric,
      month: numeric,
      day: numeric,
      hour: numeric,
      minute: numeric,
      second: numeric,
    });
    formats.set(timeZone, format);
  }
  return format;
}
