/*
 * Checks how the server's visits and the phone's become one list: which of them appear, in what
 * order, and whose check-out counts. Each result is boiled down to its key, with "ended" after it
 * where there is a check-out, so one comparison covers all three.
 */
import type { LocalVisit } from "@/data/local/readers";
import { joinVisits } from "./join-visits";

/**
 * A waiting visit has no request key, only an id such as "local:b"; it must still match the
 * server's visit with the key "b".
 */
const visit = (key: string, hour: number, { id = `id-${key}`, checkedOutAt = null }: { id?: string; checkedOutAt?: string | null } = {}) =>
  ({ id, ...(id.startsWith("local:") ? {} : { requestKey: key }), arrivedAt: new Date(Date.UTC(2031, 4, 1, hour)).toISOString(), checkedOutAt }) as LocalVisit;
/**
 * The same visit as "a" at nine, still open, but with a correction that sets it apart from a copy
 * that merely lacks the check-out.
 */
const reopened = { ...visit("a", 9), latestCorrectionId: "correction" };
const waiting = (key: string, hour: number) => visit(key, hour, { id: `local:${key}` });
const ended = { checkedOutAt: "2031-05-01T23:00:00.000Z" };
/**
 * Just enough to fill the server's list, from hour 20 down to 11, so an arrival at hour 1 is older
 * than all of them.
 */
const tenVisits = Array.from({ length: 10 }, (_, index) => visit(`old-${index}`, 20 - index));

test.each([
  {
    rule: "one that waits stands in its place among the server's",
    ofServer: [visit("a", 9)],
    ofPhone: [waiting("b", 10), visit("a", 9), waiting("c", 8)],
    seen: ["b", "a", "c"],
  },
  { rule: "one that the server has under the same key stands there once", ofServer: [visit("b", 9)], ofPhone: [waiting("b", 10)], seen: ["b"] },
  {
    rule: "one that was sent after the server had been asked is not missing",
    ofServer: [visit("a", 9)],
    ofPhone: [visit("b", 10), visit("a", 9)],
    seen: ["b", "a"],
  },
  {
    rule: "one that the server's list has no room for stays out",
    ofServer: tenVisits,
    ofPhone: [...tenVisits, visit("older", 1)],
    seen: tenVisits.map(({ requestKey }) => requestKey),
  },
  {
    rule: "one that waits has room in any list",
    ofServer: tenVisits,
    ofPhone: [waiting("missed", 1)],
    seen: [...tenVisits.map(({ requestKey }) => requestKey), "missed"],
  },
  { rule: "a check-out that this phone knows of counts", ofServer: [visit("a", 9)], ofPhone: [visit("a", 9, ended)], seen: ["a ended"] },
  { rule: "so does one that only the server knows of", ofServer: [visit("a", 9, ended)], ofPhone: [visit("a", 9)], seen: ["a ended"] },
  { rule: "one that a correction has removed does not", ofServer: [reopened], ofPhone: [visit("a", 9, ended)], seen: ["a"] },
  { rule: "nor does it where this phone alone knows of the correction", ofServer: [visit("a", 9, ended)], ofPhone: [reopened], seen: ["a"] },
])("$rule", ({ ofServer, ofPhone, seen }) => {
  // Without its prefix a waiting visit reads like a sent one.
  const keys = joinVisits(ofServer, ofPhone).map(
    ({ id, requestKey, checkedOutAt }) => `${requestKey ?? id.replace("local:", "")}${checkedOutAt ? " ended" : ""}`,
  );
  expect(keys).toEqual(seen);
});
