import { useEffect, useState } from "react";
import { businessDateOf, safeZone } from "@/data/local/business-date";

const RECHECK_MS = 60_000;

const dateIn = (timezone: string) => businessDateOf(new Date(), safeZone(timezone));

/** The gym's date, right from the first drawing in a zone on; the UTC date for one that the phone does not know. */
export function useBusinessToday(timezone: string): string {
  const [known, setKnown] = useState(() => ({ timezone, date: dateIn(timezone) }));
  let current = known;
  if (known.timezone !== timezone) {
    current = { timezone, date: dateIn(timezone) };
    setKnown(current);
  }
  useEffect(() => {
    const timer = setInterval(() => {
      const date = dateIn(timezone);
      setKnown((before) => (before.date === date ? before : { timezone, date }));
    }, RECHECK_MS);
    return () => clearInterval(timer);
  }, [timezone]);
  return current.date;
}
