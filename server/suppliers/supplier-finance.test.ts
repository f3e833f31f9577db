/*
 * Drives supplier finance through signed-in clients of one sample gym and checks statuses,
 * balances, refusals and rights. The gym and its data are shared by the tests, so newSupplier
 * makes a fresh supplier on each call and clerkAt clears the rights of the receptionist before
 * granting new ones. Amounts are in minor units, so 700 is ₹7.00. Within a test the steps build on
 * one another: leaving one out changes the numbers expected later.
 */
import { randomUUID } from "node:crypto";
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import { branches } from "@/server/records/gyms";
import { gym, reception, server } from "@/server/testing/sample-gym";
import type { Client } from "@/server/testing/test-server";

/**
 * A new key for each call; a repeated one would bring back the earlier answer instead of doing the
 * work.
 */
const key = () => ({ requestKey: randomUUID() });
const byTransfer = {
  method: "bank_transfer",
  actualMoneyAt: null,
  evidenceKind: "bank_record",
  evidenceReference: "Statement",
  accountReference: "Main",
  externalReference: "TX1",
  cashMovementId: null,
} as const;
/**
 * The movement is the proof here, so the bank fields are null; byTransfer is the reverse, with
 * those fields filled and no movement.
 */
const byCash = (cashMovementId: string) =>
  ({
    method: "cash",
    actualMoneyAt: null,
    evidenceKind: null,
    evidenceReference: null,
    accountReference: null,
    externalReference: null,
    cashMovementId,
  }) as const;

/** A new supplier, with the calls that most rules need. */
async function newSupplier() {
  const { api: owner } = server.signIn("owner@tovrek.test");
  // Takes the branch whose drawer is open, so that the cash tests can move money there.
  const branchId = (await owner.cashSessions.list()).sessions.find(({ state }) => state === "open")?.branch.id ?? "";
  // Names must differ by more than upper and lower case, and the gym is shared, hence the random
  // part.
  const { supplier } = await owner.supplierFinance.suppliers.create({ name: `Supplier ${randomUUID()}`, ...key() });
  const supplierId = supplier.id;
  const terms = { supplierId, branchId, category: "water", currency: "INR", reference: null, description: null, dueOn: null } as const;
  const bill = (amountMinor: number | null) =>
    owner.supplierFinance.bills.create({ ...terms, knowledge: amountMinor === null ? "awaiting_bill" : "billed", amountMinor, ...key() });
  // Null as billId records an advance: money that settles no bill and is credit at once.
  const pay = (billId: string | null, amountMinor: number) =>
    owner.supplierFinance.payouts.record({ supplierId, branchId, currency: "INR", billId, amountMinor, ...byTransfer, ...key() });
  // history answers one bill by its id, so reading it does not hang on the length limit of the
  // list.
  const rowOf = async (billId: string) => (await owner.supplierFinance.bills.history({ billId })).bill;
  return { owner, branchId, supplierId, bill, pay, rowOf };
}

/**
 * Compares the status alone; tests that care for the wording match data.error as well.
 */
const refused = (status: number) => ({ status });

test("a payout fills what its bill owes, and the rest is credit for a later bill", async () => {
  const { owner, supplierId, branchId, bill, pay, rowOf } = await newSupplier();
  const first = await bill(1_000);
  await pay(first.id, 400);
  expect(await rowOf(first.id)).toMatchObject({ status: "partially_paid", outstandingAmountMinor: 600 });
  // 600 is still owed, so 600 of the 1_600 settle the bill and 1_000 become credit.
  const { payoutId: sourcePayoutId, remainingCreditMinor } = await pay(first.id, 1_600);
  expect(remainingCreditMinor).toBe(1_000);
  expect(await rowOf(first.id)).toMatchObject({ status: "paid", paidAmountMinor: 1_000 });

  const later = await bill(500);
  const apply = (amountMinor: number) => owner.supplierFinance.credits.apply({ sourcePayoutId, billId: later.id, amountMinor, currency: "INR", ...key() });
  // The credit of 1_000 would do, but the bill owes 500, and no more than that can be applied to
  // it.
  await expect(apply(501)).rejects.toMatchObject(refused(400));
  await apply(500);
  // Credit counts as applied and not as paid, so the two stay apart even on a settled bill.
  expect(await rowOf(later.id)).toMatchObject({ status: "paid", paidAmountMinor: 0, appliedAmountMinor: 500 });

  const money = { sourcePayoutId, supplierId, branchId, currency: "INR", ...byTransfer } as const;
  await owner.supplierFinance.credits.verifyReturn({ ...money, amountMinor: 300, ...key() });
  // Of 1_000, 500 are applied and 300 returned. 200 are left, so 201 is one too many.
  await expect(owner.supplierFinance.credits.writeOff({ sourcePayoutId, amountMinor: 201, reason: "Closed", ...key() })).rejects.toMatchObject(refused(400));
  expect(await owner.supplierFinance.credits.writeOff({ sourcePayoutId, amountMinor: 200, reason: "Closed", ...key() })).toMatchObject({
    remainingCreditMinor: 0,
  });
  const { credits } = await owner.supplierFinance.credits.list();
  expect(credits.find((credit) => credit.sourcePayoutId === sourcePayoutId)).toMatchObject({
    amountMinor: 1_000,
    appliedAmountMinor: 500,
    returnedAmountMinor: 300,
    writtenOffAmountMinor: 200,
    remainingAmountMinor: 0,
  });
});

