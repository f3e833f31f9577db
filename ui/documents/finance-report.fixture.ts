/*
 * A sample report for the tests, built from edge cases: a method with an umlaut, quotes and a
 * comma, a null method, the largest safe integer, zeros, and one register without access.
 */
import type { FinanceReport } from "./finance-report-csv";

export const sampleReport: FinanceReport = {
  businessId: "7a1c0000-0000-4000-8000-000000000001",
  timezone: "Asia/Kolkata",
  from: "2024-04-01",
  to: "2024-04-30",
  generatedAt: "2024-05-01T04:30:00.000Z",
  access: { invoices: true, payments: true, cash: false },
  untracked: ["member_refunds", "member_payment_reversals"],
  rows: [
    { metric: "collected", method: 'Überweisung "Haus", bar', currency: "INR", amountMinor: Number.MAX_SAFE_INTEGER, count: 0 },
    { metric: "voided_invoices", method: null, currency: "KWD", amountMinor: 0, count: 2 },
  ],
};
