/*
 * Checks the badge text, the age text and the joining of pages at the values where their results
 * change. The ages are measured against one fixed moment, so the outcome does not depend on the
 * day of the run.
 */
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { flattenNotificationPages, formatNotificationAge, staffNotificationBadgeText } from "./staff-notifications";

test.each([
  { count: 0, badge: null },
  { count: -2, badge: null },
  { count: 1.5, badge: null },
  { count: 99, badge: "99" },
  { count: 100, badge: "99+" },
])("an unread count of $count shows the badge $badge", ({ count, badge }) => expect(staffNotificationBadgeText(count)).toBe(badge));

const now = Date.parse("2031-03-01T12:00:00Z");

test.each([
  { rule: "half a minute ahead, by a phone whose clock is slow", createdAt: "2031-03-01T12:00:30Z", age: "just now" },
  { rule: "a minute and a half", createdAt: "2031-03-01T11:58:30Z", age: "1m ago" },
  { rule: "a second below an hour", createdAt: "2031-03-01T11:00:01Z", age: "59m ago" },
  { rule: "an hour", createdAt: "2031-03-01T11:00:00Z", age: "1h ago" },
  { rule: "a second below 30 days", createdAt: "2031-01-30T12:00:01Z", age: "29d ago" },
  { rule: "no time at all", createdAt: "soon", age: "soon" },
])("age of $rule: $age", ({ createdAt, age }) => expect(formatNotificationAge(createdAt, now)).toBe(age));

test("from 30 days on, a notification has its date in the gym", () => {
  setGymTimeZone("Asia/Kolkata");
  // 20:00 UTC on the 14th is 01:30 on the 15th in Kolkata, so the day shows that the gym's zone is
  // used.
  const date = formatNotificationAge("2031-01-14T20:00:00Z", now);
  // Looked for one by one, because the order of the parts depends on the machine's locale.
  for (const part of ["15", "Jan", "2031"]) expect(date).toContain(part);
});

test("a notification of two pages stays at its first place", () => {
  const pages = [{ notifications: [{ id: "c" }, { id: "b" }] }, { notifications: [{ id: "b" }, { id: "a" }] }];
  expect(flattenNotificationPages(pages).map(({ id }) => id)).toEqual(["c", "b", "a"]);
});