// One bill goes through seven steps, and two payouts are followed with it: 300 paid on the bill
// itself, and an advance of 500 of which 400 are applied.
test("what was paid on a bill or applied to it settles it anew whenever its amount changes, and what it does not need is credit", async () => {
  const { owner, bill, pay, rowOf } = await newSupplier();
  const { bills, credits } = owner.supplierFinance;
  const { id: billId, ...awaited } = await bill(null);
  expect(awaited).toMatchObject({ status: "awaiting_bill", effectiveAmountMinor: null, outstandingAmountMinor: null });
  // Until its amount is known, all that was paid on it counts for it.
  const { payoutId, remainingCreditMinor } = await pay(billId, 300);
  expect(remainingCreditMinor).toBe(0);
  expect(await rowOf(billId)).toMatchObject({ status: "awaiting_bill", paidAmountMinor: 300, outstandingAmountMinor: null });
  const { payoutId: advanceId } = await pay(null, 500);
  // Credit needs a known debt to go to, while the direct payment above was taken without one.
  const early = credits.apply({ sourcePayoutId: advanceId, billId, amountMinor: 400, currency: "INR", ...key() });
  await expect(early).rejects.toMatchObject({ status: 400, data: { error: "The amount of this bill is not known yet." } });
  // The reason goes along from the first entry on, where it is not needed, because the later ones
  // are refused without it.
  const enter = (amountMinor: number) => bills.enterAmount({ billId, amountMinor, currency: "INR", evidenceReference: null, reason: "Typing error", ...key() });
  const adjust = (previousAmountMinor: number, revisedAmountMinor: number | null) => {
    const outcome = revisedAmountMinor === null ? "cancellation" : "reduction";
    return bills.adjust({ billId, outcome, previousAmountMinor, revisedAmountMinor, reason: "Agreed", agreementReference: "Letter", ...key() });
  };
  const writeOff = () => credits.writeOff({ sourcePayoutId: payoutId, amountMinor: 50, reason: "Closed", ...key() });
  // After the change come the status, what is paid, applied and due, and the credit left on the
  // payout and on the advance. Each row starts where the one before ended. Lowering 700 to 500
  // cuts the payout from 300 to 100, since applied credit is served first. After 50 of its 200
  // credit are written off, raising the bill to 900 brings back 150 and not 200: 250 paid and 400
  // applied leave 250 due.
  const steps: [change: () => Promise<unknown>, status: string, paid: number, applied: number, due: number, creditOfPayout: number, creditOfAdvance: number][] =
    [
      [() => enter(700), "partially_paid", 300, 0, 400, 0, 500],
      [() => credits.apply({ sourcePayoutId: advanceId, billId, amountMinor: 400, currency: "INR", ...key() }), "paid", 300, 400, 0, 0, 100],
      [() => enter(500), "paid", 100, 400, 0, 200, 100],
      [writeOff, "paid", 100, 400, 0, 150, 100],
      [() => enter(900), "partially_paid", 250, 400, 250, 0, 100],
      [() => adjust(900, 100), "paid", 0, 100, 0, 250, 400],
      [() => adjust(100, null), "cancelled", 0, 0, 0, 250, 500],
    ];
  // change is a function, so that its call is made in its turn and not while the table is built.
  for (const [change, ...expected] of steps) {
    await change();
    const { status, paidAmountMinor, appliedAmountMinor, outstandingAmountMinor } = await rowOf(billId);
    const { payouts } = await owner.supplierFinance.payouts.list();
    // Same order as the last two columns: the payout on the bill, then the advance.
    const left = [payoutId, advanceId].map((id) => payouts.find((payout) => payout.payoutId === id)?.remainingCreditMinor);
    expect([status, paidAmountMinor, appliedAmountMinor, outstandingAmountMinor, ...left]).toEqual(expected);
  }
});

