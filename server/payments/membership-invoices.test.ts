/*
 * Exercises issuing, replacing and voiding of membership invoices through the signed-in API of a
 * sample gym, together with the payments and opening balances that settle them. Most of the money
 * tests follow one pattern: record money for a new member, issue invoices of chosen prices, then
 * read what each still owes. The amounts are picked so that each step leaves a different
 * remainder, which shows where the money went. Tests share the gym, so they make members of their
 * own and compare totals with a reading taken before.
 */
import { randomUUID } from "node:crypto";
import { planRevisions } from "@/server/records/members/membership-plan";
import { gym, owner, reception } from "@/server/testing/sample-gym";

/**
 * Without an expected text any string passes, for cases where only the status matters.
 */
const refused = (status: number, error: unknown = expect.any(String)) => ({ status, data: { error } });
/**
 * Each call makes a new request key, so a second request for the same period is judged afresh and
 * not answered as a repeat of the first.
 */
const issueOf = (membershipPeriodId: string, change = {}) => ({ membershipPeriodId, requestKey: crypto.randomUUID(), ...change });
/**
 * Goes through the list because only its rows carry the outstanding amount and canVoid. An invoice
 * that the list does not have gives undefined.
 */
const rowOf = async (invoiceId: string) => (await owner.api.membershipInvoices.list()).invoices.find(({ id }) => id === invoiceId);

// Each case breaks one rule and leaves the rest of the member and the period as the sample gym
// makes them, so the expected reason can only come from that rule.
test.each([
  { rule: "an archived member", status: 409, member: { status: "archived" as const }, reason: "archived members cannot receive new invoices" },
  { rule: "a member without a home branch", status: 400, member: { homeBranchId: null }, reason: "member must have a home branch before invoicing" },
  { rule: "a plan that is not offered", status: 400, period: { offered: false }, reason: "membership plan is not currently offered" },
  { rule: "a free plan", status: 400, period: { priceMinor: 0 }, reason: "membership plan must have a positive price to invoice" },
  {
    rule: "an ended period without a reason",
    status: 409,
    period: { startDate: "2020-01-01", lastValidDate: "2020-01-31" },
    reason: "ended membership periods require an authorized exception reason",
  },
])("no invoice for $rule", async ({ status, member, period, reason }) => {
  const issue = issueOf(gym.period(gym.member(member).id, period).id);
  await expect(owner.api.membershipInvoices.issue(issue)).rejects.toMatchObject(refused(status, reason));
});

test("a period has one active invoice, at the price and the branch of the moment", async () => {
  const period = gym.period(gym.member().id);
  const issue = issueOf(period.id);
  const { invoice } = await owner.api.membershipInvoices.issue(issue);
  expect(invoice).toMatchObject({ amountMinor: 150_000, currency: "INR", branchId: gym.branchId, status: "active" });
  // The same key gives the first invoice again, while a new key for the same period meets the rule
  // of one active invoice.
  expect(await owner.api.membershipInvoices.issue(issue)).toEqual({ invoice, replayed: true });
  await expect(owner.api.membershipInvoices.issue(issueOf(period.id))).rejects.toMatchObject(refused(409));

  const { invoice: successor } = await owner.api.membershipInvoices.replace({ invoiceId: invoice.id, reason: "Wrong price", requestKey: "replace" });
  expect(successor.replacesInvoiceId).toBe(invoice.id);
  // A voided invoice owes nothing, and the two invoices point at each other.
  expect(await rowOf(invoice.id)).toMatchObject({ status: "voided", voidReason: "Wrong price", replacementInvoiceId: successor.id, outstandingAmountMinor: 0 });
});

/** Cash for an invoice, or for none yet. */
async function pay(memberId: string, amountMinor: number, invoiceId?: string, retainedAdvanceMinor = invoiceId ? 0 : amountMinor) {
  const money = { amountMinor, currency: "INR" as const, method: "cash" as const, reportedMoneyAt: null, reportedExternalReference: null };
  const { report } = await owner.api.membershipPayments.report({ memberId, receivingBranchId: gym.branchId, requestKey: crypto.randomUUID(), ...money });
  // The retained part and the allocation have to add up to the payment. Of 70,000 with 20,000
  // retained, the named invoice gets 50,000; without an invoice the whole amount is retained.
  return owner.api.membershipPayments.confirm({
    reportId: report.id,
    requestKey: crypto.randomUUID(),
    reportedPortionMinor: amountMinor,
    paymentAmountMinor: amountMinor,
    retainedAdvanceMinor,
    actualMoneyAt: null,
    allocations: invoiceId ? [{ invoiceId, amountMinor: amountMinor - retainedAdvanceMinor }] : [],
    evidenceKind: null,
    evidenceReference: null,
    receivingEndpointId: null,
    externalReference: null,
  });
}

