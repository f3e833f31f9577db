/*
 * Checks that the places that show collected money agree on one total. For a week, a month and a
 * year, each ending on two different days, it asks the sample gym's API for the reports and takes
 * the total from the overview, the plan split, the CSV, the printed page and, where the range
 * allows it, the daily figures. The expected sum is worked out apart from those reports, straight
 * from the payment records.
 */
import { businessToday } from "@/data/local/business-date";
import { isCollectedByDayRangeValid } from "@/features/finance/kit/figures/report-days";
import { planCollectionsPeriod } from "@/features/finance/overview/collections-period";
import { collectionsTotals } from "@/features/finance/overview/collections-totals";
import { paymentReports, payments } from "@/server/records/payments/payments";
import { gym, owner } from "@/server/testing/sample-gym";
import { financeReportCsv } from "@/ui/documents/finance-report-csv";
import { buildReportHtml } from "@/ui/documents/report-document";

const ZONE = "Asia/Kolkata";
/**
 * The en-CA format gives YYYY-MM-DD, so dates can be compared as plain strings further down.
 */
const dateIn = new Intl.DateTimeFormat("en-CA", { timeZone: ZONE });
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);

/** Added up from the payments themselves. */
function collectedWithin({ from, to }: { from: string; to: string }): number {
  const reports = new Map(gym.records.all(paymentReports).map((report) => [report.id, report]));
  const dated = gym.records.all(payments).flatMap(({ reportId, method, actualMoneyAt, amountMinor }) => {
    const report = reports.get(reportId)!;
    // The day of a payment is taken from the first time that is known: when the money arrived,
    // when it was reported to have arrived, and last when the report was made. A bank transfer may
    // not use the last one, so without either of the others it counts in no range.
    const arrivedAt = actualMoneyAt ?? report.reportedMoneyAt ?? (method === "bank_transfer" ? null : report.reportedAt);
    return arrivedAt ? [{ date: dateIn.format(new Date(arrivedAt)), amountMinor }] : [];
  });
  // Both ends belong to the range.
  return sum(dated.filter(({ date }) => from <= date && date <= to).map(({ amountMinor }) => amountMinor));
}

/** The amounts of the collected rows, as somebody reads them from the file or the page. */
const inCsv = (text: string) => sum([...text.matchAll(/"collected","[^"]*","[^"]*","INR","(\d+)"/g)].map(([, minor]) => Number(minor)));
const inPage = (html: string) =>
  sum([...html.matchAll(/<td>Collected payments [^<]*<\/td><td>[^<]*<\/td><td>INR<\/td><td class="num">(\d+)</g)].map(([, minor]) => Number(minor)));

const today = businessToday(ZONE);
const newYear = `${today.slice(0, 4)}-01-03`;
/**
 * The latest 3 January that is not in the future. On 2026-05-10 that is 2026-01-03, but on
 * 2026-01-02 it is 2025-01-03.
 */
const lastNewYear = newYear <= today ? newYear : `${Number(today.slice(0, 4)) - 1}-01-03`;

describe.each([
  ["up to today", today],
  ["across a year's end", lastNewYear],
])("%s", (_, until) => {
  test.each(["week", "month", "year"] as const)("overview, charts, file and page give the same total for a %s", async (period) => {
    const plan = planCollectionsPeriod(period, until);
    const range = { from: plan.buckets[0]!.from, to: until };
    const { financeReports } = owner.api;
    const report = await financeReports.summary(range);
    // The previous period is fetched as the last entry, which is why the overview below takes all
    // but the last as its buckets and the last as the comparison.
    const buckets = await Promise.all([...plan.buckets, plan.previous].map((bucket) => financeReports.summary(bucket)));
    const { plans } = await financeReports.collectedByPlan(range);
    // The daily sum is added only for ranges that the daily report accepts; spreading false adds
    // no key.
    const figures = {
      overview: collectionsTotals(plan, buckets.slice(0, -1), buckets.at(-1), "INR")?.totalMinor,
      byPlan: sum(plans.map(({ amountMinor }) => amountMinor)),
      file: inCsv(financeReportCsv(report)),
      page: inPage(buildReportHtml(report)),
      ...(isCollectedByDayRangeValid(range.from, range.to) && {
        byDay: sum((await financeReports.collectedByDay(range)).days.map(({ amountMinor }) => amountMinor)),
      }),
    };
    const collected = collectedWithin(range);
    // Equal totals collapse into one entry, so a single figure that differs, or an overview total
    // that is undefined, breaks the match.
    expect(new Set(Object.values(figures))).toEqual(new Set([collected]));
    // Zeros would agree as well, so the range up to today must hold some money for the comparison
    // to mean anything.
    if (until === today) expect(collected).toBeGreaterThan(0);
  });
});