test("the amount of an awaited bill is entered once, and corrected only with a reason", async () => {
  const { owner, bill } = await newSupplier();
  const enter = (billId: string, amountMinor: number, reason: string | null) =>
    owner.supplierFinance.bills.enterAmount({ billId, amountMinor, currency: "INR", evidenceReference: null, reason, ...key() });
  const { id: billId } = await bill(null);
  await enter(billId, 300_000, null);
  const known = { status: 400, data: { error: "The amount of this bill is recorded already: ₹3,000.00. Correcting it needs a reason." } };
  // Without a reason a second amount is taken for another first entry, and the message tells the
  // amount already there.
  await expect(enter(billId, 350_000, null)).rejects.toMatchObject(known);
  await enter(billId, 350_000, "Two pages");
  // This bill came with its amount, so even a reason does not open it to another entry.
  await expect(enter((await bill(100)).id, 90, "Agreed")).rejects.toMatchObject(refused(400));
});

test("a bill that owes nothing takes neither money nor credit", async () => {
  const { owner, bill, pay } = await newSupplier();
  const [paid, cancelled] = [await bill(900), await bill(900)];
  await pay(paid.id, 900);
  const change = { outcome: "cancellation", previousAmountMinor: 900, revisedAmountMinor: null, reason: "Twice", agreementReference: "Letter" } as const;
  await owner.supplierFinance.bills.adjust({ billId: cancelled.id, ...change, ...key() });
  // An advance as large as the bills, so that the refusals below come from the bills and not from
  // too little credit.
  const { payoutId: sourcePayoutId } = await pay(null, 900);
  // The two owe nothing for different reasons: one is settled, the other was cancelled.
  for (const { id: billId } of [paid, cancelled]) {
    await expect(pay(billId, 900)).rejects.toMatchObject(refused(400));
    const credit = { sourcePayoutId, billId, amountMinor: 900, currency: "INR" } as const;
    await expect(owner.supplierFinance.credits.apply({ ...credit, ...key() })).rejects.toMatchObject(refused(400));
  }
});

test("only adjustments change a bill, and an agreement on a dispute needs one", async () => {
  const { owner, bill, rowOf } = await newSupplier();
  const { id: billId } = await bill(1_000);
  const dispute = (disputedAmountMinor: number) =>
    owner.supplierFinance.bills.dispute({ billId, disputedAmountMinor, currency: "INR", reason: "Half came", evidenceReference: null, ...key() });
  const { disputeId } = await dispute(600);
  // 1_000 owed less 600 in dispute leaves 400, so 401 is too much.
  await expect(dispute(401)).rejects.toMatchObject(refused(400));
  expect(await rowOf(billId)).toMatchObject({ status: "disputed", reminderEligibleAmountMinor: 400 });

  const resolve = () =>
    owner.supplierFinance.bills.resolveDispute({
      disputeId,
      billId,
      outcome: "supplier_agreement",
      agreedAmountMinor: 500,
      reason: "Agreed",
      evidenceReference: null,
      ...key(),
    });
  // No amount has changed since the dispute, so there is no agreement to point to yet.
  await expect(resolve()).rejects.toMatchObject(refused(400));
  const adjust = (previousAmountMinor: number, revisedAmountMinor: number | null) =>
    owner.supplierFinance.bills.adjust({
      billId,
      outcome: revisedAmountMinor === null ? "cancellation" : "reduction",
      previousAmountMinor,
      revisedAmountMinor,
      reason: "Agreed",
      agreementReference: "Letter",
      ...key(),
    });
  // 900 is not the amount in effect, which is 1_000: that is a conflict, 409, and not bad input.
  await expect(adjust(900, 500)).rejects.toMatchObject(refused(409));
  await adjust(1_000, 500);
  await resolve();
  // With the dispute resolved and nothing paid, the reduced bill is simply unpaid.
  expect(await rowOf(billId)).toMatchObject({ status: "unpaid", effectiveAmountMinor: 500, disputedOpenAmountMinor: 0 });
});

