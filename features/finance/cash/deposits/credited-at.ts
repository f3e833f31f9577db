import { isRealCalendarDate } from "@/contracts/fields/calendar-date";

const DAY = /(\d{4}-\d{2}-\d{2})/.source;
const TIME = /([01]\d|2[0-3]):[0-5]\d/.source;
const INSTANT = new RegExp(`^${DAY}T${TIME}:[0-5]\\d(\\.\\d{1,3})?(Z|[+-]\\d{2}:\\d{2})$`);
const PHONE_TIME = new RegExp(`^${DAY}[ T]${TIME}(:[0-5]\\d)?$`);

/** The instant that was typed, null for nothing, undefined for any other text. Without a zone it is a time of the phone's own. */
export function toCreditedAt(text: string): string | null | undefined {
  const typed = text.trim();
  if (!typed) return null;
  const [, day = ""] = INSTANT.exec(typed) ?? PHONE_TIME.exec(typed) ?? [];
  if (!isRealCalendarDate(day)) return undefined;
  const instant = new Date(typed.replace(" ", "T"));
  return Number.isNaN(instant.getTime()) ? undefined : instant.toISOString();
}
