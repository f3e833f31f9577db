import { useEffect, useState } from "react";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { useLatest } from "@/ui/loading/latest";

/** Runs once for each midnight of the gym that the screen sees. */
export function useNewDay(timezone: string, onNewDay: () => void): void {
  const today = useBusinessToday(timezone);
  const latest = useLatest(onNewDay);
  const [seen, setSeen] = useState({ timezone, today });
  useEffect(() => {
    if (seen.today === today && seen.timezone === timezone) return;
    if (seen.timezone === timezone) latest.current();
    setSeen({ timezone, today });
  }, [seen, today, timezone, latest]);
}