test("an agreement on a dispute may come as a new amount of an awaited bill", async () => {
  const { owner, bill, rowOf } = await newSupplier();
  const { bills } = owner.supplierFinance;
  const { id: billId } = await bill(null);
  const enter = (amountMinor: number, reason: string | null) =>
    bills.enterAmount({ billId, amountMinor, currency: "INR", evidenceReference: null, reason, ...key() });
  // This entry comes before the dispute and so does not count as the agreement; the entry of 500
  // further down does.
  await enter(1_000, null);
  const doubt = { billId, disputedAmountMinor: 600, currency: "INR", reason: "Half came", evidenceReference: null } as const;
  const { disputeId } = await bills.dispute({ ...doubt, ...key() });
  const agreed = { disputeId, billId, outcome: "supplier_agreement", agreedAmountMinor: 500, reason: "Agreed", evidenceReference: null } as const;
  await expect(bills.resolveDispute({ ...agreed, ...key() })).rejects.toMatchObject(refused(400));
  await enter(500, "New bill");
  await bills.resolveDispute({ ...agreed, ...key() });
  expect(await rowOf(billId)).toMatchObject({ status: "unpaid", disputedOpenAmountMinor: 0 });
});

test("no more of a bill is disputed than is owed", async () => {
  const { owner, bill, pay, rowOf } = await newSupplier();
  const disputed = async () => {
    const { id: billId } = await bill(1_000);
    await owner.supplierFinance.bills.dispute({ billId, disputedAmountMinor: 600, currency: "INR", reason: "Half came", evidenceReference: null, ...key() });
    return billId;
  };
  // Three equal bills of 1_000 with 600 in dispute, which are then paid in full, paid in part and
  // cancelled.
  const [paid, partlyPaid, cancelled] = [await disputed(), await disputed(), await disputed()];
  await pay(paid, 1_000);
  await pay(partlyPaid, 700);
  const change = {
    outcome: "cancellation",
    previousAmountMinor: 1_000,
    revisedAmountMinor: null,
    reason: "Nothing came",
    agreementReference: "Letter",
  } as const;
  await owner.supplierFinance.bills.adjust({ billId: cancelled, ...change, ...key() });
  expect(await rowOf(paid)).toMatchObject({ status: "paid", disputedOpenAmountMinor: 0 });
  // 1_000 less 700 leaves 300. The dispute of 600 is cut to that, and nothing remains to remind
  // of.
  expect(await rowOf(partlyPaid)).toMatchObject({ status: "disputed", disputedOpenAmountMinor: 300, reminderEligibleAmountMinor: 0 });
  expect(await rowOf(cancelled)).toMatchObject({ status: "cancelled", disputedOpenAmountMinor: 0 });
});

