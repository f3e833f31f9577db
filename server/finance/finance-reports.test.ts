/*
 * Runs the finance reports against the sample gym and checks their totals, their grouping and who
 * may read them. Money from members goes through the real report and confirm calls, while cash
 * movements and supplier records are put straight into the store. The tests share one gym and one
 * clock: the last test expects a `collected` row on the day for which the first one made its
 * payments, so the order matters. The spending test keeps to April 2031, apart from those payments
 * in March.
 */
import { randomUUID } from "node:crypto";
import { type CashMovement, cashMovements } from "@/server/records/cash";
import { claimReimbursements, supplierCreditReturns, supplierPayouts, type VerifiedMoney } from "@/server/records/suppliers";
import { gym, owner, reception, server } from "@/server/testing/sample-gym";

// A time of its own, in which nothing of the sample gym happened: 4 March 2031 in the gym's zone.
beforeAll(() => server.service.clock.set("2031-03-03T20:00:00Z"));

/**
 * Both ends of a range are included, so this covers exactly one day.
 */
const day = { from: "2031-03-04", to: "2031-03-04" };

/**
 * Reports a payment as the owner and confirms it in full at once. With an invoice, everything but
 * `advance` is allocated to it; without one the whole amount is kept as an advance. Either way the
 * allocations and the advance add up to the payment.
 */
async function pay(memberId: string, change: { amountMinor: number; method: "cash" | "upi" | "bank_transfer"; invoiceId?: string; advance?: number }) {
  const { amountMinor, method, invoiceId, advance = 0 } = change;
  const { endpoints } = await owner.api.membershipPayments.endpoints.list();
  // No time of arrival is told here, nor at the confirmation below, so the reports have to work
  // out the day from the method and the time of the report.
  const money = { amountMinor, currency: "INR" as const, method, reportedMoneyAt: null, reportedExternalReference: null };
  const { report } = await owner.api.membershipPayments.report({ memberId, receivingBranchId: gym.branchId, requestKey: randomUUID(), ...money });
  // Cash is confirmed without evidence; the other methods name a bank record and the endpoint that
  // received the money.
  const none = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };
  const record = { evidenceKind: "bank_record" as const, evidenceReference: "Line 1", receivingEndpointId: endpoints[0]?.id ?? "", externalReference: "UTR" };
  await owner.api.membershipPayments.confirm({
    reportId: report.id,
    requestKey: randomUUID(),
    reportedPortionMinor: amountMinor,
    paymentAmountMinor: amountMinor,
    retainedAdvanceMinor: invoiceId ? advance : amountMinor,
    actualMoneyAt: null,
    allocations: invoiceId ? [{ invoiceId, amountMinor: amountMinor - advance }] : [],
    ...(method === "cash" ? none : record),
  });
}

// The cash settles 150,000 of the invoice and leaves an advance of 10,000. The UPI payment has no
// invoice, so all its 70,000 are an advance. The transfer has no known day of arrival.
test("money paid at the desk was collected on the day of its report, and a transfer without a date stays apart", async () => {
  const member = gym.member();
  const { invoice } = await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(member.id).id, requestKey: randomUUID() });
  await pay(member.id, { amountMinor: 160_000, method: "cash", invoiceId: invoice.id, advance: 10_000 });
  await pay(member.id, { amountMinor: 70_000, method: "upi" });
  await pay(member.id, { amountMinor: 5_000, method: "bank_transfer" });

  const { rows } = await owner.api.financeReports.summary(day);
  const amounts = (metric: string) => rows.filter((row) => row.metric === metric).map(({ method, amountMinor, count }) => [method, amountMinor, count]);
  const atDesk = [
    ["cash", 160_000, 1],
    ["upi", 70_000, 1],
  ];
  // The transfer is missing here, because the day of its report does not tell when the money was
  // sent.
  expect(amounts("collected")).toEqual(atDesk);
  // The sample gym has one of 15,000 too.
  expect(amounts("undated_collections")).toEqual([["bank_transfer", 20_000, 2]]);
  // These go by the day of the report, not of the money, so the transfer of 5,000 is back, without
  // the sample gym's older one.
  expect(amounts("confirmed_report_portions")).toEqual([...atDesk, ["bank_transfer", 5_000, 1]]);
  // 160,000 in cash and 70,000 by UPI; the transfer belongs to no day.
  expect((await owner.api.financeReports.collectedByDay(day)).days).toEqual([{ date: "2031-03-04", currency: "INR", amountMinor: 230_000, count: 2 }]);
  const byPlan = async () => (await owner.api.financeReports.collectedByPlan(day)).plans.map(({ label, amountMinor, count }) => [label, amountMinor, count]);
  // The row without a plan holds the advances of two payments: 10,000 of the cash and 70,000 by
  // UPI.
  expect(await byPlan()).toEqual([
    ["Monthly", 150_000, 1],
    [null, 80_000, 2],
  ]);
  // A new invoice draws on the member's advances: 10,000 from the cash and 50,000 from the UPI
  // payment, hence 60,000 from two payments, with 20,000 of the UPI money left over. Both plans
  // are called Monthly but have separate rows, since the grouping goes by plan id and not by
  // label.
  await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(member.id, { priceMinor: 60_000 }).id, requestKey: randomUUID() });
  expect(await byPlan()).toEqual([
    ["Monthly", 150_000, 1],
    ["Monthly", 60_000, 2],
    [null, 20_000, 1],
  ]);
});

