/*
 * Carries one capture through choosing, reviewing and sending its allocation. The invoices and
 * branches are read from the API, and the user's picks are resolved against them on each render. A
 * review freezes the prepared payload and rows, and confirming sends exactly that. After the
 * server accepts, the capture is marked as allocated in the list that the caller owns.
 */
import { useState } from "react";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import type { EnteredSum } from "@/features/finance/kit/attempt/send-button";
import { useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type AmendableQuery, useOnlineQuery } from "@/ui/loading/online-query";
import { type AllocationPayload, type Capture, eligibleInvoicesFor, prepareAllocation, receivingBranchId, startAmount } from "./capture";

export type CaptureAllocation = {
  context: FinanceSectionContext;
  capture: Capture;
  canAllocate: boolean;
  /** Changes the list of captured payments. */
  amend: AmendableQuery<Capture[]>["amend"];
  host: FormHost;
};

/** What was reviewed and is sent as it stands. */
type Review = Exclude<PreparedWrite<AllocationPayload>, { problem: string }> & { sum: EnteredSum };

export function useCaptureAllocation({ context: { accountId, businessId }, capture, amend }: CaptureAllocation) {
  const captureId = capture.id;
  const api = () => requireBusinessApi(businessId);
  const register = useOnlineQuery(async () => (await api().membershipInvoices.list()).invoices, [businessId]);
  const branches = useOnlineQuery(() => api().branches.list(), [businessId]);
  const [invoiceId, setInvoiceId] = useState<string | null>(null);
  const [pickedBranchId, setPickedBranchId] = useState<string | null>(null);
  // Runs once, so a later render does not overwrite what the user typed. The field starts at the
  // full captured amount.
  const [amount, setAmount] = useState(() => startAmount(capture));
  const [reviewed, setReview] = useState<Review | null>(null);
  const form = useFinanceAttempt<AllocationPayload>({ accountId, businessId, command: "rzp-allocate", targetId: captureId });
  const write = async (idempotencyKey: string, { invoiceId, amountMinor, ...money }: AllocationPayload) => {
    // The rest of the payload, retainedAdvanceMinor and receivingBranchId, goes beside the single
    // allocation. A rejected call throws here, before the list is touched.
    await api().razorpayPayments.captures.allocate({ captureId, idempotencyKey, allocations: [{ invoiceId, amountMinor }], ...money });
    amend((captures) => captures.map((held) => (held.id === captureId ? { ...held, allocated: true } : held)));
  };

  const eligible = eligibleInvoicesFor(register.data ?? [], capture);
  // Looked up among the eligible invoices on each render instead of being stored. If a reload
  // drops the chosen one, for instance because it was paid meanwhile, this turns undefined and the
  // review asks for an invoice again.
  const invoice = eligible.find(({ id }) => id === invoiceId);
  const branchId = receivingBranchId(pickedBranchId, invoice, branches.data);
  // A refusal leads back to the choices, which are made of the newest records.
  const review = form.failure ? null : reviewed;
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
    review,
    backToChoices: () => setReview(null),
    reviewAllocation: () => {
      const prepared = prepareAllocation({ invoice, amount, branchId }, capture);
      if ("problem" in prepared) return form.setValidation(prepared.problem);
      // What an earlier allocation was refused for says nothing about this one.
      form.startNew();
      // The typed amount and the branch name are copied now, so that they match the payload even
      // if the fields or the branch list change afterwards.
      setReview({ ...prepared, sum: { amount, currency: capture.currency, branch: branches.data?.find(({ id }) => id === branchId)?.name } });
    },
    form: {
      ...form,
      // Starting over must also drop the review; otherwise the old payload would still be up for
      // confirmation once the failure is cleared.
      startNew: () => {
        form.startNew();
        setReview(null);
      },
    },
    write,
    // Does nothing while there is no review, which includes the time after a refusal.
    confirm: () => review && sendPrepared<AllocationPayload>(review, { form, write }),
  };
}
