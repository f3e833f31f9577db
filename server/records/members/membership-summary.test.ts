/*
 * Checks which period membershipOn picks and how it labels it, with periods written as pairs of
 * day offsets from one fixed day. Each row gives the offsets, the expected state and flag, and the
 * offset of the expected last valid day.
 */
import { addDays } from "@/server/store/business-dates";
import type { MembershipPeriod } from "./membership-period";
import { membershipOn } from "./membership-summary";

const TODAY = "2026-03-01";

/**
 * Only the fields that membershipOn reads are filled in, hence the cast; [-30, 7] runs from 30
 * days before the fixed day until 7 days after it, both included.
 */
const period = ([from, to]: readonly [number, number]) =>
  ({ planKind: "monthly", startDate: addDays(TODAY, from), lastValidDate: addDays(TODAY, to) }) as MembershipPeriod;

test.each([
  { rule: "the last valid day is expiring soon", days: [[-30, 0]], state: "current", expiringSoon: true, ends: 0 },
  { rule: "seven days before the end it is soon", days: [[-30, 7]], state: "current", expiringSoon: true, ends: 7 },
  { rule: "eight days before the end it is not", days: [[-30, 8]], state: "current", expiringSoon: false, ends: 8 },
  {
    rule: "the later of two current periods counts",
    days: [
      [-30, 40],
      [-30, 3],
    ],
    state: "current",
    expiringSoon: false,
    ends: 40,
  },
  {
    rule: "a period that is paid for does not prolong the present one",
    days: [
      [-30, 3],
      [4, 33],
    ],
    state: "current",
    expiringSoon: true,
    ends: 3,
  },
  {
    rule: "the next of two later periods is the scheduled one",
    days: [
      [40, 70],
      [9, 39],
    ],
    state: "scheduled",
    expiringSoon: false,
    ends: 39,
  },
  {
    rule: "the latest of the ended ones is told",
    days: [
      [-90, -60],
      [-30, -1],
    ],
    state: "ended",
    expiringSoon: false,
    ends: -1,
  },
] as const)("$rule", ({ days, state, expiringSoon, ends }) => {
  // The plan kind and start date are not compared, so the last valid date alone shows which period
  // was chosen.
  expect(membershipOn(days.map(period), TODAY)).toMatchObject({ state, expiringSoon, lastValidDate: addDays(TODAY, ends) });
});
