/*
 * Runs payment reports through their whole life over the API: recording, confirming, closing as a
 * duplicate and reading back as history. reportOf and confirmationOf build complete requests of
 * 150,000 in cash, and each test changes just the fields that it is about. Repeated request keys
 * and rights taken away or granted one at a time show what is answered as a replay and what is
 * decided anew. Where the API offers no way to a state, a test writes to the store itself.
 */
import { invoices } from "@/server/records/payments/invoices";
import { receivingAccounts } from "@/server/records/payments/payment-settings";
import { gym, owner, reception, server, trainer } from "@/server/testing/sample-gym";
import type { SignedIn } from "@/server/testing/test-server";

const refused = (status: number, error: unknown = expect.any(String)) => ({ status, data: { error } });

/**
 * A new request key each time, so two reports with the same content are two reports. Fields in
 * change win over the defaults.
 */
function reportOf(memberId: string, change = {}) {
  const money = { amountMinor: 150_000, currency: "INR" as const, method: "cash" as const, reportedMoneyAt: null, reportedExternalReference: null };
  return { memberId, receivingBranchId: gym.branchId, requestKey: crypto.randomUUID(), ...money, ...change };
}

/**
 * What a cash confirmation has to send: each of the four evidence fields, as null.
 */
const cash = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };

/**
 * By default the whole payment is kept as an advance, so the amounts add up without an invoice. A
 * test that allocates money has to lower retainedAdvanceMinor by as much.
 */
function confirmationOf(reportId: string, change = {}) {
  const money = { reportedPortionMinor: 150_000, paymentAmountMinor: 150_000, retainedAdvanceMinor: 150_000, actualMoneyAt: null, allocations: [] };
  return { reportId, requestKey: crypto.randomUUID(), ...money, ...cash, ...change };
}

const queuedIds = async ({ api }: SignedIn) => (await api.membershipPayments.queue()).reports.map(({ id }) => id);

test("a report is recorded once, waits in the queue and leaves it when its money is confirmed", async () => {
  const sent = reportOf(gym.member().id);
  const { report, replayed } = await owner.api.membershipPayments.report(sent);
  expect([replayed, report.status, report.remainingAmountMinor]).toEqual([false, "pending", 150_000]);
  // A replay returns the report as it was recorded, and no second one is made.
  expect(await owner.api.membershipPayments.report(sent)).toEqual({ report, replayed: true });
  expect(await queuedIds(owner)).toContain(report.id);
  // The same key with another amount is no repeat, and it is refused instead of being answered
  // with the first report.
  await expect(owner.api.membershipPayments.report({ ...sent, amountMinor: 1 })).rejects.toMatchObject(refused(409, "request_key_reused"));

  // The reported portion is what counts against the report, not the payment amount, which stays at
  // 150,000 here. It leaves 100,000 to confirm.
  await owner.api.membershipPayments.confirm(confirmationOf(report.id, { reportedPortionMinor: 50_000 }));
  expect((await owner.api.membershipPayments.history({ reportId: report.id })).report).toMatchObject({
    status: "partially_confirmed",
    remainingAmountMinor: 100_000,
  });
  // The default portion of 150,000 is more than the 100,000 left.
  await expect(owner.api.membershipPayments.confirm(confirmationOf(report.id))).rejects.toMatchObject(refused(400, expect.stringContaining("left to confirm")));
  const last = confirmationOf(report.id, { reportedPortionMinor: 100_000 });
  const confirmed = await owner.api.membershipPayments.confirm(last);
  expect(await queuedIds(owner)).not.toContain(report.id);
  // The report is closed by now, and the repeated confirmation still gets its first answer. With a
  // new key it would be refused, as the last line shows.
  expect(await owner.api.membershipPayments.confirm(last)).toEqual({ ...confirmed, replayed: true });
  // Whoever may not confirm is not told either what a confirmation answered.
  await expect(reception.api.membershipPayments.confirm(last)).rejects.toMatchObject(refused(403));
  await expect(owner.api.membershipPayments.confirm(confirmationOf(report.id))).rejects.toMatchObject(refused(409));
});

