/*
 * Runs toCreditedAt over a table of typed texts and tells apart its three results: an instant in
 * UTC, null for blanks and undefined for refused text.
 */
import { toCreditedAt } from "./credited-at";

/**
 * Builds the expected instant in the zone of the machine that runs the test, so these rows hold in
 * any zone. Date counts months from 0, hence 11 becomes 10 for November.
 */
const onThePhone = (...[year, month, day, ...time]: [number, number, number, number, number, number?]) => new Date(year, month - 1, day, ...time).toISOString();

// In the row with an offset, 14:30:09.5 at +05:30 is 09:00:09.500 in UTC.
test.each<{ rule: string; typed: string; gives: string | null | undefined }>([
  { rule: "blanks name no time", typed: "  ", gives: null },
  { rule: "a time without a zone is the phone's", typed: " 2026-11-16 14:30 ", gives: onThePhone(2026, 11, 16, 14, 30) },
  { rule: "seconds and a T may stand in it", typed: "2026-11-16T14:30:09", gives: onThePhone(2026, 11, 16, 14, 30, 9) },
  { rule: "a full instant is taken as written", typed: "2026-11-16T14:30:09.5+05:30", gives: "2026-11-16T09:00:09.500Z" },
  { rule: "a leap day exists", typed: "2028-02-29T00:00:00Z", gives: "2028-02-29T00:00:00.000Z" },
  ...["2026-11-16", "2026-02-30 10:00", "2026-02-30T10:00:00Z", "2026-11-16 24:00", "2026-11-16T24:00:00Z", "16-11-2026 14:30", "2026/11/16 14:30"].map(
    (typed) => ({ rule: "refused", typed, gives: undefined }),
  ),
  { rule: "a fraction needs a zone", typed: "2026-11-16T14:30:09.5", gives: undefined },
  { rule: "nothing may stand beside it", typed: "at 2026-11-16 14:30", gives: undefined },
  { rule: "an offset that no zone has", typed: "2026-11-16T14:30:09+99:99", gives: undefined },
])("$rule: $typed", ({ typed, gives }) => expect(toCreditedAt(typed)).toBe(gives));