test("a new invoice first takes what its member has paid ahead, and gives it back when it is voided", async () => {
  const { id: memberId } = gym.member();
  const issue = async (priceMinor: number) => (await owner.api.membershipInvoices.issue(issueOf(gym.period(memberId, { priceMinor }).id))).invoice.id;
  const owed = async (id: string) => (await rowOf(id))?.outstandingAmountMinor;
  const before = await pay(memberId, 100_000);
  await pay(memberId, 90_000);
  // Money of another member, large enough to settle everything here if it were taken by mistake.
  await pay(gym.member().id, 500_000);

  const first = await issue(150_000);
  const second = await issue(60_000);
  // Of the 190,000 paid ahead the first invoice takes 100,000 and 50,000, so 40,000 is left for
  // the second, which owes 20,000.
  expect([await owed(first), await owed(second)]).toEqual([0, 20_000]);
  const { confirmations } = await owner.api.membershipPayments.history({ reportId: before.reportId });
  // The earlier payment is used up first, so nothing of it is retained any more. Its receipt still
  // reads as it did when the money came in.
  expect(confirmations).toMatchObject([{ retainedAdvanceMinor: 0, allocations: [{ invoiceId: first, amountMinor: 100_000 }] }]);
  expect(confirmations[0]?.receipt).toEqual(before.receipt);

  const { invoice: successor } = await owner.api.membershipInvoices.replace({ invoiceId: first, reason: "Wrong price", requestKey: "paid ahead" });
  // The void frees 150,000 and the successor takes it before the second invoice gets a turn, so
  // that one still owes 20,000.
  expect([await owed(successor.id), await owed(second)]).toEqual([0, 20_000]);
  await owner.api.membershipInvoices.void({ invoiceId: successor.id, reason: "Never came", requestKey: "paid ahead" });
  // This void frees 150,000 once more. The second invoice takes the 20,000 that it owes, and the
  // remaining 130,000 leaves a new invoice of 200,000 with 70,000 to pay.
  expect([await owed(second), await owed(await issue(200_000))]).toEqual([0, 70_000]);
});

const balancesOf = async (memberId: string) => (await owner.api.openingBalances.list()).items.filter(({ party }) => party.id === memberId);

/** What a member owed, or had paid ahead, by the books that the gym kept before. */
const recordBalance = (memberId: string, kind: "member_due" | "member_advance", amountMinor: number) => {
  const book = { branchId: gym.branchId, currency: "INR", cutoverDate: "2026-01-01", reference: "Page 3" };
  return owner.api.openingBalances.create({ ...book, kind, party: { type: "member", memberId }, amountMinor, requestKey: randomUUID() });
};

test("money that a member pays ahead first ends what they owed from before, and is asked for once", async () => {
  const { id: memberId } = gym.member();
  await recordBalance(memberId, "member_due", 60_000);
  const first = await pay(memberId, 50_000);
  const second = await pay(memberId, 30_000);
  // The first 50,000 goes wholly into the due of 60,000. Of the next 30,000 the due takes its last
  // 10,000, and 20,000 is retained, on the receipt as well.
  expect([first, second].map(({ retainedAdvanceMinor, receipt }) => [retainedAdvanceMinor, receipt.snapshot.retainedAdvanceMinor])).toEqual([
    [0, 0],
    [20_000, 20_000],
  ]);
  // A part payment corrects the due to what is left, here 10,000. The payment that ends it leaves
  // no corrected amount and voids the balance.
  expect(await balancesOf(memberId)).toMatchObject([
    {
      status: "voided",
      corrections: [
        { correctedAmountMinor: 10_000, reason: `Paid with ${first.receipt.receiptReference}` },
        { correctedAmountMinor: null, previousAmountMinor: 10_000, reason: `Paid with ${second.receipt.receiptReference}` },
      ],
    },
  ]);
  const { invoice } = await owner.api.membershipInvoices.issue(issueOf(gym.period(memberId).id));
  // The retained 20,000 comes off the new invoice of 150,000.
  expect(await rowOf(invoice.id)).toMatchObject({ amountMinor: 150_000, outstandingAmountMinor: 130_000 });
});

test("an invoice that came while its money was being confirmed takes it, and one that staff named takes what they gave it", async () => {
  const { id: memberId } = gym.member();
  const issue = async (priceMinor: number) => (await owner.api.membershipInvoices.issue(issueOf(gym.period(memberId, { priceMinor }).id))).invoice.id;
  const owed = (ids: string[]) => Promise.all(ids.map(async (id) => (await rowOf(id))?.outstandingAmountMinor));
  const [named, other] = [await issue(100_000), await issue(60_000)];
  // Staff name the first invoice for 50,000 and keep 20,000 as an advance.
  await pay(memberId, 70_000, named, 20_000);
  // The retained 20,000 goes to the other invoice although the named one is older and still owes
  // 50,000: the named invoice gets just what staff gave it.
  expect(await owed([named, other])).toEqual([50_000, 40_000]);
  await pay(memberId, 150_000);
  // The 150,000 ends the 50,000 and the 40,000 still owed. The 60,000 that remains goes to the
  // invoice issued afterwards, which owes 30,000 of its 90,000.
  expect(await owed([named, other, await issue(90_000)])).toEqual([0, 0, 30_000]);
});