test("cash stands for payments up to what is left of it, and is then no recording error any more", async () => {
  const { owner, branchId, supplierId } = await newSupplier();
  const session = (await owner.cashSessions.list()).sessions.find(({ state }) => state === "open");
  // Movements are of 700 unless a call names another amount.
  const moved = { sessionId: session?.id ?? "", amountMinor: 700, description: "Water" };
  const move = async (kind: "expense" | "manual_outflow" | "manual_inflow" | "deposit_removal" | "deposit_return", returnsMovementId?: string) =>
    (await owner.cashSessions.movementRecord({ ...moved, kind, returnsMovementId, ...key() })).movement.id;
  const pay = (movementId: string, amountMinor = 700) =>
    owner.supplierFinance.payouts.record({ supplierId, branchId, billId: null, currency: "INR", amountMinor, ...byCash(movementId), ...key() });

  const isLeft = (rupees: string) => ({ status: 400, data: { error: `After returns and other payments, ${rupees} of this cash is left.` } });
  // Reads what the drawer itself tells of a movement, to compare it with what the refusals say.
  const leftOf = async (movementId: string) => {
    const { movements } = await owner.cashSessions.detail({ sessionId: moved.sessionId });
    return movements.find(({ id }) => id === movementId)?.unlinkedAmountMinor;
  };

  const movementId = await move("manual_outflow");
  await expect(pay(movementId, 701)).rejects.toMatchObject(isLeft("₹7.00"));
  // Money that came in cannot stand for money paid out.
  await expect(pay(await move("manual_inflow"))).rejects.toMatchObject(refused(400));
  expect(await pay(movementId, 450)).toMatchObject({ cashLink: { direction: "outflow", cashMovementId: movementId, amountMinor: 450 } });
  // 700 less 450 leaves 250, so 251 is refused and 250 goes through further down.
  await expect(pay(movementId, 251)).rejects.toMatchObject(isLeft("₹2.50"));
  expect(await leftOf(movementId)).toBe(250);
  // A payment now rests on this movement, and correcting it away would leave that payment without
  // its cash.
  await expect(owner.cashSessions.movementCorrect({ movementId, reason: "Wrong", ...key() })).rejects.toMatchObject(refused(400));
  await pay(movementId, 250);
  await expect(pay(movementId, 1)).rejects.toMatchObject(isLeft("₹0.00"));

  // What came back to the drawer pays nobody either.
  const expenseId = await move("expense");
  const giveBack = async (amountMinor: number) =>
    (await owner.cashSessions.movementRecord({ ...moved, kind: "expense_return", amountMinor, returnsMovementId: expenseId, ...key() })).movement.id;
  // 300 of 700 came back, so a payout of 700 finds 400. Paying 300 leaves 100, and the next 200
  // that come back bring it to 0 and not below.
  await giveBack(300);
  await expect(pay(expenseId)).rejects.toMatchObject(isLeft("₹4.00"));
  const { payoutId: partlyReturned } = await pay(expenseId, 300);
  const fromSupplier = await giveBack(200);
  expect(await leftOf(expenseId)).toBe(0);

  // Cash on its way to the bank or back pays nobody.
  const removalId = await move("deposit_removal");
  await expect(pay(removalId)).rejects.toMatchObject(refused(400));
  const { payoutId: sourcePayoutId } = await pay(await move("manual_outflow"));
  const returned = { sourcePayoutId, supplierId, branchId, currency: "INR", amountMinor: 700 } as const;
  // What a supplier gave back had been paid: the rest is still there for others.
  await owner.supplierFinance.credits.verifyReturn({ ...returned, sourcePayoutId: partlyReturned, amountMinor: 200, ...byCash(fromSupplier), ...key() });
  // The 200 are now tied to a return from the supplier and no longer lower the expense: 700 less
  // 300 back and 300 paid is 100.
  expect(await leftOf(expenseId)).toBe(100);
  await pay(expenseId, 100);
  const takeBack = (inflowId: string) => owner.supplierFinance.credits.verifyReturn({ ...returned, ...byCash(inflowId), ...key() });
  // It goes into the drawer, as a return needs, but its kind is a deposit coming back and not a
  // payment.
  await expect(takeBack(await move("deposit_return", removalId))).rejects.toMatchObject(refused(400));
  expect(await takeBack(await move("manual_inflow"))).toMatchObject({ cashLink: { direction: "inflow", amountMinor: 700 } });
});

