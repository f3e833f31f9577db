/*
 * Supplies the ready-made report ranges and checks a chosen range against the limit of the report
 * it is for. Days are YYYY-MM-DD texts throughout, and both ends of a range belong to it.
 */
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { FINANCE_REPORT_MAX_DAYS, financeCollectedByDayMaxDays } from "@/contracts/finance/finance-report-metrics";
import { daysBetween, shiftDate } from "@/data/local/business-date";

/** The longest ranges that the server's reports take, both ends counted. */
export const SUMMARY_MAX_DAYS = FINANCE_REPORT_MAX_DAYS;
export const COLLECTED_BY_DAY_MAX_DAYS = financeCollectedByDayMaxDays;

export type ReportPreset = { key: "today" | "last-7" | "last-30" | "this-month"; label: string; from: string; to: string };

export const isReportDay = isRealCalendarDate;

/**
 * `today` must be a full YYYY-MM-DD: its first eight characters, such as 2024-03-, become the
 * month's first day. Last 7 days goes back six, as today is one of them.
 */
export function reportPresets(today: string): ReportPreset[] {
  return [
    { key: "today", label: "Today", from: today, to: today },
    { key: "last-7", label: "Last 7 days", from: shiftDate(today, -6), to: today },
    { key: "last-30", label: "Last 30 days", from: shiftDate(today, -29), to: today },
    { key: "this-month", label: "This month", from: `${today.slice(0, 8)}01`, to: today },
  ];
}

export function isSummaryRangeValid(from: string, to: string): boolean {
  return isRangeWithin(from, to, SUMMARY_MAX_DAYS);
}

export function isCollectedByDayRangeValid(from: string, to: string): boolean {
  return isRangeWithin(from, to, COLLECTED_BY_DAY_MAX_DAYS);
}

function isRangeWithin(from: string, to: string, longest: number): boolean {
  // Both texts must be real dates before the days between them are counted.
  if (!isReportDay(from) || !isReportDay(to)) return false;
  // The added 1 counts both ends: one same day gives 1, while an end one day before the start
  // gives 0 and is refused.
  const days = daysBetween(from, to) + 1;
  return days >= 1 && days <= longest;
}
