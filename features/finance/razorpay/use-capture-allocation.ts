import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useSignalledQuery } from "@/ui/loading/use-signalled-query";
import {
  type AllocatableInvoice,
  type AllocationPayload,
  type Capture,
  eligibleInvoicesFor,
  prepareAllocation,
  receivingBranchId,
  startAmount,
} from "./capture";

export type CaptureAllocation = {
  context: FinanceSectionContext;
  capture: Capture;
  canAllocate: boolean;
  /** Another number asks for the newest records. */
  signal: number;
  host: FormHost;
};

/** What was reviewed and is sent as it stands; once refused, with the records that it was refused on. */
type Review = Exclude<PreparedWrite<AllocationPayload>, { problem: string }> & { refusedOn: Seen | null };
type Seen = { capture: Capture; invoices: readonly AllocatableInvoice[] | null };

export function useCaptureAllocation({ context: { accountId, businessId }, capture, signal, host: section }: CaptureAllocation) {
  const captureId = capture.id;
  const api = () => requireBusinessApi(businessId);
  const register = useSignalledQuery(signal, async () => (await api().membershipInvoices.list()).invoices, [businessId]);
  const branches = useSignalledQuery(signal, () => api().branches.list(), [businessId]);
  const [invoiceId, setInvoiceId] = useState<string | null>(null);
  const [pickedBranchId, setPickedBranchId] = useState<string | null>(null);
  const [amount, setAmount] = useState(() => startAmount(capture));
  const [held, setReview] = useState<Review | null>(null);
  const form = useFinanceAttempt<AllocationPayload>({ accountId, businessId, command: "rzp-allocate", targetId: captureId });
  const write = (idempotencyKey: string, { invoiceId, amountMinor, ...money }: AllocationPayload) =>
    api().razorpayPayments.captures.allocate({ captureId, idempotencyKey, allocations: [{ invoiceId, amountMinor }], ...money });

  const eligible = eligibleInvoicesFor(register.data ?? [], capture);
  const invoice = eligible.find(({ id }) => id === invoiceId);
  const branchId = receivingBranchId(pickedBranchId, invoice, branches.data);
  const seen = { capture, invoices: register.data };
  // A refused review goes once both lists were read again: then there is something new to choose from.
  const isOutdated = held?.refusedOn && held.refusedOn.capture !== capture && held.refusedOn.invoices !== register.data;
  const host = {
    ...section,
    onRefresh: () => {
      setReview((review) => review && { ...review, refusedOn: seen });
      section.onRefresh?.();
    },
  };
  return {
    register,
    branches,
    eligible,
    invoice,
    setInvoiceId,
    branchId,
    setPickedBranchId,
    amount,
    setAmount,
    review: isOutdated ? null : held,
    backToChoices: () => setReview(null),
    reviewAllocation: () => {
      const prepared = prepareAllocation({ invoice, amount, branchId }, capture);
      if ("problem" in prepared) return form.setValidation(prepared.problem);
      // What an earlier allocation was refused for says nothing about this one.
      form.startNew();
      setReview({ ...prepared, refusedOn: null });
    },
    form: {
      ...form,
      startNew: () => {
        form.startNew();
        setReview(null);
      },
    },
    write,
    host,
    confirm: () => held && void sendPrepared<AllocationPayload>(held, { form, write, host }),
  };
}