test("what a member had paid ahead by the earlier books goes to open and later invoices, and comes back with a void", async () => {
  const { id: memberId } = gym.member();
  const issue = async () => (await owner.api.membershipInvoices.issue(issueOf(gym.period(memberId, { priceMinor: 60_000 }).id))).invoice;
  const first = await issue();
  // The first invoice is open already, so it takes 60,000 of this advance at once and leaves
  // 40,000 for the second.
  await recordBalance(memberId, "member_advance", 100_000);
  const second = await issue();
  // The second can be voided although 40,000 has been allocated to it, because that came from an
  // advance and not from a payment confirmed for it.
  expect([await rowOf(first.id), await rowOf(second.id)]).toMatchObject([{ outstandingAmountMinor: 0 }, { outstandingAmountMinor: 20_000, canVoid: true }]);
  const used = {
    status: "voided",
    corrections: [{ reason: `Used for ${first.invoiceReference}` }, { reason: `Used for ${second.invoiceReference}` }],
  };
  expect(await balancesOf(memberId)).toMatchObject([used]);

  await owner.api.membershipInvoices.void({ invoiceId: first.id, reason: "Never came", requestKey: randomUUID() });
  expect(await rowOf(second.id)).toMatchObject({ outstandingAmountMinor: 0 });
  // The void returns 60,000 as a new balance, and 20,000 of it settles the second invoice. The
  // used balance stays voided with its two corrections.
  expect(await balancesOf(memberId)).toMatchObject([{ status: "active", effectiveAmountMinor: 40_000 }, used]);
});

test("what a cheaper successor leaves of the money that was paid ahead goes to the member's other invoice", async () => {
  const { id: memberId } = gym.member();
  await pay(memberId, 150_000);
  const period = gym.period(memberId);
  const { invoice } = await owner.api.membershipInvoices.issue(issueOf(period.id));
  // The first invoice has taken the whole 150,000, so this one starts out owing its full 60,000.
  const { invoice: other } = await owner.api.membershipInvoices.issue(issueOf(gym.period(memberId, { priceMinor: 60_000 }).id));
  const { planId } = gym.records.need(planRevisions, period.planRevisionId ?? "", "The period has a plan.");
  // The new price reaches the successor although the period keeps its earlier revision, because an
  // invoice is priced by the plan's last one.
  await owner.api.membershipPlans.save({ planId, label: "Monthly", offered: true, priceMinor: 100_000, requestKey: randomUUID() });
  const { invoice: successor } = await owner.api.membershipInvoices.replace({ invoiceId: invoice.id, reason: "Offer", requestKey: randomUUID() });
  // Of the 150,000 that comes back the successor takes 100,000, and the other 50,000 brings the
  // second invoice down to 10,000.
  expect(await Promise.all([successor.id, other.id].map(rowOf))).toMatchObject([{ outstandingAmountMinor: 0 }, { outstandingAmountMinor: 10_000 }]);
});

test("an invoice with confirmed money stands, and what it still owes counts in the totals", async () => {
  const member = gym.member();
  const owed = async () =>
    (await owner.api.membershipInvoices.list()).outstandingByCurrency.find(({ currency }) => currency === "INR")?.outstandingAmountMinor ?? 0;
  // Invoices of other tests may be in the total, so just the difference is checked.
  const before = await owed();
  const { invoice } = await owner.api.membershipInvoices.issue(issueOf(gym.period(member.id).id));
  await pay(member.id, 40_000, invoice.id);
  // Money confirmed for this very invoice blocks the void, unlike an advance that it took by
  // itself.
  expect(await rowOf(invoice.id)).toMatchObject({ confirmedAmountMinor: 40_000, outstandingAmountMinor: 110_000, canVoid: false });
  expect(await owed()).toBe(before + 110_000);
  await expect(owner.api.membershipInvoices.void({ invoiceId: invoice.id, reason: "Mistake", requestKey: "void" })).rejects.toMatchObject(refused(409));
});

test("reading, issuing and voiding are rights of their own", async () => {
  gym.withoutRights(reception);
  const { invoice } = await owner.api.membershipInvoices.issue(issueOf(gym.period(gym.member().id).id));
  const voiding = { invoiceId: invoice.id, reason: "Mistake", requestKey: "void" };
  await expect(reception.api.membershipInvoices.list()).rejects.toMatchObject(refused(403));
  gym.grant(reception, "membership_invoices.read", gym.branchId);
  // The right to read shows the invoice, and canVoid follows the separate right to void.
  expect((await reception.api.membershipInvoices.list()).invoices[0]).toMatchObject({ id: invoice.id, canVoid: false });
  await expect(reception.api.membershipInvoices.issue(issueOf(gym.period(gym.member().id).id))).rejects.toMatchObject(refused(403));
  await expect(reception.api.membershipInvoices.void(voiding)).rejects.toMatchObject(refused(403));
  gym.grant(reception, "membership_invoices.void", gym.branchId);
  expect((await reception.api.membershipInvoices.void(voiding)).invoice.status).toBe("voided");
  // The invoice is voided by now, yet the answer is 403 and not 409: the right is decided before
  // the state of the invoice, and replacing needs the owner.
  await expect(reception.api.membershipInvoices.replace({ ...voiding, requestKey: "replace" })).rejects.toMatchObject(refused(403));
});
