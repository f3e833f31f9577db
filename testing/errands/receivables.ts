/*
 * Works through the money owed to a gym: confirming, resolving and following up reported payments,
 * settling invoices from online captures, and recording or correcting opening balances. An errand
 * reads the current lists, picks something that can be acted on, and gives sendMoney the hook, the
 * hands that fill it, the button and the trace. The hands run in order with a draw between them,
 * so a later one can use what an earlier one brought about. The mark goes into a reference, reason
 * or note where the form has one, and the trace finds the record by it.
 */
import { amountText } from "@/features/finance/kit/fields/parse-rupees";
import { useCorrectBalance } from "@/features/finance/opening-balances/use-correct-balance";
import { useRecordBalance } from "@/features/finance/opening-balances/use-record-balance";
import type { PaymentReport } from "@/features/finance/payments/payment-report";
import { duplicateCandidates } from "@/features/finance/payments/payment-resolution";
import { useConfirmation } from "@/features/finance/payments/use-confirmation";
import { useFollowUps } from "@/features/finance/payments/use-follow-ups";
import { useResolution } from "@/features/finance/payments/use-resolution";
import { useCaptureAllocation } from "@/features/finance/razorpay/use-capture-allocation";
import { type Errand, pickOne, type Worker } from "./errand";
import { sendMoney } from "./money-form";

export const confirmPayment: Errand = async (worker) => {
  const { context, random, mark } = worker;
  const report = await openReport(worker);
  // A cash payment is traced by its report alone; for other methods the trace also asks for the
  // mark as external reference.
  const evidence = report.method === "cash" ? {} : { externalReference: mark };
  // What stands nowhere else in the payments of this report.
  const portion = random.chance(0.5) ? {} : { portion: `1.${String(random.between(1, 99)).padStart(2, "0")}` };
  // The first hand may type a portion, such as "1.07" for a draw of 7. The second copies the
  // portion then drawn into amount and advance, so the figures agree even when none was typed and
  // the form's own stands.
  await sendMoney(worker, {
    use: (host) => useConfirmation({ context, report, amend: () => undefined, host }),
    frame: (form) => form,
    // Waits just for loading to end. A list that failed to load passes too, and then pickOne gets
    // an empty list of endpoints.
    isReady: ({ invoices, endpoints }) => invoices.status !== "loading" && endpoints.status !== "loading",
    fill: [
      ({ change, endpoints }) => {
        // Cash goes to no endpoint, hence null; other methods need one from the list the form has
        // read.
        const endpointId = report.method === "cash" ? null : pickOne(worker, endpoints.data ?? []).id;
        change({ ...portion, endpointId, evidenceReference: "Statement", externalReference: mark });
      },
      ({ change, draft }) => change({ amount: draft.portion, advance: draft.portion }),
    ],
    press: ({ confirm }) => confirm(),
    trace: { kind: "payments", where: { reportId: report.id, ...evidence } },
  });
};

export const resolveReport: Errand = async (worker) => {
  const { context, mark, read } = worker;
  const { reports } = await read((api) => api.membershipPayments.queue());
  // Takes reports that can be closed as not paid, or as a duplicate if there is another report to
  // keep. A report that may be linked but has no candidate is passed over.
  const report = pickOne(
    worker,
    reports.filter((one) => one.canResolveNotPaid || (one.canLinkDuplicate && duplicateCandidates(one, reports).length > 0)),
  );
  // The hook gets the same reports the filter used. The first candidate becomes the one to keep,
  // and where there is none keptReportId is null.
  await sendMoney(worker, {
    use: (host) => useResolution({ context, report, amend: () => undefined, host }, reports),
    frame: (form) => form,
    fill: [({ change, candidates }) => change({ reason: mark, citation: "Statement of the bank", keptReportId: candidates[0]?.id ?? null })],
    press: ({ resolve }) => resolve(),
    trace: { kind: "paymentResolutions", where: { reportId: report.id, reason: mark } },
  });
};

export const followUpReport: Errand = async (worker) => {
  const { context, mark } = worker;
  const report = await openReport(worker);
  // A report may gather several follow-ups, so the trace needs the note as well as the report's
  // id.
  await sendMoney(worker, {
    use: (host) => useFollowUps({ context, report, amend: () => undefined, host }),
    frame: (form) => form,
    fill: [({ setNote }) => setNote(mark)],
    press: ({ add }) => add(),
    trace: { kind: "paymentFollowUps", where: { reportId: report.id, note: mark } },
  });
};

/** Settles an invoice with money that was paid online. */
export const allocateCapture: Errand = async (worker) => {
  const { context, read } = worker;
  const { captures } = await read((api) => api.razorpayPayments.captures.list());
  // Leaves out captures that are already allocated and those made in test mode.
  const capture = pickOne(
    worker,
    captures.filter(({ allocated, testMode }) => !allocated && !testMode),
  );
  // The order of the hands matters: the invoice has to be chosen and drawn before its outstanding
  // amount can be read, and the amount set before the review. The smaller sum is typed, so 50000
  // minor units outstanding against a capture of 30000 gives 30000, more than neither side has.
  await sendMoney(worker, {
    use: (host) => useCaptureAllocation({ context, capture, canAllocate: true, amend: () => undefined, host }),
    frame: (form) => form,
    isReady: ({ register, branches }) => register.status !== "loading" && branches.status !== "loading",
    fill: [
      ({ eligible, setInvoiceId }) => setInvoiceId(pickOne(worker, eligible).id),
      ({ invoice, setAmount }) => setAmount(amountText(Math.min(invoice!.outstandingAmountMinor, capture.amountMinor))),
      ({ reviewAllocation }) => reviewAllocation(),
    ],
    press: ({ confirm }) => confirm(),
    trace: { kind: "payments", where: { externalReference: capture.providerPaymentId } },
  });
};

export const recordBalance: Errand = async (worker) => {
  const { context, mark, amount, read } = worker;
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  // The kind is chosen in a hand of its own, so that the other fields are typed into the form as
  // drawn for that kind.
  await sendMoney(worker, {
    use: (host) => useRecordBalance({ context, host }),
    frame: (form) => form,
    fill: [
      ({ chooseKind }) => chooseKind("supplier_due"),
      ({ change }) => change({ branchId, supplier: "Water supplier", amount, cutover: "2031-01-01", reference: mark }),
    ],
    press: ({ record }) => record(),
    trace: { kind: "openingBalances", where: { reference: mark } },
  });
};

export const correctBalance: Errand = async (worker) => {
  const { context, random, mark, amount, read } = worker;
  const { items } = await read((api) => api.openingBalances.list());
  const balance = pickOne(worker, items);
  // "replace" stands twice to weight the pick towards it.
  const action = random.pick(["replace", "replace", "void"] as const);
  // The balance exists beforehand, so its id alone would prove nothing; the trace looks for a
  // correction that carries the mark as its reason. The amount is typed for a void as well.
  await sendMoney(worker, {
    use: (host) => useCorrectBalance({ context, balance, amend: () => undefined, host }),
    frame: (form) => form,
    fill: [({ change }) => change({ action, amount, reason: mark })],
    press: ({ correct }) => correct(),
    trace: { kind: "openingBalances", where: { id: balance.id, corrections: [{ reason: mark }] } },
  });
};

/**
 * Takes from the whole queue without a filter; confirming and following up both start here, while
 * resolving picks by stricter terms.
 */
async function openReport(worker: Worker): Promise<PaymentReport> {
  return pickOne(worker, (await worker.read((api) => api.membershipPayments.queue())).reports);
}