test("an archived member's report is refused with a reason that says so, and the retry gets a new decision", async () => {
  const archived = gym.member({ status: "archived" });
  const sent = reportOf(archived.id);
  await expect(owner.api.membershipPayments.report(sent)).rejects.toMatchObject(refused(409, expect.stringMatching(/archiv/i)));
  // The same member is written again, now active. The refusal was not kept under the request key,
  // so the identical request is decided anew and recorded for the first time.
  gym.member({ ...archived, status: "active" });
  expect((await owner.api.membershipPayments.report(sent)).replayed).toBe(false);
});

test("whoever has recorded a report hears so again although the right to it has ended since, and nobody else does", async () => {
  const sent = reportOf(gym.member().id);
  const { report } = await reception.api.membershipPayments.report(sent);
  gym.withoutRights(reception);
  // The replay needs no right any more, since it records nothing new.
  expect(await reception.api.membershipPayments.report(sent)).toEqual({ report, replayed: true });
  // Another amount under the old key and the old content under a new key both count as new
  // requests, so the missing right decides.
  for (const other of [
    { ...sent, amountMinor: 1 },
    { ...sent, requestKey: crypto.randomUUID() },
  ])
    await expect(reception.api.membershipPayments.report(other)).rejects.toMatchObject(refused(403));
  // The trainer sends the very same request and gets the refusal, not the answer that reception
  // got.
  await expect(trainer.api.membershipPayments.report(sent)).rejects.toMatchObject(refused(403));
});

test("each payment right opens what belongs to it, at its branch", async () => {
  const { report } = await owner.api.membershipPayments.report(reportOf(gym.member().id));
  const upi = (await owner.api.membershipPayments.report(reportOf(gym.member().id, { method: "upi" }))).report;
  gym.withoutRights(reception);
  await expect(reception.api.membershipPayments.queue()).rejects.toMatchObject(refused(403));
  await expect(reception.api.membershipPayments.report(reportOf(gym.member().id))).rejects.toMatchObject(refused(403));

  gym.grant(reception, "finance.payment.report_pending", gym.branchId);
  await reception.api.membershipPayments.report(reportOf(gym.member().id));
  // Being allowed to report money does not include confirming it.
  await expect(reception.api.membershipPayments.confirm(confirmationOf(report.id))).rejects.toMatchObject(refused(403));

  gym.grant(reception, "finance.payment.confirm", gym.branchId);
  const { reports } = await reception.api.membershipPayments.queue();
  // Picks the two flags of one queued report, or undefined if it is not in the queue.
  const flags = (id: string) => reports.filter((row) => row.id === id).map(({ canConfirm, canLinkDuplicate }) => ({ canConfirm, canLinkDuplicate }))[0];
  expect(flags(report.id)).toEqual({ canConfirm: true, canLinkDuplicate: true });
  // This right is enough to confirm the cash report but not the UPI one, which it can still link
  // as a duplicate.
  expect(flags(upi.id)).toEqual({ canConfirm: false, canLinkDuplicate: true });
});

