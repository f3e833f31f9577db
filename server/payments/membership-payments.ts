/*
 * Takes a member's report of a payment from the moment it is filed until it is confirmed as money
 * received, in one portion or several. Both writes below look up their records, refuse what does
 * not fit, record through the shared recording functions, send a notification and only then build
 * the answer. The reads around them give a confirmer the open reports, the invoices still owed and
 * the places where money can arrive. Confirming depends on those places, because money other than
 * cash must name one that serves the branch of the report.
 */
import { createHash } from "node:crypto";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { invoices, outstandingAmount } from "@/server/records/payments/invoices";
import type { PaymentReport } from "@/server/records/payments/payments";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { confirmationAnswer, neededOpenReport, neededReport, openReports, reportAnswer, reportQueueEntry } from "./payment-answers";
import { paymentHistoryProcedures } from "./payment-history";
import { notifyOfPayment, recordPayment, recordReport } from "./payment-recording";
import { atReport, mayConfirm, seesAnyPayments, seesReport } from "./payment-rights";
import { isReceivingPlace, receivingPlaces } from "./receiving-places";

const ENDPOINTS_MAX = 100;
const ELIGIBLE_INVOICES_MAX = 200;
const OWNER_ATTESTED = "owner_attested_unverified" as const;

/**
 * The history procedures are spread in first, so a procedure written below would replace one of
 * the same name.
 */
