/*
 * Holds the rules that turn a captured Razorpay payment into an allocation against a membership
 * invoice, without calling the API or keeping state. The collection state decides first whether
 * allocation is open at all; then each capture gets a reason against allocating, or null, and that
 * reason also goes into its row. For a capture that is open, the eligible invoices, the start
 * amount and the receiving branch feed a draft, which ends as either one problem sentence or a
 * payload with the rows to confirm. Sums are compared in minor units of the capture's currency;
 * only the form's amount is text.
 */
import type { ApiClient } from "@/api/staff-api";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { amountText, parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { RecordRowProps } from "@/features/finance/kit/records/record-row";
import { formatDayOf } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type Capture = Awaited<ReturnType<ApiClient["razorpayPayments"]["captures"]["list"]>>["captures"][number];
export type AllocatableInvoice = Awaited<ReturnType<ApiClient["membershipInvoices"]["list"]>>["invoices"][number];

type CollectionState = { mode: "manual_upi" | "razorpay" | "cash"; razorpayAvailable: boolean };

/**
 * Availability is tested before the mode, so a gym set to "razorpay" on a server that lacks it
 * still gets allocationOpen false. Only the last return opens allocation.
 */
export function stateHeading({ mode, razorpayAvailable }: CollectionState): { heading: string; body: string; allocationOpen: boolean } {
  if (!razorpayAvailable) {
    return {
      heading: "Razorpay is not enabled on this server",
      body: "Until the server records payment captures, this page cannot read or allocate anything.",
      allocationOpen: false,
    };
  }
  if (mode !== "razorpay") {
    return {
      heading: "Razorpay payments are kept as evidence",
      body: "Your gym does not collect through Razorpay right now, so captures are evidence only. They can be allocated once the gym collects through Razorpay.",
      allocationOpen: false,
    };
  }
  return {
    heading: "Your gym collects through Razorpay",
    body: "An unallocated capture can be applied to a membership invoice, split between the invoice and any amount kept as advance.",
    allocationOpen: true,
  };
}

export const testModeCaptureReason = "Test-mode payment, cannot settle invoices";

/** Null when the capture can be allocated. */
export function noAllocateReason(
  { allocated, testMode }: Pick<Capture, "allocated" | "testMode">,
  state: CollectionState,
  canAllocate: boolean,
): string | null {
  // The first match wins, going from what blocks the whole gym to what blocks this capture. A test
  // payment that is already allocated therefore reads "Already allocated", and the test-mode
  // reason appears only when nothing else stands in the way.
  if (!stateHeading(state).allocationOpen) return "Not available";
  if (!canAllocate) return "View only";
  if (allocated) return "Already allocated";
  return testMode ? testModeCaptureReason : null;
}

/**
 * A null reason is filtered out of the meta text, so an open capture shows just its payment id and
 * day with no dangling separator. Test mode outranks allocation in the status: an allocated test
 * payment still shows "Test".
 */
export function describeCapture(capture: Capture, reason: string | null): RecordRowProps {
  const { amountMinor, currency, providerPaymentId, recordedAt, testMode, allocated } = capture;
  return {
    title: formatMinorCurrency(amountMinor, currency),
    meta: [providerPaymentId, formatDayOf(recordedAt), reason].filter(Boolean).join(" · "),
    status: testMode ? "Test" : allocated ? "Allocated" : "Unallocated",
    statusTone: testMode ? "warning" : allocated ? "success" : "info",
  };
}

export function eligibleInvoicesFor(invoices: readonly AllocatableInvoice[], { currency }: Pick<Capture, "currency">): readonly AllocatableInvoice[] {
  // Later checks compare the capture and the invoice as bare minor units with no conversion, so an
  // invoice in another currency must never get this far.
  return invoices.filter((invoice) => invoice.status === "active" && invoice.currency === currency && invoice.outstandingAmountMinor > 0);
}

type Branch = { id: string; name: string };

/** The branch that takes the money: the one that was picked, else the invoice's, else the first that the caller may choose. */
export function receivingBranchId(picked: string | null, invoice: { branchId: string } | undefined, branches: readonly Branch[] | null): string | null {
  // Without a branch list a pick cannot be checked, so it is ignored and the invoice's own branch
  // stands, or null when no invoice is chosen.
  if (!branches || branches.length === 0) return invoice?.branchId ?? null;
  const wanted = picked ?? invoice?.branchId;
  // A wanted branch that is not in the list gives way to the first one: with branches A and B and
  // an invoice of branch C, the result is A.
  return branches.find(({ id }) => id === wanted)?.id ?? branches[0]?.id ?? null;
}

export function startAmount({ amountMinor, currency }: Pick<Capture, "amountMinor" | "currency">): string {
  return amountText(amountMinor, currency);
}

export type AllocationPayload = { invoiceId: string; amountMinor: number; retainedAdvanceMinor: number; receivingBranchId: string };

type AllocationDraft = { invoice: AllocatableInvoice | undefined; amount: string; branchId: string | null };

export function prepareAllocation({ invoice, amount, branchId }: AllocationDraft, capture: Capture): PreparedWrite<AllocationPayload> {
  const { currency, providerPaymentId } = capture;
  const money = (minor: number) => formatMinorCurrency(minor, currency);
  if (!invoice) return { problem: "Choose the invoice to allocate to." };
  const amountMinor = parseRupeesToMinor(amount, currency);
  if (amountMinor === null) return { problem: "Enter the amount to allocate in rupees." };
  // Both limits are inclusive, so a capture may be used up entirely and an invoice settled
  // exactly. The capture is checked first, and its message is the one shown when both are
  // exceeded.
  if (amountMinor > capture.amountMinor) return { problem: `The amount cannot be more than the ${money(capture.amountMinor)} of this captured payment.` };
  const { id: invoiceId, invoiceReference, memberName, memberNumber, outstandingAmountMinor } = invoice;
  if (amountMinor > outstandingAmountMinor) {
    return { problem: `The amount cannot be more than the ${money(outstandingAmountMinor)} still outstanding on ${invoiceReference}.` };
  }
  // The check against the captured amount keeps this from going below zero. A capture of 150000
  // with 100000 allocated keeps 50000 as advance, and the two parts add up to the capture again.
  const retainedAdvanceMinor = capture.amountMinor - amountMinor;
  return {
    payload: { invoiceId, amountMinor, retainedAdvanceMinor, receivingBranchId: branchId ?? invoice.branchId },
    rows: [
      { label: "Razorpay payment", value: providerPaymentId },
      { label: "Captured amount", value: money(capture.amountMinor) },
      { label: "Member", value: `${memberName} (${memberNumber})` },
      { label: "Invoice", value: `${invoiceReference} · outstanding ${money(outstandingAmountMinor)}` },
      { label: "Allocate to invoice", value: money(amountMinor) },
      { label: "Kept as advance", value: money(retainedAdvanceMinor) },
    ],
  };
}