test("a payment settles invoices of its member up to what they owe", async () => {
  const member = gym.member();
  const { invoice } = await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(member.id).id, requestKey: "first" });
  // A valid open invoice, but of another member.
  const stranger = await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(gym.member().id).id, requestKey: "second" });
  const { report } = await owner.api.membershipPayments.report(reportOf(member.id, { amountMinor: 200_000 }));
  const confirm = (invoiceId: string, amountMinor: number, retainedAdvanceMinor: number) =>
    owner.api.membershipPayments.confirm(
      confirmationOf(report.id, {
        reportedPortionMinor: 200_000,
        paymentAmountMinor: 200_000,
        retainedAdvanceMinor,
        allocations: [{ invoiceId, amountMinor }],
      }),
    );

  // The parts come to 150,000, while the payment is 200,000.
  await expect(confirm(invoice.id, 150_000, 0)).rejects.toMatchObject(refused(400, expect.stringContaining("must add up")));
  // Here the sum is right, 150,001 and 49,999, but the allocation is 1 more than the invoice owes.
  await expect(confirm(invoice.id, 150_001, 49_999)).rejects.toMatchObject(refused(400, expect.stringContaining("still owes")));
  // Sum and amount both fit, so the refusal can only be about the owner of the invoice.
  await expect(confirm(stranger.invoice.id, 150_000, 50_000)).rejects.toMatchObject(refused(400, expect.stringContaining("another member")));
  const { id: _, ...billed } = gym.records.need(invoices, invoice.id, "This invoice was not found.");
  // A copy of the invoice in another currency goes straight into the store. It owes as much and
  // belongs to the same member, yet it is not offered for a report in INR.
  server.service.store.write(() => gym.records.put(invoices, { ...billed, id: crypto.randomUUID(), currency: "USD" }));
  expect((await owner.api.membershipPayments.eligibleInvoices({ reportId: report.id })).invoices).toMatchObject([
    { invoiceId: invoice.id, outstandingAmountMinor: 150_000 },
  ]);

  const { allocations, receipt } = await confirm(invoice.id, 150_000, 50_000);
  expect(allocations).toMatchObject([{ invoiceId: invoice.id, outstandingBeforeMinor: 150_000 }]);
  // The invoice is settled, so nothing is left to allocate to, although 50,000 of the payment was
  // retained.
  expect((await owner.api.membershipPayments.eligibleInvoices({ reportId: report.id })).invoices).toEqual([]);
  expect((await owner.api.membershipPayments.memberHistory({ memberId: member.id })).payments).toMatchObject([
    { status: "confirmed", amountMinor: 200_000, receiptReference: receipt.receiptReference },
  ]);
});

test("money other than cash needs its evidence, and cash carries none", async () => {
  const { report } = await owner.api.membershipPayments.report(reportOf(gym.member().id, { method: "upi" }));
  const { endpoints } = await owner.api.membershipPayments.endpoints.available({ reportId: report.id });
  expect(endpoints.map(({ kind }) => kind)).toEqual(["bank_account", "upi_merchant", "card_terminal"]);
  // The second endpoint is the UPI one, which fits the method of the report.
  const evidence = { evidenceKind: "merchant_record", evidenceReference: "Line 4", receivingEndpointId: endpoints[1]?.id, externalReference: "UTR 1" };
  await expect(owner.api.membershipPayments.confirm(confirmationOf(report.id))).rejects.toMatchObject(refused(400));
  // One missing piece of evidence is enough for a refusal; the next line sends the same fields
  // complete.
  await expect(owner.api.membershipPayments.confirm(confirmationOf(report.id, { ...evidence, externalReference: null }))).rejects.toMatchObject(refused(400));
  await owner.api.membershipPayments.confirm(confirmationOf(report.id, evidence));
  const paidCash = (await owner.api.membershipPayments.report(reportOf(gym.member().id))).report;
  // Evidence that was accepted for UPI is refused for cash.
  await expect(owner.api.membershipPayments.confirm(confirmationOf(paidCash.id, evidence))).rejects.toMatchObject(refused(400));
});

