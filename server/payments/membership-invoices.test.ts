import { gym, owner, reception } from "@/server/testing/sample-gym";

const refused = (status: number, error: unknown = expect.any(String)) => ({ status, data: { error } });
const issueOf = (membershipPeriodId: string, change = {}) => ({ membershipPeriodId, requestKey: crypto.randomUUID(), ...change });
const rowOf = async (invoiceId: string) => (await owner.api.membershipInvoices.list()).invoices.find(({ id }) => id === invoiceId);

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
  expect(await owner.api.membershipInvoices.issue(issue)).toEqual({ invoice, replayed: true });
  await expect(owner.api.membershipInvoices.issue(issueOf(period.id))).rejects.toMatchObject(refused(409));

  const { invoice: successor } = await owner.api.membershipInvoices.replace({ invoiceId: invoice.id, reason: "Wrong price", requestKey: "replace" });
  expect(successor.replacesInvoiceId).toBe(invoice.id);
  expect(await rowOf(invoice.id)).toMatchObject({ status: "voided", voidReason: "Wrong price", replacementInvoiceId: successor.id, outstandingAmountMinor: 0 });
});

test("an invoice with confirmed money stands, and what it still owes counts in the totals", async () => {
  const member = gym.member();
  const owed = async () =>
    (await owner.api.membershipInvoices.list()).outstandingByCurrency.find(({ currency }) => currency === "INR")?.outstandingAmountMinor ?? 0;
  const before = await owed();
  const { invoice } = await owner.api.membershipInvoices.issue(issueOf(gym.period(member.id).id));
  const money = { amountMinor: 40_000, currency: "INR" as const, method: "cash" as const, reportedMoneyAt: null, reportedExternalReference: null };
  const { report } = await owner.api.membershipPayments.report({ memberId: member.id, receivingBranchId: gym.branchId, requestKey: "part", ...money });
  await owner.api.membershipPayments.confirm({
    reportId: report.id,
    requestKey: "part",
    reportedPortionMinor: 40_000,
    paymentAmountMinor: 40_000,
    retainedAdvanceMinor: 0,
    actualMoneyAt: null,
    allocations: [{ invoiceId: invoice.id, amountMinor: 40_000 }],
    evidenceKind: null,
    evidenceReference: null,
    receivingEndpointId: null,
    externalReference: null,
  });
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
  expect((await reception.api.membershipInvoices.list()).invoices[0]).toMatchObject({ id: invoice.id, canVoid: false });
  await expect(reception.api.membershipInvoices.issue(issueOf(gym.period(gym.member().id).id))).rejects.toMatchObject(refused(403));
  await expect(reception.api.membershipInvoices.void(voiding)).rejects.toMatchObject(refused(403));
  gym.grant(reception, "membership_invoices.void", gym.branchId);
  expect((await reception.api.membershipInvoices.void(voiding)).invoice.status).toBe("voided");
  await expect(reception.api.membershipInvoices.replace({ ...voiding, requestKey: "replace" })).rejects.toMatchObject(refused(403));
});
