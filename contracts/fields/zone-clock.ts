/** What a wall clock shows. */
export type ZoneClock = { year: number; month: number; day: number; hour: number; minute: number; second: number };

/** Making a format costs far more than using one. Null for a zone that this engine does not know. */
const formats = new Map<string, Intl.DateTimeFormat | null>();

/** The wall clock of a time zone at an instant. Fails for a zone that this engine does not know: ask `isKnownTimeZone` first. */
export function zoneClockAt(instant: Date | number, timeZone: string): ZoneClock {
  const format = formatOf(timeZone);
  if (!format) throw new RangeError(`Unknown time zone: ${timeZone}`);
  const clock: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
  for (const { type, value } of format.formatToParts(instant)) clock[type] = Number(value);
  const { year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0 } = clock;
  // Some engines write midnight as hour 24.
  return { year, month, day, hour: hour % 24, minute, second };
}

export function isKnownTimeZone(timeZone: string): boolean {
  return formatOf(timeZone) !== null;
}

function formatOf(timeZone: string): Intl.DateTimeFormat | null {
  let format = formats.get(timeZone);
  if (format === undefined) {
    format = makeFormat(timeZone);
    formats.set(timeZone, format);
  }
  return format;
}

function makeFormat(timeZone: string): Intl.DateTimeFormat | null {
  const numeric = "numeric";
  try {
    return new Intl.DateTimeFormat("en-US", {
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
  } catch {
    return null;
  }
}
