/**
 * Moves this process's or page's `Date` by so many milliseconds against the machine's clock, and anew at each call. Timers and the
 * monotonic clock stay as they are. A page is handed its text alone.
 */
export function moveDate(byMs: number): void {
  const realm = globalThis as { dateMovedBy?: number };
  if (realm.dateMovedBy === undefined) {
    const machineNow = Date.now;
    Date.now = () => machineNow() + realm.dateMovedBy!;
    globalThis.Date = new Proxy(Date, { construct: (date, parts, made) => Reflect.construct(date, parts.length > 0 ? parts : [date.now()], made) });
  }
  realm.dateMovedBy = byMs;
}