test("every write is refused without the right, done once and then answered from memory", async () => {
  const { owner, supplierId, branchId } = await newSupplier();
  const { api: trainer } = server.signIn("trainer@tovrek.test");
  // Runs one write three times with one key: refused for the trainer, done for the owner, then
  // answered again without being done.
  const once = async <Answer extends object>(write: (api: Client, requestKey: string) => Promise<Answer>): Promise<Answer> => {
    const requestKey = randomUUID();
    // The refused try comes first with the same key, which shows that a refusal does not use the
    // key up.
    await expect(write(trainer, requestKey)).rejects.toMatchObject(refused(403));
    const answer = await write(owner, requestKey);
    // A recorded bill is answered without an envelope.
    expect(await write(owner, requestKey)).toEqual("replayed" in answer ? { ...answer, replayed: true } : answer);
    return answer;
  };
  const name = `Supplier ${randomUUID()}`;
  await once((api, requestKey) => api.supplierFinance.suppliers.create({ name, requestKey }));
  const terms = { branchId, category: "water", currency: "INR", description: null } as const;
  const awaited = { ...terms, supplierId, knowledge: "awaiting_bill", amountMinor: null, reference: null, dueOn: null } as const;
  const { id: billId } = await once((api, requestKey) => api.supplierFinance.bills.create({ ...awaited, requestKey }));
  const money = { currency: "INR", amountMinor: 900 } as const;
  await once((api, requestKey) => api.supplierFinance.bills.enterAmount({ billId, ...money, evidenceReference: null, reason: null, requestKey }));
  const doubt = { billId, disputedAmountMinor: 100, currency: "INR", reason: "Late", evidenceReference: null } as const;
  const { disputeId } = await once((api, requestKey) => api.supplierFinance.bills.dispute({ ...doubt, requestKey }));
  // supplier_agreement asks for a change of the amount first; this outcome resolves the dispute
  // without one.
  const closed = { disputeId, billId, outcome: "evidence_unchanged", agreedAmountMinor: null, reason: "Came", evidenceReference: null } as const;
  await once((api, requestKey) => api.supplierFinance.bills.resolveDispute({ ...closed, requestKey }));
  const reduced = { billId, outcome: "reduction", previousAmountMinor: 900, revisedAmountMinor: 800, reason: "Agreed", agreementReference: "Letter" } as const;
  await once((api, requestKey) => api.supplierFinance.bills.adjust({ ...reduced, requestKey }));

  // One advance of 900 feeds three writes below: 300 applied, 300 returned and 300 written off.
  // Doing one of them twice would leave too little for the rest.
  const paid = { supplierId, branchId, ...money, ...byTransfer };
  const { payoutId: sourcePayoutId } = await once((api, requestKey) => api.supplierFinance.payouts.record({ ...paid, billId: null, requestKey }));
  await once((api, requestKey) => api.supplierFinance.credits.apply({ sourcePayoutId, billId, currency: "INR", amountMinor: 300, requestKey }));
  await once((api, requestKey) => api.supplierFinance.credits.verifyReturn({ ...paid, sourcePayoutId, amountMinor: 300, requestKey }));
  await once((api, requestKey) => api.supplierFinance.credits.writeOff({ sourcePayoutId, amountMinor: 300, reason: "Closed", requestKey }));

  const expense = { ...terms, ...money, incurredOn: "2026-03-01", evidenceReference: null, claimantAssignmentId: null } as const;
  const { claim } = await once((api, requestKey) => api.supplierFinance.claims.create({ ...expense, requestKey }));
  await once((api, requestKey) => api.supplierFinance.claims.reimburse({ claimId: claim.id, ...money, ...byTransfer, requestKey }));

  const requestKey = randomUUID();
  await owner.supplierFinance.bills.create({ ...awaited, requestKey });
  // The same key with another category is not a repeat, so it is refused and not answered from
  // memory.
  await expect(owner.supplierFinance.bills.create({ ...awaited, category: "other", requestKey })).rejects.toMatchObject({
    data: { error: "request_key_reused" },
  });
  await expect(owner.supplierFinance.bills.create({ ...awaited, currency: "USD", ...key() })).rejects.toMatchObject(refused(400));
});

test("who may only claim opens the section and sees nothing but own claims", async () => {
  const { api: owner } = server.signIn("owner@tovrek.test");
  const { api } = server.signIn("trainer@tovrek.test");
  // This has to stand above the grant, to show that the right to claim is what opens the section.
  await expect(api.supplierFinance.bills.list()).rejects.toMatchObject(refused(403));

  const assignmentId = (await owner.teamStaff.list()).assignments.find(({ role }) => role === "trainer")?.assignmentId ?? "";
  await owner.financeCapabilities.grant({ assignmentId, capability: "finance.claim.submit_self", branchId: null });
  expect(await api.supplierFinance.bills.list()).toMatchObject({ bills: [], permissions: { selfClaimAllBranches: true, canRecordBill: false } });
  await expect(api.supplierFinance.payouts.list()).rejects.toMatchObject(refused(403));
  const { claims } = await api.supplierFinance.claims.list();
  // The set must equal one id, so the trainer has to see at least one claim: an empty list would
  // fail.
  expect(new Set(claims.map(({ claimantAssignmentId }) => claimantAssignmentId))).toEqual(new Set([assignmentId]));
  expect((await owner.supplierFinance.claims.list()).claims.length).toBeGreaterThan(claims.length);

  const summary = () => api.supplierFinance.summary({ from: "2031-03-01", to: "2031-03-31" });
  await expect(summary()).rejects.toMatchObject(refused(403));
  // Claiming does not open the summary; the right to reimburse does.
  await owner.financeCapabilities.grant({ assignmentId, capability: "finance.claim.reimburse", branchId: null });
  expect((await summary()).permissions).toMatchObject({ canReimburse: true, canRecordBill: false });
});

