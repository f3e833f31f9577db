/*
 * Answers the API calls that list, issue, replace and void membership invoices. Each call first
 * passes its own check of rights, then looks up its records and leaves the writing to issueInvoice
 * and voidInvoice. Replacing and voiding share neededVoidable, and both end by offering freed
 * money to the member's open invoices. The three writing calls carry a request key, so that a
 * repeated request can be answered as a replay.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { type Invoice, invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { confirmedAmount, paymentAllocations } from "@/server/records/payments/payments";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { sumOf, totalOf } from "@/server/store/sums";
import { holdsAnywhere } from "@/server/team/finance-rights";
import { issueInvoice, voidInvoice } from "./invoice-issuing";
import { settleFromAdvances } from "./payment-recording";

export const membershipInvoicesFamily = family("membershipInvoices", {
  list: {
    // A right at one branch is enough to ask; the rows are then cut down to the branches where it
    // is held.
    allow: (call) => holdsAnywhere(call, "membership_invoices.read"),
    run: (call) => {
      const { records } = call;
      const readable = records.all(invoices).filter(({ branchId }) => call.holds("membership_invoices.read", branchId));
      // Newest first, in the reverse of the stored order.
      const rows = readable.toReversed().map((invoice) => ({
        ...invoiceAnswer(records, invoice),
        confirmedAmountMinor: confirmedAmount(records, invoice.id),
        outstandingAmountMinor: outstandingAmount(records, invoice),
        canVoid: canVoid(call, invoice),
      }));
      // Totals come from the filtered rows, so they never include an invoice that the caller may
      // not read.
      return { invoices: rows, outstandingByCurrency: totalsByCurrency(rows) };
    },
  },

  issue: {
    allow: mayIssue,
    key: { field: "requestKey", space: "membershipInvoices.issue" },
    run: (call, { membershipPeriodId, replacesInvoiceId, endedPeriodExceptionReason }) => {
      const { records, today } = call;
      const period = records.need(membershipPeriods, membershipPeriodId, "This membership period was not found.");
      const replaces = replacesInvoiceId === undefined ? undefined : records.need(invoices, replacesInvoiceId, "The replaced invoice was not found.");
      if (replaces && replaces.membershipPeriodId !== period.id) refuse(400, "The replaced invoice belongs to another membership period.");
      // An invoice has at most one successor. A second one would overwrite the link that
      // recordInvoice sets on the replaced row.
      if (replaces && (replaces.status === "active" || replaces.replacementInvoiceId !== null))
        refuse(409, "Only a voided invoice without a successor can be replaced.");
      const invoice = issueInvoice(call, { period, today, replaces, endedPeriodReason: endedPeriodExceptionReason });
      return { invoice: invoiceAnswer(records, invoice), replayed: false };
    },
  },

  replace: {
    allow: isOwner,
    key: { field: "requestKey", space: "membershipInvoices.replace" },
    run: (call, { invoiceId, reason, endedPeriodExceptionReason }) => {
      const { records, today } = call;
      const invoice = neededVoidable(call, invoiceId);
      const period = records.need(membershipPeriods, invoice.membershipPeriodId, "This membership period was not found.");
      // Voiding comes before issuing, since the period would otherwise still have an active
      // invoice and the successor would be refused. The returned row is passed on because it is
      // written back with the successor's id.
      const replaces = voidInvoice(call, invoice, reason);
      // The reason for replacing also serves as the reason for billing an ended period, so staff
      // need not give a second one.
      const successor = issueInvoice(call, { period, today, replaces, endedPeriodReason: endedPeriodExceptionReason ?? reason });
      // After the successor, which thereby has first claim on the freed money. If 150,000 comes
      // back and the successor costs 100,000, the member's other invoices can get 50,000.
      settleFromAdvances(call, invoice);
      return { invoice: invoiceAnswer(records, successor), replayed: false };
    },
  },

  void: {
    allow: (call, { invoiceId }) => {
      const invoice = call.records.get(invoices, invoiceId);
      // With an unknown id there is no branch to check. Whoever holds the right somewhere gets
      // through and is told that the invoice was not found.
      return invoice ? call.holds("membership_invoices.void", invoice.branchId) : holdsAnywhere(call, "membership_invoices.void");
    },
    key: { field: "requestKey", space: "membershipInvoices.void" },
    run: (call, { invoiceId, reason }) => {
      const { records } = call;
      const voided = voidInvoice(call, neededVoidable(call, invoiceId), reason);
      settleFromAdvances(call, voided);
      return { invoice: invoiceAnswer(records, voided), replayed: false };
    },
  },
});

/** At the branch that will bill. A member without a home branch is refused for that, not for a missing right. */
function mayIssue(call: GymCall, { membershipPeriodId }: { membershipPeriodId: string }): boolean {
  const memberId = call.records.get(membershipPeriods, membershipPeriodId)?.memberId;
  const branchId = call.records.get(members, memberId)?.homeBranchId ?? null;
  // An unknown period also ends up without a branch here, and the call then refuses it as not
  // found.
  return branchId === null ? holdsAnywhere(call, "membership_invoices.issue") : call.holds("membership_invoices.issue", branchId);
}

/**
 * Gives back the invoice or refuses, so callers can go straight on to the void. The right at the
 * invoice's branch is checked again as part of canVoid.
 */
function neededVoidable(call: GymCall, invoiceId: string): Invoice {
  const invoice = call.records.need(invoices, invoiceId, "This invoice was not found.");
  return canVoid(call, invoice) ? invoice : refuse(409, "This invoice is voided already or has confirmed payments.");
}

/** Money that was confirmed for the invoice binds it; an advance that it took by itself goes back. */
function canVoid({ holds, records }: GymCall, { id: invoiceId, status, branchId }: Invoice): boolean {
  // An invoice without allocations counts as unbound, because every is true for an empty list. One
  // allocation that is not from an advance is enough to bind it.
  const isUnbound = () => records.where(paymentAllocations, { invoiceId }).every(({ fromAdvance }) => fromAdvance);
  return status === "active" && holds("membership_invoices.void", branchId) && isUnbound();
}

function invoiceAnswer(records: Records, invoice: Invoice) {
  // The four fields taken out by name stay on the server; the rest of the row goes into the
  // answer.
  const { planId: _, planLabel: __, issuedByAssignmentId: ___, endedPeriodExceptionReason: ____, ...fields } = invoice;
  const member = records.get(members, invoice.memberId);
  return {
    ...fields,
    referenceKind: "internal_non_statutory" as const,
    memberNumber: member?.memberNumber ?? "-",
    memberName: member?.displayName ?? "Unknown member",
    branchName: records.get(branches, invoice.branchId)?.name ?? "Unknown branch",
  };
}

type Owed = { status: string; currency: CurrencyCode; amountMinor: number; confirmedAmountMinor: number; outstandingAmountMinor: number };

function totalsByCurrency(rows: readonly Owed[]) {
  // Voided invoices keep their amount in the row, so they have to be left out before adding up.
  const active = rows.filter(({ status }) => status === "active");
  // Amounts are added within one currency only. An invoice of 150,000 with 40,000 confirmed adds
  // 110,000 to what its currency still has outstanding.
  return [...Map.groupBy(active, ({ currency }) => currency)].map(([currency, owed]) => ({
    currency,
    issuedAmountMinor: totalOf(owed),
    confirmedAmountMinor: sumOf(owed, ({ confirmedAmountMinor }) => confirmedAmountMinor),
    outstandingAmountMinor: sumOf(owed, ({ outstandingAmountMinor }) => outstandingAmountMinor),
    invoiceCount: owed.length,
  }));
}
