/*
 * Describes four finance report reads as Valibot schemas and endpoint declarations. An input
 * passes a strict date pair and then a check of the span between the two dates, while the outputs
 * repeat that pair without a span check. Spread field records keep the date pair, the register
 * flags and the common header alike across the schemas. At the end, declare ties each input and
 * output to a GET path, and two of the reads share one input. Amounts are whole minor units with a
 * currency on each row, so figures in different currencies stay apart.
 */
import * as v from "valibot";
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { declare } from "@/contracts/fields/declare";
import { currencySchema, instant, integerFrom, text, uuidText } from "@/contracts/fields/fields";
import { planKindSchema } from "@/contracts/members/membership-plans";
import { totalFromZero } from "@/contracts/payments/payment-fields";
import { FINANCE_REPORT_MAX_DAYS, FINANCE_REPORT_METRICS, financeCollectedByDayMaxDays } from "./finance-report-metrics";

/** The year 0 has a calendar (that of a leap year) and a message of its own. */
const reportDate = v.pipe(
  v.string(),
  v.check((value) => isRealCalendarDate(value.replace(/^0000-/, "2000-"))),
  v.check((value) => !value.startsWith("0000-"), "invalid report date"),
);

/**
 * Date texts, not Date objects; holdsAtMost turns them into times itself.
 */
type Range = { from: string; to: string };

/**
 * Milliseconds in a day of 24 hours, which is exact here because both ends are read as UTC
 * midnights.
 */
const DAY_MS = 86_400_000;

/** Both ends belong to the range, so a difference of 0 is one day. */
function holdsAtMost(days: number, { from, to }: Range): boolean {
  // Without the Z the texts would be read in the machine's local zone, where a clock change makes
  // a day of 23 or 25 hours and the quotient a fraction. From 2024-01-01 to 2024-01-31 the result
  // is 30, which stands for 31 days.
  const difference = (Date.parse(`${to}T00:00:00Z`) - Date.parse(`${from}T00:00:00Z`)) / DAY_MS;
  // Strictly less, since the difference is one below the number of days: with a limit of 366, a
  // difference of 365 passes and 366 fails. A range that ends before it starts is negative and
  // fails, and so does text that does not parse, because NaN fails both comparisons.
  return difference >= 0 && difference < days;
}

/**
 * Only the two fields. The order of the dates and the length of the range need the whole object,
 * so each input adds that check after its strictObject.
 */
const range = { from: reportDate, to: reportDate };

/**
 * The number is written into the text, so a new FINANCE_REPORT_MAX_DAYS needs a new sentence here
 * too.
 */
const REPORT_RANGE_MESSAGE = "Choose an inclusive range of at most 366 days";

/**
 * Serves both the summary and the split by plan, so a change of the limit here reaches both
 * endpoints.
 */
export const financeReportInput = v.pipe(
  v.strictObject(range),
  v.check((asked) => holdsAtMost(FINANCE_REPORT_MAX_DAYS, asked), REPORT_RANGE_MESSAGE),
);

export const financeReportMetric = v.picklist(FINANCE_REPORT_METRICS);

/**
 * Kept as a plain record so that the spending report can spread it and add two more flags.
 */
const registers = { invoices: v.boolean(), payments: v.boolean(), cash: v.boolean() };

/**
 * Spread into three of the outputs. The spending summary lists its fields itself, because its
 * access record has more flags and it also names a branch.
 */
const reportHeader = {
  businessId: uuidText,
  timezone: v.string(),
  ...range,
  generatedAt: instant,
  access: v.strictObject(registers),
};

/**
 * Each row holds one currency, so a metric with amounts in two currencies needs two rows. The
 * method may be null, but the key must be there.
 */
export const financeReportOutput = v.strictObject({
  ...reportHeader,
  untracked: v.array(v.picklist(["member_refunds", "member_payment_reversals"])),
  rows: v.array(
    v.strictObject({
      metric: financeReportMetric,
      method: v.nullable(v.string()),
      currency: currencySchema,
      amountMinor: totalFromZero,
      count: totalFromZero,
    }),
  ),
});

/**
 * Has a shorter limit than the other reports. With 92 days, 2024-01-01 to 2024-04-01 is a
 * difference of 91 and passes, while 2024-04-02 is refused.
 */