/** A bill, credit and a claim that is reimbursed in part, all of them at that branch. */
async function spendAt(branchId: string) {
  const { owner, supplierId } = await newSupplier();
  const { bills, payouts, claims } = owner.supplierFinance;
  const money = { branchId, currency: "INR", amountMinor: 900 } as const;
  const expense = { category: "water", description: null } as const;
  const bill = await bills.create({ ...money, ...expense, supplierId, knowledge: "billed", reference: null, dueOn: null, ...key() });
  const { payoutId } = await payouts.record({ ...money, ...byTransfer, supplierId, billId: null, ...key() });
  const claimed = { ...money, ...expense, incurredOn: "2026-03-01", evidenceReference: null, claimantAssignmentId: null };
  const { claim } = await claims.create({ ...claimed, ...key() });
  // 400 of 900 leave 500 owed, so the claim still has something outstanding to show.
  await claims.reimburse({ claimId: claim.id, currency: "INR", amountMinor: 400, ...byTransfer, ...key() });
  return { supplierId, billId: bill.id, payoutId };
}

/** A colleague with these rights at one branch alone. */
async function clerkAt(...rights: FinanceCapability[]) {
  const { branchId: here } = await newSupplier();
  const there = gym.records.all(branches).find(({ id, status }) => id !== here && status === "active")?.id ?? "";
  // The receptionist is shared, so rights given by an earlier test would otherwise still hold.
  gym.withoutRights(reception);
  for (const right of rights) gym.grant(reception, right, here);
  return { here, there, clerk: reception.api.supplierFinance };
}

test("who may read suppliers and claims at one branch sees nothing of the money of another", async () => {
  const { here, there, clerk } = await clerkAt("finance.supplier.read", "finance.claim.read");
  const seen = async () => {
    const [{ bills }, { payouts }, { credits }, { claims }] = [
      await clerk.bills.list(),
      await clerk.payouts.list(),
      await clerk.credits.list(),
      await clerk.claims.list(),
    ];
    // The wide range takes in the money whatever day of the test run it is recorded on.
    const { spend, obligations, credit, claims: owed } = await clerk.summary({ from: "2020-01-01", to: "2099-12-31" });
    return { bills, payouts, credits, claims, spend, obligations, credit, owed };
  };
  const before = await seen();
  await spendAt(there);
  // Money at the other branch must not change a single part, the sums of the summary included.
  expect(await seen()).toEqual(before);
  await spendAt(here);
  const after = await seen();
  // The counterpart: money at the own branch changes each part, so the equality above did not come
  // from lists that show nothing. The name of the part goes along so that a failure tells which
  // one it was.
  for (const [part, told] of Object.entries(after)) expect([part, told]).not.toEqual([part, before[part as keyof typeof before]]);
});

test("money moves between two branches only by whoever holds the right at both", async () => {
  const { here, there, clerk } = await clerkAt("finance.supplier.payout.verify", "finance.supplier.credit.apply");
  const [own, foreign] = [await spendAt(here), await spendAt(there)];
  // The payment is booked here even for the foreign bill, so it would carry money from one branch
  // to the other.
  const pay = ({ supplierId, billId }: typeof own) =>
    clerk.payouts.record({ supplierId, billId, branchId: here, currency: "INR", amountMinor: 100, ...byTransfer, ...key() });
  const apply = ({ payoutId }: typeof own, { billId }: typeof own) =>
    clerk.credits.apply({ sourcePayoutId: payoutId, billId, currency: "INR", amountMinor: 100, ...key() });
  for (const send of [() => pay(foreign), () => apply(own, foreign), () => apply(foreign, own), () => clerk.bills.history({ billId: foreign.billId })])
    await expect(send()).rejects.toMatchObject(refused(403));
  await pay(own);
  await apply(own, own);
  // 900 less 100 paid and 100 applied.
  expect((await clerk.bills.history({ billId: own.billId })).bill.outstandingAmountMinor).toBe(700);
});

