/*
 * Closes payment reports that end without a payment, and answers what became of reports. A
 * resolution goes into a table of its own while the report takes over its outcome as status, and
 * both are written in one run, after the checks. The reading procedures join these tables with the
 * payments again: by report, by resolution or by member. Where `allow` only asks for a right at
 * some branch, the run itself drops the reports of branches that the caller may not see.
 */
import type { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import {
  isOpenReport,
  type PaymentReport,
  type PaymentResolution,
  paymentReports,
  paymentResolutions,
  payments,
  voidedPayments,
} from "@/server/records/payments/payments";
import { newestFirst } from "@/server/store/newest-first";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { confirmationAnswer, neededOpenReport, neededReport, reportAnswer } from "./payment-answers";
import { notifyOfPayment } from "./payment-recording";
import { atReport, mayResolve, seesAnyPayments, seesPayments, seesReport } from "./payment-rights";

/**
 * Each list is built in full before it is cut to its limit, so that the answer can tell whether
 * something was left out: 101 resolved reports give 100 rows and `truncated: true`.
 */
const RESOLVED_MAX = 100;
const DUPLICATES_MAX = 100;
const CONFIRMATIONS_MAX = 50;

type Procedures = Parameters<typeof family<"membershipPayments">>[1];

/** How a report ends without a payment, and what is known of reports afterwards. */
export const paymentHistoryProcedures = {
  resolve: {
    allow: atReport(mayResolve),
    key: { field: "requestKey", space: "membershipPayments.resolve" },
    run: (call, input) => {
      const { records, now, assignment } = call;
      const report = neededOpenReport(records, input.reportId);
      // The caller names the assignment under which the report was listed, so that a decision made
      // under an earlier assignment is not recorded under the present one.
      if (input.assignmentId !== assignment.id) refuse(409, "Your staff assignment has changed since this report was listed.");
      if (input.outcome === "duplicate") checkDuplicate(records, report, input.duplicateOfReportId);
      // Narrows the input to the one outcome that carries evidence. For other outcomes both
      // evidence fields are stored as null.
      const notPaid = input.outcome === "not_paid" ? input : null;
      const resolution = records.put(paymentResolutions, {
        id: crypto.randomUUID(),
        reportId: report.id,
        outcome: input.outcome,
        reason: input.reason,
        evidenceReference: notPaid?.evidenceReference ?? null,
        evidenceKind: notPaid?.evidenceKind ?? null,
        duplicateOfReportId: input.outcome === "duplicate" ? input.duplicateOfReportId : null,
        recordedByAssignmentId: assignment.id,
        recordedAt: now,
      });
      // The outcome itself becomes the status. `confirmedAmountMinor` stays as it was, so that a
      // report closed after a part was confirmed still tells that part.
      records.put(paymentReports, { ...report, status: input.outcome });
      // Staff are told of the part that was never confirmed: for a report of 1000 with 400
      // confirmed, the message names 600. Only this copy has the lower amount.
      notifyOfPayment(call, "payment_resolved", { ...report, amountMinor: report.amountMinor - report.confirmedAmountMinor });
      return { resolution: resolutionAnswer(records, resolution), replayed: false };
    },
  },

  history: {
    allow: seesReport,
    run: (call, { reportId }) => {
      const { records, assignment } = call;
      const report = neededReport(records, reportId);
      const [resolution] = records.where(paymentResolutions, { reportId });
      const duplicates = records.where(paymentResolutions, { duplicateOfReportId: reportId }).toReversed();
      const confirmations = records.where(payments, { reportId }).toReversed();
      return {
        report: reportAnswer(records, report),
        assignmentId: assignment.id,
        canCorrectLateArrival: false,
        resolution: resolution ? resolutionAnswer(records, resolution) : null,
        arrivalCorrection: null,
        linkedDuplicates: duplicates.slice(0, DUPLICATES_MAX).map((duplicate) => ({
          reportId: duplicate.reportId,
          acknowledgementReference: acknowledgement(records, duplicate.reportId) ?? "",
        })),
        confirmations: confirmations.slice(0, CONFIRMATIONS_MAX).map((payment) => confirmationAnswer(records, payment)),
        duplicatesTruncated: duplicates.length > DUPLICATES_MAX,
        confirmationsTruncated: confirmations.length > CONFIRMATIONS_MAX,
      };
    },
  },

  resolvedReports: {
    allow: seesAnyPayments,
    run: (call) => {
      const { records } = call;
      const resolved = records
        .all(paymentResolutions)
        .toReversed()
        .flatMap((resolution) => {
          // The right is checked for each report, because `allow` passes whoever has a payment
          // right at any branch. Filtering before the cut keeps `truncated` from counting reports
          // that the caller may not see.
          const report = records.get(paymentReports, resolution.reportId);
          return report && seesPayments(call, report.receivingBranchId) ? { report, resolution } : [];
        });
      return {
        reports: resolved.slice(0, RESOLVED_MAX).map(({ report, resolution }) => ({
          reportId: report.id,
          acknowledgementReference: report.acknowledgementReference,
          memberName: records.get(members, report.memberId)?.displayName ?? "Unknown member",
          outcome: resolution.outcome,
          recordedAt: resolution.recordedAt,
        })),
        truncated: resolved.length > RESOLVED_MAX,
      };
    },
  },

  memberHistory: {
    allow: seesAnyPayments,
    run: (call, { memberId, cursor, limit }) => {
      const { records } = call;
      records.need(members, memberId, "This member was not found.");
      const rows = records
        .where(paymentReports, { memberId })
        .filter((report) => seesPayments(call, report.receivingBranchId))
        .flatMap((report) => historyRows(records, report));
      // Pages are cut by rows, not by reports, so the payments of one report can fall on two
      // pages. A row without a payment takes the report's id for the cursor, which stays unique
      // because a report has at most one such row.
      const page = newestFirst(rows, (row) => ({ at: row.occurredAt, id: row.paymentId ?? row.reportId }), { cursor, limit });
      return { payments: page.rows, nextCursor: page.nextCursor };
    },
  },
} satisfies Procedures;

function checkDuplicate(records: Records, report: PaymentReport, otherId: string): void {
  const other = records.need(paymentReports, otherId, "The other payment report was not found.");
  if (other.id === report.id) refuse(400, "A report cannot be a duplicate of itself.");
  // These four fields must agree. The amount is not compared, so reports of 1000 and 900 can still
  // be linked as duplicates.
  const sameMoney = (["memberId", "receivingBranchId", "currency", "method"] as const).every((field) => report[field] === other[field]);
  if (!sameMoney) refuse(400, "The other report has another member, branch, currency or method.");
  if (!isOpenReport(other)) refuse(400, "The other payment report is not open any more.");
}

function resolutionAnswer(records: Records, resolution: PaymentResolution) {
  const { duplicateOfReportId } = resolution;
  return { ...resolution, duplicateOfAcknowledgementReference: duplicateOfReportId && acknowledgement(records, duplicateOfReportId) };
}

function acknowledgement(records: Records, reportId: string): string | null {
  return records.get(paymentReports, reportId)?.acknowledgementReference ?? null;
}

/** One row for each payment, also for one that was voided, and one for what still waits of the report, or for a report without any. */
function historyRows(records: Records, report: PaymentReport) {
  const { id: reportId, acknowledgementReference, currency, method, receivingBranchId, reportedMoneyAt, reportedAt, amountMinor } = report;
  const receivingBranchName = records.get(branches, receivingBranchId)?.name ?? "Unknown branch";
  const shared = { reportId, acknowledgementReference, currency, method, receivingBranchId, receivingBranchName };
  const confirmed = records.where(payments, { reportId }).map((payment) => ({ payment, status: "confirmed" as const }));
  const voided = records.where(voidedPayments, { reportId }).map((payment) => ({ payment, status: "voided" as const }));
  // Stands in for a payment in the row of what is left: a report of 1000 with 400 confirmed gives
  // a confirmed row of 400 and a pending one of 600.
  const left = { amountMinor: amountMinor - report.confirmedAmountMinor, externalReference: report.reportedExternalReference };
  const paid = [...confirmed, ...voided];
  const isOpen = isOpenReport(report);
  // An open report always gets a pending row. A closed one gets a resolved row only if it has no
  // payment at all, and a voided payment counts as one here.
  const rest = isOpen || paid.length === 0 ? [{ payment: null, status: isOpen ? ("pending" as const) : ("resolved" as const) }] : [];
  // The source is chosen as a whole: a payment without an external reference shows none, rather
  // than that of the report. The time falls back from the payment to the reported time of the
  // money, then to when the report was made.
  return [...paid, ...rest].map(({ payment, status }) => ({
    ...shared,
    paymentId: payment?.id ?? null,
    occurredAt: payment?.actualMoneyAt ?? reportedMoneyAt ?? reportedAt,
    amountMinor: (payment ?? left).amountMinor,
    status,
    externalReference: (payment ?? left).externalReference,
    receiptReference: payment?.receiptReference ?? null,
  }));
}