test("other money than cash arrives at the active accounts of the settings, and only without one of a kind at that which a gym begins with", async () => {
  const { report } = await owner.api.membershipPayments.report(reportOf(gym.member().id, { method: "upi" }));
  const offered = async () => (await owner.api.membershipPayments.endpoints.available({ reportId: report.id })).endpoints.map(({ label }) => label);
  const { list, create, update } = owner.api.receivingAccounts;
  const [bank, upi] = (await list()).accounts;
  // Narrows the types for the lines below and stops the test with a clear message if the sample
  // gym changes.
  if (bank?.kind !== "bank" || upi?.kind !== "upi_vpa") throw new Error("The sample gym has an account of each kind.");
  expect(await offered()).toEqual([bank.label, upi.label, "Card machine"]);

  // Longer than an endpoint's label may be: the account takes 120 characters, and the endpoint
  // shows the first 100.
  const longest = "L".repeat(120);
  await create({ kind: "upi_vpa", label: longest, branchId: gym.branchId, requestKey: "new" });
  // Ends the old UPI account after the new one exists, so the kind still has an active account and
  // no default steps in.
  await update({ id: upi.id, expectedVersion: upi.version, active: false, requestKey: "end" });
  expect(await offered()).toEqual([longest.slice(0, 100), bank.label, "Card machine"]);
  const atBranches = (await reception.api.membershipPayments.endpoints.list()).endpoints.map(({ label, branchIds }) => [label, branchIds.length]);
  // The new account was made for one branch and arrives at that one, while the others serve three.
  expect(atBranches).toEqual([
    [longest.slice(0, 100), 1],
    [bank.label, 3],
    ["Card machine", 3],
  ]);

  // It was chosen while it was still offered.
  const evidence = { evidenceKind: "merchant_record", evidenceReference: "Line 4", receivingEndpointId: upi.id, externalReference: "UTR 1" };
  await owner.api.membershipPayments.confirm(confirmationOf(report.id, evidence));

  // Takes away the accounts themselves, so each kind falls back to what a gym begins with.
  server.service.store.write(() => {
    for (const { id } of gym.records.all(receivingAccounts)) gym.records.remove(receivingAccounts, id);
  });
  expect(await offered()).toEqual(["Current account", "UPI QR at the desk", "Card machine"]);
});

test("a report is closed as a duplicate of another open one, under the assignment that saw it", async () => {
  const member = gym.member();
  const [first, second] = await Promise.all([reportOf(member.id), reportOf(member.id)].map((sent) => owner.api.membershipPayments.report(sent)));
  if (!first || !second) throw new Error("Both reports are recorded.");
  // Same member and amount as the other two, so the method alone sets it apart.
  const card = await owner.api.membershipPayments.report(reportOf(member.id, { method: "card_terminal" }));
  // Closing a report has to name the staff assignment that its history showed. A member's id in
  // that place is refused with 409.
  const { assignmentId } = await owner.api.membershipPayments.history({ reportId: first.report.id });
  const resolution = {
    reportId: second.report.id,
    assignmentId,
    outcome: "duplicate" as const,
    reason: "Typed twice",
    duplicateOfReportId: first.report.id,
    requestKey: "dup",
  };

  await expect(owner.api.membershipPayments.resolve({ ...resolution, assignmentId: member.id })).rejects.toMatchObject(
    refused(409, expect.stringContaining("staff assignment")),
  );
  // A cash report cannot be a duplicate of one paid by card.
  await expect(owner.api.membershipPayments.resolve({ ...resolution, duplicateOfReportId: card.report.id })).rejects.toMatchObject(refused(400));
  await owner.api.membershipPayments.resolve(resolution);
  // The repeat is answered although the report is closed by now, while a new key meets the closed
  // report.
  expect((await owner.api.membershipPayments.resolve(resolution)).replayed).toBe(true);
  await expect(owner.api.membershipPayments.resolve({ ...resolution, requestKey: "again" })).rejects.toMatchObject(refused(409));

  // The link can be read from the report that was kept, which lists what was closed in its favour.
  const { linkedDuplicates } = await owner.api.membershipPayments.history({ reportId: first.report.id });
  expect(linkedDuplicates).toEqual([{ reportId: second.report.id, acknowledgementReference: second.report.acknowledgementReference }]);
  expect((await owner.api.membershipPayments.resolvedReports()).reports[0]).toMatchObject({ reportId: second.report.id, outcome: "duplicate" });
});