test("a claim is paid back from the drawer of any branch by whoever holds the right at both", async () => {
  const { here, there, clerk } = await clerkAt("finance.claim.reimburse");
  const { api: owner } = server.signIn("owner@tovrek.test");
  // The drawer is opened at the other branch, while the claim below belongs here.
  const { session } = await owner.cashSessions.open({ branchId: there, currency: "INR", opening: { kind: "unspecified" }, ...key() });
  const taken = { sessionId: session.id, kind: "manual_outflow", amountMinor: 900, description: "Claims", ...key() } as const;
  const { movement } = await owner.cashSessions.movementRecord(taken);
  const expense = { branchId: here, category: "water", currency: "INR", amountMinor: 400, incurredOn: "2026-03-01" } as const;
  const { claim } = await owner.supplierFinance.claims.create({ ...expense, claimantAssignmentId: null, description: null, evidenceReference: null, ...key() });
  const payBack = () => clerk.claims.reimburse({ claimId: claim.id, currency: "INR", amountMinor: 400, ...byCash(movement.id), ...key() });
  await expect(payBack()).rejects.toMatchObject(refused(403));
  // Now the right is held both where the claim is and where the cash was taken, and the same
  // payment goes through.
  gym.grant(reception, "finance.claim.reimburse", there);
  expect((await payBack()).claim.status).toBe("reimbursed");
});

test("a claim is reimbursed up to what was paid", async () => {
  const { owner, branchId } = await newSupplier();
  const terms = {
    branchId,
    category: "cleaning",
    currency: "INR",
    amountMinor: 900,
    incurredOn: "2026-03-01",
    description: null,
    evidenceReference: null,
  } as const;
  const { claim } = await owner.supplierFinance.claims.create({ ...terms, claimantAssignmentId: null, ...key() });
  const reimburse = (amountMinor: number) =>
    owner.supplierFinance.claims.reimburse({ claimId: claim.id, currency: "INR", amountMinor, ...byTransfer, ...key() });
  expect((await reimburse(500)).claim).toMatchObject({ status: "partially_reimbursed", outstandingAmountMinor: 400 });
  // 900 less 500 leaves 400, so 401 is refused and the 400 after it closes the claim.
  await expect(reimburse(401)).rejects.toMatchObject(refused(400));
  expect((await reimburse(400)).claim.status).toBe("reimbursed");
});

test("a summary counts the money of its range in one currency", async () => {
  // A day far ahead, so that the range holds no money but that of this test and the totals can be
  // compared exactly.
  server.service.clock.set("2031-03-15T06:00:00Z");
  const { owner, supplierId, branchId, pay } = await newSupplier();
  const { payoutId } = await pay(null, 5_000);
  // One request key serves both a return and a payout here: a key counts within its own procedure.
  const money = { supplierId, branchId, currency: "INR", ...byTransfer, ...key() } as const;
  await owner.supplierFinance.credits.verifyReturn({ ...money, sourcePayoutId: payoutId, amountMinor: 2_000 });
  server.service.clock.set("2031-03-16T06:00:00Z");
  // Half past midnight of the 16th in the gym's zone.
  await owner.supplierFinance.payouts.record({ ...money, billId: null, amountMinor: 300, actualMoneyAt: "2031-03-15T19:00:00Z" });
  const summary = (from: string, to: string) => owner.supplierFinance.summary({ from, to });
  // An advance has no bill to take a category from and is counted as other. The return is told
  // apart: 5_000 spent less 2_000 back is 3_000.
  expect(await summary("2031-03-15", "2031-03-15")).toMatchObject({
    scope: { currency: "INR", branchId: null },
    spend: { totalMinor: 5_000, byCategory: [{ category: "other", amountMinor: 5_000 }] },
    returnsMinor: 2_000,
    netSpendMinor: 3_000,
  });
  expect((await summary("2031-03-16", "2031-03-16")).spend.totalMinor).toBe(300);
  // A range that ends before it starts is empty and not an error.
  expect((await summary("2031-03-16", "2031-03-15")).spend.totalMinor).toBe(0);
  server.service.clock.set(null);
});