export const membershipPaymentsFamily = family("membershipPayments", {
  ...paymentHistoryProcedures,

  report: {
    allow: ({ holds }, { receivingBranchId }) => holds("finance.payment.report_pending", receivingBranchId),
    key: { field: "requestKey", space: "membershipPayments.report" },
    // The request key is taken out here, so recordReport receives only the fields of the money
    // itself.
    run: (call, { requestKey: _, ...money }) => {
      const { records } = call;
      const member = records.need(members, money.memberId, "This member was not found.");
      const branch = records.need(branches, money.receivingBranchId, "This branch was not found.");
      // The phone reads every other 409 as a duplicate report.
      if (member.status === "archived") refuse(409, "This member is archived.");
      if (branch.status !== "active") refuse(400, "The receiving branch is deactivated.");
      const report = recordReport(call, money);
      notifyOfPayment(call, "payment_reported", report);
      return { report: reportAnswer(records, report), replayed: false };
    },
  },

  queue: {
    allow: seesAnyPayments,
    run: (call) => ({ reports: openReports(call).map((report) => reportQueueEntry(call, report)) }),
  },

  confirm: {
    allow: atReport(mayConfirm),
    key: { field: "requestKey", space: "membershipPayments.confirm" },
    run: (call, { reportId, requestKey: _, paymentAmountMinor, ...money }) => {
      const { records } = call;
      const report = neededOpenReport(records, reportId);
      // A report can be confirmed in portions, and the limit is what earlier portions left over.
      // With 5000 reported and 2000 confirmed, a portion of 3000 passes and 3001 is refused. The
      // amount of the payment is a separate input and is not part of this comparison.
      if (money.reportedPortionMinor > report.amountMinor - report.confirmedAmountMinor)
        refuse(400, "The reported part is higher than what is left to confirm.");
      // Evidence is checked before recordPayment, so a refusal here leaves no payment behind.
      checkEvidence(records, report, money);
      const payment = recordPayment(call, report, { ...money, amountMinor: paymentAmountMinor });
      // The notification gets a copy of the report that carries the amount of this payment. For a
      // report of 5000 confirmed with a payment of 2000, it says 2000.
      notifyOfPayment(call, "payment_confirmed", { ...report, amountMinor: paymentAmountMinor });
      return confirmationAnswer(records, payment);
    },
  },

  eligibleInvoices: {
    allow: seesReport,
    run: (call, { reportId }) => {
      const { records } = call;
      const report = neededReport(records, reportId);
      const { memberId, currency } = report;
      const owing = records.where(invoices, { memberId, currency, status: "active" }).flatMap((invoice) => {
        // The allocated amount below is derived from this one: an invoice of 5000 with 1500
        // outstanding shows 3500 allocated.
        const outstandingAmountMinor = outstandingAmount(records, invoice);
        // Returning an empty array makes flatMap drop an invoice that is settled in full.
        if (outstandingAmountMinor === 0) return [];
        return {
          invoiceId: invoice.id,
          invoiceReference: invoice.invoiceReference,
          branchId: invoice.branchId,
          branchName: records.get(branches, invoice.branchId)?.name ?? "Unknown branch",
          currency: invoice.currency,
          issuedAmountMinor: invoice.amountMinor,
          allocatedAmountMinor: invoice.amountMinor - outstandingAmountMinor,
          outstandingAmountMinor,
        };
      });
      // Reversing before slicing decides which invoices the cap cuts off: of 250 owing, the last
      // 200 found are returned, the latest found first.
      return { reportId, invoices: owing.toReversed().slice(0, ELIGIBLE_INVOICES_MAX) };
    },
  },

  endpoints: {
    available: {
      allow: seesReport,
      run: (call, { reportId }) => {
        const { records } = call;
        const { receivingBranchId: branchId } = neededReport(records, reportId);
        const places = receivingPlaces(records, branchId).slice(0, ENDPOINTS_MAX);
        // Only these three fields of a place are passed on, and each entry carries the branch of
        // the report.
        return { endpoints: places.map(({ id, kind, label }) => ({ id, kind, label, branchId, identityReviewStatus: OWNER_ATTESTED })) };
      },
    },

    // The desk's payment form reads it too, so it needs no finance right.
    list: {
      run: ({ records }) => {
        // A place that serves several active branches appears here once for each of them, paired
        // with that branch.
        const served = records
          .where(branches, { status: "active" })
          .flatMap(({ id: branchId }) => receivingPlaces(records, branchId).map((place) => ({ place, branchId })));
        // Keying by id folds those repeats into one entry per place.
        const places = new Map(served.map(({ place }) => [place.id, place]));
        // The branches folded away are gathered again from the pairs, so a place serving two
        // branches gives one endpoint with two branchIds. The fingerprint is the first 16 hex
        // digits of a hash over the id alone, so a new label does not change it.
        return {
          endpoints: [...places.values()].map((place) => ({
            ...place,
            identityFingerprint: createHash("sha256").update(place.id).digest("hex").slice(0, 16),
            identityReviewStatus: OWNER_ATTESTED,
            branchIds: served.filter((at) => at.place.id === place.id).map(({ branchId }) => branchId),
          })),
        };
      },
    },
  },
});

/**
 * Null stands for a field that was not given, and checkEvidence counts on that.
 */
type Evidence = { evidenceKind: string | null; evidenceReference: string | null; receivingEndpointId: string | null; externalReference: string | null };

/** The drawer's handover proves cash; all other money needs the record of the place where it arrived. */
function checkEvidence(records: Records, { method, receivingBranchId }: PaymentReport, evidence: Evidence): void {
  const { evidenceKind, evidenceReference, receivingEndpointId, externalReference } = evidence;
  // Only null counts as missing, so an empty string is counted as given.
  const given = [evidenceKind, evidenceReference, receivingEndpointId, externalReference].filter((value) => value !== null).length;
  if (method === "cash") {
    if (given > 0) refuse(400, "A cash payment carries no receiving endpoint and no other evidence.");
    return;
  }
  // Four given fields already include the endpoint; the null test is there to narrow its type for
  // the call below.
  if (given < 4 || receivingEndpointId === null) refuse(400, "Money other than cash needs its receiving endpoint, its evidence and its reference.");
  // A place that exists but serves only other branches is refused too.
  if (!isReceivingPlace(records, receivingEndpointId, receivingBranchId)) refuse(400, "This receiving endpoint does not serve the branch of the report.");
}
