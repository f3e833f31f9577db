import type { CollectionsPeriodPlan } from "./collections-period";

type FinanceReport = {
  access: { payments: boolean };
  rows: readonly { metric: string; currency: string; amountMinor: number }[];
};

type MaybeReport = FinanceReport | null | undefined;

export type CollectionsTotals = {
  /** Collected in each bucket, in minor units. */
  points: number[];
  totalMinor: number;
  previousMinor: number;
};

/** Reported payments that wait for a confirmation are no collected money. */
export function collectedMinor(report: FinanceReport, currency: string): number {
  return sum(report.rows.filter((row) => row.metric === "collected" && row.currency === currency).map(({ amountMinor }) => amountMinor));
}

export function hasOtherCurrencyCollections(report: FinanceReport, currency: string): boolean {
  return report.rows.some((row) => row.metric === "collected" && row.currency !== currency && row.amountMinor > 0);
}

/** Null when the reports do not fit the plan. */
export function collectionsTotals(
  plan: CollectionsPeriodPlan,
  bucketReports: readonly MaybeReport[],
  previousReport: MaybeReport,
  currency: string,
): CollectionsTotals | null {
  const reports = bucketReports.filter(isPresent);
  if (!previousReport || bucketReports.length !== plan.buckets.length || reports.length !== bucketReports.length) return null;
  const points = reports.map((report) => collectedMinor(report, currency));
  return { points, totalMinor: sum(points), previousMinor: collectedMinor(previousReport, currency) };
}

export function collectionsAccessDenied(reports: readonly MaybeReport[]): boolean {
  const present = reports.filter(isPresent);
  return present.length > 0 && present.every(({ access }) => !access.payments);
}

/** A whole percent, halves towards the larger number; null when there was nothing before. */
export function comparePct(currentMinor: number, previousMinor: number): number | null {
  return previousMinor > 0 ? Math.round(((currentMinor - previousMinor) / previousMinor) * 100) : null;
}

const isPresent = (report: MaybeReport): report is FinanceReport => Boolean(report);
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);