export const financeCollectedByDayInput = v.pipe(
  v.strictObject(range),
  v.check((asked) => holdsAtMost(financeCollectedByDayMaxDays, asked), "Choose an inclusive range of at most 92 days"),
);

/**
 * A day with amounts in two currencies takes two rows, so the number of rows may exceed the number
 * of days.
 */
export const financeCollectedByDayOutput = v.strictObject({
  ...reportHeader,
  days: v.array(v.strictObject({ date: reportDate, currency: currencySchema, amountMinor: totalFromZero, count: totalFromZero })),
});

/**
 * The three plan fields may be null independently of each other; the schema does not require them
 * to be null together.
 */
export const financeCollectedByPlanOutput = v.strictObject({
  ...reportHeader,
  plans: v.array(
    v.strictObject({
      planId: v.nullable(uuidText),
      label: v.nullable(text(1, 100)),
      kind: v.nullable(planKindSchema),
      currency: currencySchema,
      amountMinor: totalFromZero,
      count: totalFromZero,
    }),
  ),
});

// Built from the fields again: a record does not inherit the range rule of another one.
export const financeSpendingSummaryInput = v.pipe(
  v.strictObject({ ...range, branchId: v.nullish(uuidText) }),
  v.check((asked) => holdsAtMost(FINANCE_REPORT_MAX_DAYS, asked), REPORT_RANGE_MESSAGE),
);

/**
 * Strict like the header's access record, so a new flag must be added here before a response may
 * carry it.
 */
export const financeSpendingAccess = v.strictObject({ ...registers, suppliers: v.boolean(), claims: v.boolean() });

/**
 * Covers the integers that a JavaScript number holds exactly. It is for amounts that may fall
 * below zero, unlike totalFromZero.
 */
const signedTotal = integerFrom(Number.MIN_SAFE_INTEGER, Number.MAX_SAFE_INTEGER);

/**
 * Cash expense, money out, net and the category amounts may be negative; the other amounts start
 * at zero. The schema does not check that the net agrees with its parts. A month needs two digits
 * from 01 to 12: 2024-12 passes, while 2024-1, 2024-00 and 2024-13 fail.
 */
export const financeSpendingSummaryOutput = v.strictObject({
  businessId: uuidText,
  timezone: v.string(),
  ...range,
  branchId: v.nullable(uuidText),
  generatedAt: instant,
  access: financeSpendingAccess,
  months: v.array(
    v.strictObject({
      month: v.pipe(v.string(), v.regex(/^\d{4}-(?:0[1-9]|1[0-2])$/, "invalid spending month")),
      currency: currencySchema,
      cashExpenseMinor: signedTotal,
      supplierPayoutMinor: totalFromZero,
      supplierReturnMinor: totalFromZero,
      reimbursementMinor: totalFromZero,
      moneyOutMinor: signedTotal,
      moneyInMinor: totalFromZero,
      netMinor: signedTotal,
    }),
  ),
  byCategory: v.array(v.strictObject({ category: text(1, 64), currency: currencySchema, amountMinor: signedTotal })),
});

/**
 * The split by plan takes the input of the summary and therefore its longer range; only the daily
 * report has the shorter one.
 */
export const financeReportsContract = {
  summary: declare({
    method: "GET",
    path: "/finance-reports",
    summary: "Read inclusive business-local finance totals within current register capabilities",
    input: financeReportInput,
    output: financeReportOutput,
  }),
  collectedByDay: declare({
    method: "GET",
    path: "/finance-reports/collected-by-day",
    summary: "Read collected payments per business-local day (at most 92 days) within current payment register capabilities",
    input: financeCollectedByDayInput,
    output: financeCollectedByDayOutput,
  }),
  collectedByPlan: declare({
    method: "GET",
    path: "/finance-reports/collected-by-plan",
    summary: "Read collected payments split by membership plan within current payment register capabilities",
    input: financeReportInput,
    output: financeCollectedByPlanOutput,
  }),
  spendingSummary: declare({
    method: "GET",
    path: "/finance-reports/spending-summary",
    summary: "Read money out per business-local month and source, money in and spending by category within current finance register capabilities",
    input: financeSpendingSummaryInput,
    output: financeSpendingSummaryOutput,
  }),
};
