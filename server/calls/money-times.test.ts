/*
 * Sets the server's clock, then sends each kind of dated money twice: once with a time that must
 * be accepted, once with one that lies too far ahead. `AT` holds the writes dated by an instant
 * and `ON` those dated by a day; `cases` puts both into one table. No records are set up, so the
 * status alone tells how far a write got.
 */
import { randomUUID } from "node:crypto";
import { owner, server } from "@/server/testing/sample-gym";
import type { Client } from "@/server/testing/test-server";

// Ten minutes before midnight at the gym.
beforeAll(() => server.service.clock.set("2031-03-10T18:20:00.000Z"));

const money = { amountMinor: 100, currency: "INR" } as const;
/**
 * Makes a new key at each call, so the two sends of a case are separate writes.
 */
const keyed = () => ({ requestKey: randomUUID() });
const evidence = { evidenceKind: "bank_record", evidenceReference: "Line 4", externalReference: "TX1" } as const;
const transfer = { ...money, method: "bank_transfer", accountReference: "Main", cashMovementId: null, ...evidence } as const;
const credit = { amountMinor: 100, accountReference: "Main", bankTransactionReference: "TX1", evidenceKind: "citation", evidenceReference: "Line 4" } as const;
const id = randomUUID();

/** Their records don't exist: what passes the check ends with "not found". */
const AT: Record<string, (api: Client, at: string) => Promise<unknown>> = {
  "a reported payment": ({ membershipPayments }, reportedMoneyAt) =>
    membershipPayments.report({ ...money, memberId: id, receivingBranchId: id, method: "upi", reportedMoneyAt, reportedExternalReference: null, ...keyed() }),
  "a confirmed payment": ({ membershipPayments }, actualMoneyAt) => {
    // The 100 that were paid are all kept as an advance with nothing allocated, so the parts add
    // up.
    const amounts = { reportedPortionMinor: 100, paymentAmountMinor: 100, retainedAdvanceMinor: 100, allocations: [] };
    return membershipPayments.confirm({ reportId: id, actualMoneyAt, ...amounts, ...evidence, receivingEndpointId: id, ...keyed() });
  },
  "a payout": ({ supplierFinance }, actualMoneyAt) =>
    supplierFinance.payouts.record({ ...transfer, supplierId: id, billId: null, branchId: id, actualMoneyAt, ...keyed() }),
  "a credit that came back": ({ supplierFinance }, actualMoneyAt) =>
    supplierFinance.credits.verifyReturn({ ...transfer, sourcePayoutId: id, supplierId: id, branchId: id, actualMoneyAt, ...keyed() }),
  "a reimbursement": ({ supplierFinance }, actualMoneyAt) => supplierFinance.claims.reimburse({ ...transfer, claimId: id, actualMoneyAt, ...keyed() }),
  "a deposit at the bank": ({ cashSessions }, creditedAt) => cashSessions.depositVerify({ ...credit, removalMovementId: id, creditedAt, ...keyed() }),
  "a deposit found later": ({ cashSessions }, creditedAt) =>
    cashSessions.depositDiscrepancyReclassify({ ...credit, kind: "verified_deposit", discrepancyId: id, reason: "Found", creditedAt, ...keyed() }),
};

/**
 * The second argument is a day such as 2031-03-10 here, which is compared with the gym's own date
 * as text.
 */
const ON: typeof AT = {
  "a claimed expense": ({ supplierFinance }, incurredOn) => {
    const expense = { category: "water", description: null, evidenceReference: null, claimantAssignmentId: null } as const;
    return supplierFinance.claims.create({ ...money, ...expense, branchId: id, incurredOn, ...keyed() });
  },
  "an opening balance": ({ openingBalances }, cutoverDate) => {
    const party = { type: "supplier", name: "Periyar Water" } as const;
    return openingBalances.create({ ...money, kind: "supplier_due", party, branchId: id, cutoverDate, reference: "Page 3", ...keyed() });
  },
};

/**
 * 18:25 UTC is 23:55 at the gym and thus still the same day, so an instant must be compared as an
 * instant and not by its date. For days, a minute after 23:50 is still 10 March, which makes 11
 * March too late.
 */
const cases = [
  ...Object.entries(AT).map(([what, send]) => ({ what, send, latest: "2031-03-10T18:20:50.000Z", tooLate: "2031-03-10T18:25:00.000Z" })),
  ...Object.entries(ON).map(([what, send]) => ({ what, send, latest: "2031-03-10", tooLate: "2031-03-11" })),
];

test.each(cases)("$what may be dated a minute ahead and no later", async ({ send, latest, tooLate }) => {
  await expect(send(owner.api, latest)).rejects.toMatchObject({ status: 404 });
  await expect(send(owner.api, tooLate)).rejects.toMatchObject({ status: 400, data: { error: "Money cannot be dated in the future." } });
});
