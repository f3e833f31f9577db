/*
 * Plays what staff do with banked cash: verifying a deposit, correcting that, recording a loss,
 * finding a loss again, and deciding on such a find. The four errands that start from a deposit
 * share a path: openDeposit draws a suitable one, depositWrite supplies the hook and the button,
 * and sendMoney gets both with the fields to fill and the expected trace. The two decisions start
 * from the open requests and go through sendOnce. In the first four the worker's mark is typed
 * into the form and sought in the trace, which ties the record to its errand.
 */
import type { CashDeposit } from "@/features/finance/cash/cash-records";
import { standingVerification } from "@/features/finance/cash/deposits/deposit-rules";
import { useDeposit } from "@/features/finance/cash/deposits/use-deposit";
import { useReclassificationRequests } from "@/features/finance/cash/deposits/use-reclassification-requests";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { openSession } from "./cash";
import { type Errand, pickOne, type Trace, type Worker } from "./errand";
import { minorOf, partOf, sendMoney, someOf } from "./money-form";
import { sendOnce } from "./single-write";

export const verifyDeposit: Errand = async (worker) => {
  const { mark } = worker;
  const { deposit, sessionId } = await openDeposit(worker, ({ outstandingAmountMinor }) => outstandingAmountMinor > 0);
  // The same value goes into the form and, through minorOf, into the trace, so the two cannot
  // drift apart.
  const verifiedAmount = partOf(worker, deposit.outstandingAmountMinor);
  await sendMoney(worker, {
    ...depositWrite(worker, { deposit, sessionId, way: "verifying" }),
    fill: [({ change }) => change({ verifiedAmount, accountReference: "Current account", bankReference: mark, citation: "Statement" })],
    trace: { kind: "depositVerifications", where: { bankTransactionReference: mark, amountMinor: minorOf(verifiedAmount) } },
  });
};

/** Takes a bank credit back that was recorded in error. */
export const correctDeposit: Errand = async (worker) => {
  const { mark } = worker;
  // This filter is what lets the trace below use the id of the standing verification without a
  // check for undefined.
  const { deposit, sessionId } = await openDeposit(worker, (one) => standingVerification(one) !== undefined);
  await sendMoney(worker, {
    ...depositWrite(worker, { deposit, sessionId, way: "correcting" }),
    fill: [({ change }) => change({ correctionReason: mark })],
    trace: { kind: "depositVerifications", where: { id: standingVerification(deposit)!.id, correction: { reason: mark } } },
  });
};

export const loseDeposit: Errand = async (worker) => {
  const { mark } = worker;
  const { deposit, sessionId } = await openDeposit(worker, ({ outstandingAmountMinor }) => outstandingAmountMinor > 0);
  // Drawn from what is still outstanding, which the filter above keeps over zero.
  const discrepancyAmount = someOf(worker, deposit.outstandingAmountMinor);
  await sendMoney(worker, {
    ...depositWrite(worker, { deposit, sessionId, way: "losing" }),
    fill: [({ change }) => change({ discrepancyAmount, discrepancyReason: mark })],
    trace: { kind: "depositDiscrepancies", where: { reason: mark, amountMinor: minorOf(discrepancyAmount) } },
  });
};

/** What marks a bank credit that turned up late, also of the one that waits for a decision in the sample gym; other credits name another account. */
const FOUND = { accountReference: "Current account ending 4417" };

export const findLostDeposit: Errand = async (worker) => {
  const { random, mark } = worker;
  // A deposit without discrepancies has no loss to reclassify, and pickOne below would end the
  // errand.
  const { deposit, sessionId } = await openDeposit(worker, ({ discrepancies }) => discrepancies.length > 0);
  const { id: discrepancyId } = pickOne(worker, deposit.discrepancies);
  // The literal types matter: as plain strings these would not fit the form's field.
  const reclassifyAs = random.pick(["verified_deposit", "physical_return"] as const);
  await sendMoney(worker, {
    ...depositWrite(worker, { deposit, sessionId, way: "reclassifying" }),
    fill: [({ change }) => change({ discrepancyId, reclassifyAs, reclassificationReason: mark, ...FOUND, bankReference: mark, citation: "Statement" })],
    trace: { kind: "depositReclassifications", where: { discrepancyId, reason: mark } },
  });
};

export const approveFoundDeposit: Errand = (worker) => decideOnFoundDeposit(worker, true);
export const rejectFoundDeposit: Errand = (worker) => decideOnFoundDeposit(worker, false);

/**
 * The approval and the rejection differ in the button pressed, in the status expected, and in
 * whether a further record must appear.
 */
async function decideOnFoundDeposit(worker: Worker, isApproved: boolean): Promise<void> {
  const { context, read } = worker;
  // Requests that this worker may not decide are dropped; if none remain, pickOne throws
  // NothingToDo.
  const { requests } = await read((api) => api.cashSessions.depositReclassificationRequests({}));
  const { id, kind, removalMovementId } = pickOne(
    worker,
    requests.filter(({ canDecide }) => canDecide),
  );
  // An approval has a second record made with it: a cash movement for a physical return, otherwise
  // a verification with the FOUND account. A rejection leaves this out of the trace.
  const effect: Trace =
    kind === "physical_return"
      ? { kind: "cashMovements", where: { returnsMovementId: removalMovementId, description: "Cash physically returned under actual handover" } }
      : { kind: "depositVerifications", where: { removalMovementId, ...FOUND } };
  await sendOnce(worker, {
    use: (host) => useReclassificationRequests(context.businessId, removalMovementId, host),
    // The id is that of the request, whereas the hook above is opened for its removal movement.
    press: ({ approve, reject }) => (isApproved ? approve(id) : reject(id)),
    writing: (form) => form,
    trace: { kind: "depositReclassifications", where: { id, status: isApproved ? "approved" : "rejected" }, with: isApproved ? effect : undefined },
  });
}

/**
 * Throws NothingToDo through pickOne when no deposit of the session passes the test.
 */
async function openDeposit(worker: Worker, isSuitable: (deposit: CashDeposit) => boolean) {
  const { session, deposits } = await openSession(worker);
  return { deposit: pickOne(worker, deposits.filter(isSuitable)), sessionId: session.id };
}

type DepositWrite = { deposit: CashDeposit; sessionId: string; way: "verifying" | "correcting" | "losing" | "reclassifying" };

/** While one write of a deposit is unclear, its card shows no other. */
function depositWrite({ context }: Worker, { deposit, sessionId, way }: DepositWrite) {
  return {
    use: (host: FormHost) => useDeposit({ context, deposit, sessionId, host }),
    // With nothing held, "verifying" shows form.verifying; if "losing" is held, form.losing is the
    // frame instead.
    frame: (form: ReturnType<typeof useDeposit>) => form[form.held ?? way],
    press: (form: ReturnType<typeof useDeposit>) => form[way].send(),
  };
}