// A payout that names a cash movement describes the same money as that movement, so the spending
// summary may count it only once. The plain summary further down still shows the whole movements.
test("cash that left the drawer for a supplier or a claim is spent once, and refunds come off", async () => {
  const assignmentId = randomUUID();
  const recordedAt = "2031-04-02T06:00:00.000Z";
  // Builds a movement in cash. A corrected one keeps the amount first recorded, and the correction
  // stands beside it.
  const movement = (kind: CashMovement["kind"], amountMinor: number, corrected = false): CashMovement => ({
    id: randomUUID(),
    sessionId: randomUUID(),
    branchId: gym.branchId,
    currency: "INR",
    kind,
    direction: kind === "expense" ? "outflow" : "inflow",
    amountMinor,
    description: "Test",
    counterparty: null,
    handlerAssignmentId: assignmentId,
    recordedBy: assignmentId,
    recordedAt,
    evidenceReference: null,
    returnsMovementId: null,
    correction: corrected ? { reason: "Typing error", evidenceReference: null, correctedBy: assignmentId, correctedAt: recordedAt } : null,
  });
  // Used up entirely by the two payouts of 3,000 and 2,000 below, so nothing of it remains as a
  // cash expense.
  const paid = movement("expense", 5000);
  // 300 of it came back before the rest was paid out.
  const partlyPaid = movement("expense", 700);
  // The fields that payouts, returns and reimbursements share. As `actualMoneyAt` is null,
  // `recordedAt` is the only time that can place them in April.
  const verified = (amountMinor: number, cashMovementId: string | null = null): VerifiedMoney & { id: string; branchId: string } => {
    const evidence = { actualMoneyAt: null, evidenceKind: null, evidenceReference: null, accountReference: null, externalReference: null };
    return { id: randomUUID(), branchId: gym.branchId, amountMinor, currency: "INR", method: "cash", ...evidence, cashMovementId, recordedAt };
  };
  server.service.store.write(() => {
    for (const record of [
      paid,
      partlyPaid,
      movement("expense_return", 300),
      movement("expense", 900),
      movement("expense_return", 100),
      movement("expense", 77, true),
    ])
      gym.records.put(cashMovements, record);
    // It has no bill, so its category becomes "other"; the return below takes the same category
    // through `sourcePayoutId`.
    const advance = { ...verified(3000, paid.id), supplierId: randomUUID(), billId: null, settledMinor: 0, verifiedByAssignmentId: assignmentId };
    gym.records.put(supplierPayouts, advance);
    // The later spread wins: id, amount and cash movement are new, while the supplier and the
    // missing bill stay those of the advance.
    gym.records.put(supplierPayouts, { ...advance, ...verified(2000, paid.id) });
    gym.records.put(supplierPayouts, { ...advance, ...verified(400, partlyPaid.id) });
    gym.records.put(supplierCreditReturns, {
      ...verified(2000),
      supplierId: advance.supplierId,
      sourcePayoutId: advance.id,
      verifiedByAssignmentId: assignmentId,
    });
    gym.records.put(claimReimbursements, { ...verified(300), claimId: randomUUID(), paidByAssignmentId: assignmentId });
  });

  const { months, byCategory } = await owner.api.financeReports.spendingSummary({ from: "2031-04-01", to: "2031-04-30" });
  // Cash: 700 - 400 paid to the supplier - 300 returned + 900 - 100 = 800; the corrected 77 counts
  // as 0. Payouts: 3,000 + 2,000 + 400 = 5,400.
  const sources = { cashExpenseMinor: 800, supplierPayoutMinor: 5400, supplierReturnMinor: 2000, reimbursementMinor: 300, moneyInMinor: 0 };
  // 800 + 5,400 - 2,000 + 300 = 4,500 went out, and no member paid in April.
  expect(months).toEqual([{ month: "2031-04", currency: "INR", ...sources, moneyOutMinor: 4500, netMinor: -4500 }]);
  // "other" is 5,400 - 2,000 + 300 = 3,700. With the cash this makes the same 4,500 as the month.
  expect(byCategory).toEqual([
    { category: "other", currency: "INR", amountMinor: 3700 },
    { category: "cash", currency: "INR", amountMinor: 800 },
  ]);
  const { rows } = await owner.api.financeReports.summary({ from: "2031-04-01", to: "2031-04-30" });
  // Links to payouts play no part here: 5,000 + 700 + 900 + 0 = 6,600. The corrected movement is
  // one of the four, and its 77 appear as a correction.
  expect(rows.filter(({ metric }) => metric.startsWith("cash_")).map(({ metric, amountMinor, count }) => [metric, amountMinor, count])).toEqual([
    ["cash_expense", 6600, 4],
    ["cash_expense_return", 400, 2],
    ["cash_recording_corrections", 77, 1],
  ]);
});

test("a right opens its own register and no other", async () => {
  gym.withoutRights(reception);
  await expect(reception.api.financeReports.summary(day)).rejects.toMatchObject({ status: 403 });
  // Some finance right is enough for an answer, but this one is not among those that open a
  // register, so the answer is empty.
  gym.grant(reception, "finance.claim.submit_self");
  const nothing = await reception.api.financeReports.summary(day);
  expect([nothing.access, nothing.rows]).toEqual([{ invoices: false, payments: false, cash: false }, []]);
  gym.grant(reception, "finance.payment.report_pending");
  const payments = await reception.api.financeReports.summary(day);
  expect(payments.access.payments).toBe(true);
  // No `pending_reports`, as the reports of that day were confirmed in full, and no invoice or
  // cash metrics, as those registers stay closed.
  expect(new Set(payments.rows.map(({ metric }) => metric))).toEqual(new Set(["collected", "undated_collections", "confirmed_report_portions"]));
});
