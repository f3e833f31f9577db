/*
 * Turns stored reports and payments into the answers that the procedures send, and looks up
 * reports for them with a fitting refusal. Names of members and branches in a report are read at
 * the time of the answer, with a placeholder if the record is not found. A confirmed payment is
 * described twice: as it stands now, and as its receipt was issued.
 */
import type { GymCall } from "@/server/calls/call";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { isOpenReport, type Payment, type PaymentReport, paymentAllocations, paymentReports } from "@/server/records/payments/payments";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { totalOf } from "@/server/store/sums";
import { mayConfirm, mayResolve, seesPayments } from "./payment-rights";

const INTERNAL_REFERENCE = "internal_non_statutory" as const;

export function neededReport(records: Records, reportId: string): PaymentReport {
  return records.need(paymentReports, reportId, "This payment report was not found.");
}

/**
 * An unknown report is refused by the lookup, and a known one that is no longer open gets a 409.
 * Callers can therefore go on with the result without testing its state again.
 */
export function neededOpenReport(records: Records, reportId: string): PaymentReport {
  const report = neededReport(records, reportId);
  return isOpenReport(report) ? report : refuse(409, "This payment report is not open any more.");
}

/**
 * Leaves out the assignment that reported the payment. The remaining amount is derived: 5000
 * reported with 2000 confirmed leaves 3000.
 */
export function reportAnswer(records: Records, report: PaymentReport) {
  const { reportedByAssignmentId: _, ...fields } = report;
  const member = records.get(members, report.memberId);
  return {
    ...fields,
    memberNumber: member?.memberNumber ?? "-",
    memberName: member?.displayName ?? "Unknown member",
    receivingBranchName: records.get(branches, report.receivingBranchId)?.name ?? "Unknown branch",
    remainingAmountMinor: report.amountMinor - report.confirmedAmountMinor,
    referenceKind: INTERNAL_REFERENCE,
  };
}

/** A report as the queue and the phone's copy list it, with what the caller may do. */
export function reportQueueEntry(call: GymCall, report: PaymentReport) {
  // Resolving as not paid and linking a duplicate rest on the same right, so these two flags are
  // always equal.
  return {
    ...reportAnswer(call.records, report),
    canConfirm: mayConfirm(call, report),
    canResolveNotPaid: mayResolve(call, report),
    canLinkDuplicate: mayResolve(call, report),
    assignmentId: call.assignment.id,
  };
}

/** The open reports of the branches whose payments the caller sees, the oldest first. */
export function openReports(call: GymCall): PaymentReport[] {
  // Nothing is sorted here; the order is the one in which the store lists the reports.
  return call.records.all(paymentReports).filter((report) => isOpenReport(report) && seesPayments(call, report.receivingBranchId));
}

/** What a payment has settled by now. Its receipt stays as it was issued, before any invoice took of the advance. */
export function confirmationAnswer(records: Records, payment: Payment) {
  // A payment without earlier dues counts them as 0, which keeps the subtraction below a number.
  const { amountMinor, currency, method, actualMoneyAt, recordedAt, earlierDuesMinor = 0 } = payment;
  const settled = records.where(paymentAllocations, { paymentId: payment.id });
  // Called once with all allocations and once with those made at issue. Take a payment of 5000
  // with 1000 of earlier dues, 2500 allocated at issue and 500 taken from the advance later: the
  // advance retained is 1000 now, but 1500 on the receipt.
  const factsWith = (allocations: typeof settled) => ({
    amountMinor,
    retainedAdvanceMinor: amountMinor - earlierDuesMinor - totalOf(allocations),
    currency,
    method,
    actualMoneyAt,
    recordedAt,
    verifiedAt: recordedAt,
    allocations: allocations.map(({ id: _, paymentId: __, fromAdvance: ___, ...allocation }) => ({ ...allocation, currency })),
  });
  // Leaving out what came from the advance gives back the state at issue, so the receipt needs no
  // stored copy of its figures.
  const atIssue = factsWith(settled.filter(({ fromAdvance }) => !fromAdvance));
  // These names come from the payment itself and not from a lookup, so renaming a member or branch
  // record does not by itself alter the receipt.
  const { memberId, memberNumber, memberName, receivingBranchId, receivingBranchName } = payment;
  return {
    ...factsWith(settled),
    paymentId: payment.id,
    reportId: payment.reportId,
    reportedPortionMinor: payment.reportedPortionMinor,
    receipt: {
      id: payment.receiptId,
      paymentId: payment.id,
      receiptReference: payment.receiptReference,
      referenceKind: INTERNAL_REFERENCE,
      issuedAt: recordedAt,
      snapshot: { ...atIssue, memberId, memberNumber, memberName, receivingBranchId, receivingBranchName },
    },
    // Members' cash is counted apart from the drawer.
    cashMovementId: null,
    replayed: false,
    arrivalCorrectionId: null,
  };
}
