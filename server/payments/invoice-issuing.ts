/*
 * Bills membership periods and takes bills back. A request passes the checks of issueInvoice,
 * which settle the price and the branch, and recordInvoice then copies both into a new row, ties
 * it to the invoice that it replaces and lets it take money paid ahead. voidInvoice undoes that
 * taking by removing the allocations. Both work on the caller's records, and for a replacement the
 * void has to come first, because a second active invoice for a period is refused.
 */
import { members } from "@/server/records/members/member";
import type { MembershipPeriod } from "@/server/records/members/membership-period";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import { type Invoice, invoices } from "@/server/records/payments/invoices";
import { openingBalances } from "@/server/records/payments/opening-balance";
import { paymentAllocations } from "@/server/records/payments/payments";
import type { BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { nextReference } from "@/server/store/references";
import { refuse } from "@/server/store/refusal";
import { takeAdvances, type Writer } from "./payment-recording";

/**
 * The invoice in replaces has to be the row that voidInvoice returned: recordInvoice writes it
 * back whole, so an earlier copy would make it active again.
 */
type Issue = { period: MembershipPeriod; today: BusinessDate; replaces?: Invoice; endedPeriodReason?: string };

/** Bills a period at the price that its plan is offered for now. */
export function issueInvoice(writer: Writer, { period, today, replaces, endedPeriodReason }: Issue): Invoice {
  const { records } = writer;
  const member = records.need(members, period.memberId, "This member was not found.");
  if (member.status === "archived") refuse(409, "archived members cannot receive new invoices");
  if (member.homeBranchId === null) refuse(400, "member must have a home branch before invoicing");
  const price = offeredPrice(records, period);
  // A missing price ends here too, as when the period has no revision and no default plan of its
  // kind exists.
  if (!price?.offered) refuse(400, "membership plan is not currently offered");
  if (price.priceMinor === 0) refuse(400, "membership plan must have a positive price to invoice");
  if (records.where(invoices, { membershipPeriodId: period.id, status: "active" }).length > 0)
    refuse(409, "This membership period already has an active invoice.");
  // Last, because the application answers this refusal with the reason and sends the rest again.
  if (period.lastValidDate < today && !endedPeriodReason) refuse(409, "ended membership periods require an authorized exception reason");

  return recordInvoice(writer, { period, price, branchId: member.homeBranchId, replaces, endedPeriodReason });
}

type Recorded = { period: MembershipPeriod; price: PlanRevision; branchId: string; replaces?: Invoice; endedPeriodReason?: string };

export function recordInvoice(writer: Writer, { period, price, branchId, replaces, endedPeriodReason }: Recorded): Invoice {
  const { records, now, assignment } = writer;
  const invoice = records.put(invoices, {
    id: crypto.randomUUID(),
    invoiceReference: nextReference(records, "INV"),
    membershipPeriodId: period.id,
    memberId: period.memberId,
    branchId,
    planKind: period.planKind,
    planId: price.planId,
    planLabel: price.label,
    periodStartDate: period.startDate,
    periodLastValidDate: period.lastValidDate,
    amountMinor: price.priceMinor,
    currency: price.currency,
    issuedAt: now,
    issuedByAssignmentId: assignment.id,
    endedPeriodExceptionReason: endedPeriodReason ?? null,
    status: "active",
    voidedAt: null,
    voidedByAssignmentId: null,
    voidReason: null,
    replacesInvoiceId: replaces?.id ?? null,
    replacementInvoiceId: null,
  });
  if (replaces) records.put(invoices, { ...replaces, replacementInvoiceId: invoice.id });
  takeAdvances(writer, invoice);
  return invoice;
}

/** What the invoice had taken of its member's advances is theirs again. A balance that was used up stays ended: a new one takes its place. */
export function voidInvoice({ records, now, assignment }: Writer, invoice: Invoice, reason: string): Invoice {
  for (const { id, paymentId, amountMinor } of records.where(paymentAllocations, { invoiceId: invoice.id })) {
    records.remove(paymentAllocations, id);
    // An allocation holds the id of an opening balance in the same field as that of a payment. For
    // a payment nothing is found here, and removing the allocation is enough to free its money.
    const balance = records.get(openingBalances, paymentId);
    // Only the part that this invoice took comes back. Of an advance of 100,000 that gave 60,000
    // here and 40,000 to another invoice, the new balance holds 60,000.
    if (balance) records.put(openingBalances, { ...balance, id: crypto.randomUUID(), amountMinor, corrections: [], createdAt: now, createdBy: assignment.id });
  }
  return records.put(invoices, { ...invoice, status: "voided", voidedAt: now, voidedByAssignmentId: assignment.id, voidReason: reason });
}

/** A period without a revision was recorded while the default plan of its duration had no price. */
function offeredPrice(records: Records, period: MembershipPeriod): PlanRevision | undefined {
  const recorded = records.get(planRevisions, period.planRevisionId);
  const planId = recorded?.planId ?? records.where(membershipPlans, { planKind: period.planKind, legacyDefault: true })[0]?.id;
  // The last revision counts, not the one that the period was recorded with: a period recorded at
  // 150,000 is billed 100,000 once its plan has been saved at that price.
  return planId === undefined ? undefined : records.where(planRevisions, { planId }).at(-1);
}
