/*
 * Drives a sample cash drawer through the same calls that staff use, so its records come from the
 * procedures. openDrawer opens the session and returns helpers bound to its id; each builds its
 * caller from a person, a day and a minute. Closing goes through closeDrawer, which also serves
 * sessions opened elsewhere.
 */
import type { Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { StaffCalls } from "@/server/calls/staff-calls";
import { type CashSession, cashSessions } from "@/server/records/cash";
import type { StaffAssignment } from "@/server/records/team/staff";
import { addDays, type BusinessDate } from "@/server/store/business-dates";
import { expectedCash } from "./cash-answers";

/**
 * Minutes since midnight in the gym's time zone: 360 is 06:00, and CLOSES is 1290, or 21:30.
 */
export const OPENS = 6 * 60;
export const CLOSES = 21 * 60 + 30;

type Cash = StaffCalls["cashSessions"];
type Movement = Omit<Parameters<Cash["movementRecord"]>[0], "sessionId">;

type Opening = {
  branchId: string;
  by: StaffAssignment;
  first: BusinessDate;
  /** Null when nobody counts. */
  openingMinor: number | null;
};

/** Opens a drawer in the morning. What happens in it has its time as the so many-th day since then and the minutes of that day. */
export function openDrawer({ as, records, gym }: Seed, { branchId, by, first, openingMinor }: Opening) {
  // Day 0 is the opening day, so cash(2, 1200) acts at 20:00 two days later, as the opener unless
  // somebody else is named.
  const cash = (day: number, minutes: number, who = by): Cash => as(who, instantOn(addDays(first, day), minutes, gym.timezone)).cashSessions;
  // Only null skips the count; 0 is still a counted opening.
  const opening = openingMinor === null ? { kind: "unspecified" as const } : { kind: "counted" as const, amountMinor: openingMinor, source: "Safe count" };
  const { id: sessionId } = cash(0, OPENS).open({ branchId, currency: gym.currency, opening }).session;
  return {
    sessionId,
    cash,
    move: (day: number, minutes: number, movement: Movement, who = by) => cash(day, minutes, who).movementRecord({ sessionId, ...movement }).movement,
    // Worked out anew at each call, so it includes the movements made up to then. An amount that
    // cannot be told becomes 0.
    expected: () => expectedCash(records, records.get(cashSessions, sessionId) as CashSession) ?? 0,
    close: (day: number, countedAmountMinor: number) => closeDrawer(cash(day, CLOSES), { sessionId, countedAmountMinor }),
  };
}

export function closeDrawer(cash: Cash, { sessionId, countedAmountMinor }: { sessionId: string; countedAmountMinor: number }): void {
  // The count has to be started first, because completing it needs its id. Both calls carry the
  // one time that cash was made for.
  const { count } = cash.countStart({ sessionId, purpose: "closing" });
  cash.countComplete({ countId: count.id, countedAmountMinor });
}