test("money is not called recorded already because the invoice or the report that was chosen with it has ended since", async () => {
  const { id: memberId } = gym.member();
  const report = async () => (await owner.api.membershipPayments.report(reportOf(memberId))).report.id;
  // Two open reports of one member: the first is tried against a voided invoice, the second is
  // confirmed so that it can no longer be the original of a duplicate.
  const [reportId, other] = [await report(), await report()];
  const { invoice } = await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(memberId).id, requestKey: "billed" });
  await owner.api.membershipInvoices.void({ invoiceId: invoice.id, reason: "Mistake", requestKey: "void" });
  const allocated = { retainedAdvanceMinor: 0, allocations: [{ invoiceId: invoice.id, amountMinor: 150_000 }] };
  // The expected status is 400. With 409, which other tests here get for a closed report, the
  // answer would look as if the money had been recorded already.
  await expect(owner.api.membershipPayments.confirm(confirmationOf(reportId, allocated))).rejects.toMatchObject(refused(400));

  // Confirms the full 150,000, which closes this report.
  await owner.api.membershipPayments.confirm(confirmationOf(other));
  const { assignmentId } = await owner.api.membershipPayments.history({ reportId });
  const duplicate = { reportId, assignmentId, outcome: "duplicate" as const, reason: "Typed twice", duplicateOfReportId: other, requestKey: "late" };
  await expect(owner.api.membershipPayments.resolve(duplicate)).rejects.toMatchObject(refused(400));
});

test("a member's history comes page by page, the newest first", async () => {
  const member = gym.member();
  // The amount is also the minute of the report, so the amounts alone show the order: 3 is the
  // newest.
  for (const amountMinor of [1, 2, 3]) {
    server.service.clock.set(`2031-03-01T09:0${amountMinor}:00Z`);
    await owner.api.membershipPayments.report(reportOf(member.id, { amountMinor }));
  }
  server.service.clock.set(null);
  const first = await owner.api.membershipPayments.memberHistory({ memberId: member.id, limit: 2 });
  // The cursor of the first page leads to the one row that is left. The empty string is there for
  // the type, as a first page of two out of three has a cursor.
  const last = await owner.api.membershipPayments.memberHistory({ memberId: member.id, limit: 2, cursor: first.nextCursor ?? "" });
  expect([first, last].map(({ payments }) => payments.map(({ amountMinor }) => amountMinor))).toEqual([[3, 2], [1]]);
  // No cursor means that there is no further page.
  expect(last.nextCursor).toBeNull();
});

test("a member's history has each payment at the time of its money, as far as that is known, and what is left of a report", async () => {
  const { id: memberId } = gym.member();
  const { membershipPayments } = owner.api;
  const reportedMoneyAt = "2026-01-10T05:00:00.000Z";
  const { report } = await membershipPayments.report(reportOf(memberId, { reportedMoneyAt }));
  const rows = async () =>
    (await membershipPayments.memberHistory({ memberId, limit: 50 })).payments.map(({ occurredAt, status, amountMinor }) => [occurredAt, status, amountMinor]);
  // Nothing is confirmed yet, so the row has the time that the member reported.
  expect(await rows()).toEqual([[reportedMoneyAt, "pending", 150_000]]);
  const actualMoneyAt = "2026-01-09T05:00:00.000Z";
  await membershipPayments.confirm(confirmationOf(report.id, { reportedPortionMinor: 50_000, actualMoneyAt }));
  const first = [actualMoneyAt, "confirmed", 150_000];
  // A partly confirmed report gives two rows: the payment at its actual time, and the 100,000
  // still waiting at the reported time. The waiting row comes first because 10 January is later
  // than 9 January.
  expect(await rows()).toEqual([[reportedMoneyAt, "pending", 100_000], first]);
  // No actual time is given here, so the payment appears at the reported one. Nothing is left to
  // confirm, and the pending row is gone.
  await membershipPayments.confirm(confirmationOf(report.id, { reportedPortionMinor: 100_000 }));
  expect(await rows()).toEqual([[reportedMoneyAt, "confirmed", 150_000], first]);
});
