/*
 * Checks which chips a member gets for a status and a newest period, at a fixed time.
 */
import type { LocalPeriod } from "@/data/local/readers";
import { heroChips } from "./hero-chips";

/**
 * Ten in the morning, local time: midnight of 13 January is 6 days and 14 hours away, which rounds
 * up to 7 and is soon; 14 January gives 8.
 */
const now = new Date(2025, 0, 6, 10);
const period = (status: string, lastValidDate: string) => ({ status, lastValidDate, planLabel: "Gold" }) as LocalPeriod;

test.each([
  { rule: "a week ahead it expires soon", periods: [period("current", "2025-01-13")], more: ["Expires soon"] },
  { rule: "eight days ahead it does not", periods: [period("current", "2025-01-14")], more: [] },
  { rule: "a period that has yet to start says nothing of its end", periods: [period("scheduled", "2025-01-08"), period("current", "2025-01-07")], more: [] },
  { rule: "an expired member is seen to be expired", periods: [period("ended", "2025-01-05")], more: ["Ended"] },
])("$rule", ({ periods, more }) => expect(heroChips("active", periods, now).map(({ label }) => label)).toEqual(["Active", "Gold", ...more]));
