/*
 * Plays two phones on one sample server: a form hook filled in from lists read earlier, and a
 * colleague who records a part of the same size straight through the API. `arrange` makes the
 * records and reads the lists, `PARTS` pairs the form with the colleague's call for each kind of
 * record, and `openPhone` turns a press into one word for its outcome. The order matters
 * throughout: the facts are read first and the colleague records afterwards, so the form works
 * from a stale list. The later tests cover when the question must stay away, when it must come
 * again, and a session that ends during the look.
 */
import { randomUUID } from "node:crypto";
import { endStaffSession } from "@/api/session-epoch";
import type { ApiClient } from "@/api/staff-api";
import { useDeposit } from "@/features/finance/cash/deposits/use-deposit";
import { useRecordMovement } from "@/features/finance/cash/movements/use-record-movement";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { useConfirmation } from "@/features/finance/payments/use-confirmation";
import { useReimbursement } from "@/features/finance/suppliers/claims/use-reimbursement";
import { creditSource } from "@/features/finance/suppliers/payouts/credit-actions";
import { useCreditAction } from "@/features/finance/suppliers/payouts/use-credit-action";
import { usePayout } from "@/features/finance/suppliers/payouts/use-payout";
import { useSupplierReturn } from "@/features/finance/suppliers/payouts/use-supplier-return";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { members } from "@/server/records/members/member";
import { gym, owner, server } from "@/server/testing/sample-gym";
import { openForm } from "@/testing/errands/open-form";
import type { UseFinanceAttempt } from "./use-finance-attempt";

/**
 * Filled before the tests run. The mocked `requireBusinessApi` reads it only when called, so the
 * hoisted factory may name it before it has a value.
 */
let mockApi: ApiClient;
beforeAll(() => {
  mockApi = owner.api;
});
jest.mock("@/features/finance/kit/business-api", () => ({ requireBusinessApi: () => mockApi }));
// The application counts as being in the foreground throughout, and no change of that is ever
// reported.
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => true, subscribeForeground: () => () => {} }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({}), subscribeNetworkState: () => () => {} }));

const context = { accountId: "account", businessId: "gym", role: "owner" } as FinanceSectionContext;
const host = { onChanged: () => {} };
const section = { context, currency: "INR", openSheet: "form", branchName: () => undefined, hostOf: () => host } as unknown as SupplierSection;

/**
 * Must be called anew for each write. Two writes that shared a key would look like one request
 * sent twice.
 */
const key = () => ({ requestKey: randomUUID() });
/**
 * In minor units: a whole is 1,000 rupees and a part is 10. One part by each of two people leaves
 * 98000, so the second is not turned away for want of money.
 */
const WHOLE = { currency: "INR", amountMinor: 100_000 } as const;
const PART = { currency: "INR", amountMinor: 1_000 } as const;
const references = { evidenceReference: "Line 4", accountReference: "Main", externalReference: "TX1" };
const verified = { ...references, method: "upi", actualMoneyAt: null, evidenceKind: "bank_record", cashMovementId: null } as const;
/**
 * The entries as a person types them. "10" rupees is the 1000 minor units of `PART`, so both sides
 * record the same sum and the question has a reason.
 */
const typed = { ...references, amount: "10", dateText: "2026-01-05", timeText: "14:30" };

/** One record of each kind, and the lists in which a phone has read them. */
async function arrange() {
  const { branches, cashSessions, membershipPayments, supplierFinance } = mockApi;
  const branchId = (await branches.list())[0]!.id;
  const cash = { ...WHOLE, method: "cash", reportedMoneyAt: null, reportedExternalReference: null, receivingBranchId: branchId } as const;
  const reported = await membershipPayments.report({ ...cash, memberId: gym.records.all(members)[0]!.id, ...key() });
  // Read back from the queue, since the form works on a report as the queue lists it.
  const report = (await membershipPayments.queue()).reports.find(({ id }) => id === reported.report.id)!;

  // A random name gives each call a supplier of its own, though the tests share one server.
  const { supplier } = await supplierFinance.suppliers.create({ name: randomUUID(), ...key() });
  const owed = { ...WHOLE, branchId, supplierId: supplier.id };
  const texts = { category: "water", reference: null, description: null, dueOn: null } as const;
  const bill = await supplierFinance.bills.create({ ...owed, ...texts, knowledge: "billed", ...key() });
  // Paid without a bill, so none of it settles anything yet. The cases that apply, write off or
  // return credit draw on this payout.
  const payout = await supplierFinance.payouts.record({ ...owed, ...verified, billId: null, ...key() });
  const spent = { category: "water", claimantAssignmentId: null, incurredOn: "2026-01-05", description: null, evidenceReference: null } as const;
  const { claim } = await supplierFinance.claims.create({ ...WHOLE, ...spent, branchId, ...key() });
  // Read after the records exist and before anybody records a part. Each response adds its own
  // lists to one object, which the forms later take as what the phone knows.
  const lists = {
    ...(await supplierFinance.suppliers.list()),
    ...(await supplierFinance.payouts.list()),
    ...(await supplierFinance.credits.list()),
    ...(await supplierFinance.claims.list()),
    ...(await supplierFinance.bills.list()),
  };

  // Relies on the sample gym having an open cash session; without one, the `!` lets undefined
  // through and this line throws.
  const sessionId = (await cashSessions.list()).sessions.find(({ state }) => state === "open")!.id;
  const { movement } = await cashSessions.movementRecord({ sessionId, kind: "deposit_removal", amountMinor: 100_000, description: "Bank", ...key() });
  const { session, movements, deposits } = await cashSessions.detail({ sessionId });
  // Taking out cash for the bank makes a deposit, which is found by the movement that removed the
  // cash.
  const deposit = deposits.find(({ removalMovementId }) => removalMovementId === movement.id)!;
  return { report, bill, payout, claim, ...lists, session, movements, deposit };
}

/**
 * Follows whatever `arrange` returns, so a new record there is available to the cases without a
 * second list of types.
 */
type Facts = Awaited<ReturnType<typeof arrange>>;
type Form = { form: Pick<UseFinanceAttempt<unknown>, "attempt" | "failure">; fill: () => void; press: () => void };

/** Who records a part of each record on a phone, and on another one. */
const PARTS: Record<string, { useForm: (facts: Facts) => Form; record: (facts: Facts) => Promise<unknown> }> = {
  "a payment report": {
    useForm({ report }) {
      const { form, change, confirm } = useConfirmation({ context, report, amend: () => {}, host });
      // Portion, amount and advance are equal, so the whole 10 rupees become an advance and no
      // invoice has to be chosen.
      return { form, fill: () => change({ portion: "10", amount: "10", advance: "10" }), press: confirm };
    },
    record({ report }) {
      const proof = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null, actualMoneyAt: null };
      // Matches the form: 1000 reported, 1000 paid and 1000 kept as advance leave nothing to
      // allocate.
      const money = { reportedPortionMinor: 1_000, paymentAmountMinor: 1_000, retainedAdvanceMinor: 1_000, allocations: [] };
      return mockApi.membershipPayments.confirm({ reportId: report.id, ...money, ...proof, ...key() });
    },
  },
  "a bill that is paid": {
    useForm({ bill, ...facts }) {
      const { frame, change, record } = usePayout({ section, ...facts });
      // Supplier and branch go in with a change of their own, ahead of the bill that belongs to
      // them.
      const fill = () => {
        change({ supplierId: bill.supplier.id, branchId: bill.branchId });
        change({ billId: bill.id, ...typed });
      };
      return { form: frame.form, fill, press: record };
    },
    record: ({ bill: { id: billId, supplier, branchId } }) =>
      mockApi.supplierFinance.payouts.record({ ...PART, ...verified, supplierId: supplier.id, branchId, billId, ...key() }),
  },
  "a bill that takes credit": {
    useForm({ payout, bill, ...facts }) {
      const { frame, change, apply } = useCreditAction({ section, ...facts });
      // Credit and bill are both still whole at 100000, so taking 1000 from one for the other
      // leaves room for a second part on either side.
      return { form: frame.form, fill: () => change({ source: creditSource(payout), billId: bill.id, amount: "10" }), press: apply };
    },
    record: ({ bill, payout }) => mockApi.supplierFinance.credits.apply({ ...PART, sourcePayoutId: payout.payoutId, billId: bill.id, ...key() }),
  },
  "a credit that is written off": {
    useForm({ payout, ...facts }) {
      const { frame, change, writeOff } = useCreditAction({ section, ...facts });
      return { form: frame.form, fill: () => change({ source: creditSource(payout), amount: "10", reason: "Closed" }), press: writeOff };
    },
    record: ({ payout }) => mockApi.supplierFinance.credits.writeOff({ sourcePayoutId: payout.payoutId, amountMinor: 1_000, reason: "Closed", ...key() }),
  },
  "a credit that comes back": {
    useForm({ payout, ...facts }) {
      const { frame, change, verify } = useSupplierReturn({ section, ...facts });
      return { form: frame.form, fill: () => change({ sourcePayoutId: payout.payoutId, ...typed }), press: verify };
    },
    record: ({ payout: { payoutId: sourcePayoutId, supplier, branchId } }) =>
      mockApi.supplierFinance.credits.verifyReturn({ ...PART, ...verified, sourcePayoutId, supplierId: supplier.id, branchId, ...key() }),
  },
  "a claim": {
    useForm({ claim, claims }) {
      const { frame, change, record } = useReimbursement(section, claims);
      return { form: frame.form, fill: () => change({ claimId: claim.id, ...typed }), press: record };
    },
    record: ({ claim }) => mockApi.supplierFinance.claims.reimburse({ ...PART, ...verified, claimId: claim.id, ...key() }),
  },
  "cash for the bank": {
    useForm({ deposit, session }) {
      // One hook holds two writes for a deposit, one that verifies it and one that reports it
      // lost. This case uses only the first.
      const { verifying, change } = useDeposit({ context, deposit, sessionId: session.id, host });
      const fill = () => change({ verifiedAmount: "10", accountReference: "Main", bankReference: "TX1", citation: "Line 4" });
      return { form: verifying.form, fill, press: verifying.send };
    },
    record({ deposit: { removalMovementId } }) {
      const proof = { accountReference: "Main", bankTransactionReference: "TX1", evidenceKind: "citation", evidenceReference: "Line 4" } as const;
      return mockApi.cashSessions.depositVerify({ removalMovementId, amountMinor: 1_000, ...proof, ...key() });
    },
  },
  "cash that was lost": {
    useForm({ deposit, session }) {
      const { losing, change } = useDeposit({ context, deposit, sessionId: session.id, host });
      return { form: losing.form, fill: () => change({ discrepancyAmount: "10", discrepancyReason: "Lost" }), press: losing.send };
    },
    record: ({ deposit: { removalMovementId } }) =>
      mockApi.cashSessions.depositDiscrepancy({ removalMovementId, amountMinor: 1_000, reason: "Lost", ...key() }),
  },
  "cash that comes back": {
    useForm({ deposit, session, movements }) {
      const { movement, change, record } = useRecordMovement({ context, session, movements, host });
      // A return has to name the removal that it reverses; the colleague's call names the same one
      // as `returnsMovementId`.
      const fill = () => change({ kind: "deposit_return", amount: "10", description: "Back", originalId: deposit.removalMovementId });
      return { form: movement.form, fill, press: record };
    },
    record({ deposit, session }) {
      const returned = { kind: "deposit_return", amountMinor: 1_000, description: "Back", returnsMovementId: deposit.removalMovementId } as const;
      return mockApi.cashSessions.movementRecord({ sessionId: session.id, ...returned, ...key() });
    },
  },
};

async function openPhone(useForm: () => Form) {
  const page = await openForm(useForm);
  // Filled in as soon as it opens, so a test decides by the place of this call what has been
  // recorded before the typing and what after.
  await page.act(({ fill }) => fill());
  return {
    close: page.close,
    async press() {
      await page.act(({ press }) => press());
      // Waits while the attempt is pending. No attempt at all also ends the wait, which is the
      // case after a saved write and after the question.
      const { form } = await page.until(({ form: { attempt } }) => attempt?.state !== "pending");
      // A failure's kind comes first, so the question reads "overtaken". With neither a failure
      // nor a held attempt, the write went through.
      return form.failure?.kind ?? form.attempt?.state ?? "recorded";
    },
  };
}

test.each(Object.entries(PARTS))("of two who record a part of %s, the second is asked once whether it is the same money", async (_, { useForm, record }) => {
  const facts = await arrange();
  const phone = await openPhone(() => useForm(facts));
  // Comes after the form was filled and before it is pressed. Earlier or later, the form would
  // have nothing to notice.
  await record(facts);
  // The first press leaves a failure of kind "overtaken". `sendPrepared` passes that on with the
  // second press, which is how the same sum gets through without another question.
  expect([await phone.press(), await phone.press()]).toEqual(["overtaken", "recorded"]);
  phone.close();
});

test("nobody is asked about a part of their own that the lists lack yet", async () => {
  const facts = await arrange();
  // Takes the first two entries of `PARTS`, so their order there decides what is tested: the
  // payment report and the paid bill.
  for (const { useForm } of Object.values(PARTS).slice(0, 2)) {
    for (const turn of ["first", "second"]) {
      // Both turns open with the same old facts. In the second, the list lacks the 1000 of the
      // first, but that part is the person's own and raises no question.
      const phone = await openPhone(() => useForm(facts));
      expect([turn, await phone.press()]).toEqual([turn, "recorded"]);
      phone.close();
    }
  }
});

test("nobody is asked about parts of their own that they recorded since they began to type", async () => {
  const facts = await arrange();
  // Begun on the untouched credit of 100000 and left open while two returns of 1000 each are
  // recorded from the same phone.
  const begun = await openPhone(() => PARTS["a credit that is written off"]!.useForm(facts));
  for (const turn of ["first", "second"]) {
    // Reads the credits again for each turn, so these forms know of the returns before them. Only
    // the form begun earlier is behind.
    const newest = { ...facts, ...(await mockApi.supplierFinance.credits.list()) };
    const phone = await openPhone(() => PARTS["a credit that comes back"]!.useForm(newest));
    expect([turn, await phone.press()]).toEqual([turn, "recorded"]);
    phone.close();
  }
  // The credit is now 2000 lower than when this form was filled, yet both parts are the person's
  // own, so the write-off goes out at the first press.
  expect(await begun.press()).toBe("recorded");
  begun.close();
});

test("a look without an answer holds nobody up", async () => {
  const facts = await arrange();
  const { useForm, record } = PARTS["a claim"]!;
  const phone = await openPhone(() => useForm(facts));
  await record(facts);
  // Set only now because `arrange` reads the same list. With `times: 1` the fault is used up by
  // the look, and the write itself is answered.
  await server.trial("faults", { path: "supplierFinance.claims.list", kind: "no-answer", times: 1 });
  // The colleague's part is really there, but the look could not learn of it. It gives way instead
  // of blocking the payment.
  expect(await phone.press()).toBe("recorded");
  phone.close();
});

test("whoever goes on from the question to the next record is asked there, too", async () => {
  // Arranged one after the other, so the claims of `next` were listed when both claims existed and
  // one form can choose either.
  const [first, next] = [await arrange(), await arrange()];
  const page = await openForm(() => useReimbursement(section, next.claims));
  // The form stays open across both rounds. The "overtaken" left by the first claim must not count
  // as consent for the second, or its question would be skipped.
  for (const facts of [first, next]) {
    await page.act(({ change }) => change({ claimId: facts.claim.id, ...typed }));
    await PARTS["a claim"]!.record(facts);
    await page.act(({ record }) => record());
    // Waits until no attempt is held, since the question puts the fields back in place of the
    // panel.
    const { frame } = await page.until((form) => !form.frame.form.attempt);
    expect(frame.form.failure?.kind).toBe("overtaken");
  }
  page.close();
});

test("what somebody pressed right before they signed out does not go out under the next one's name", async () => {
  const facts = await arrange();
  const phone = await openPhone(() => PARTS["a claim"]!.useForm(facts));
  // Holds up the look, not the reimbursement, which leaves a gap between the press and the
  // request. It applies once, so the list read at the end is not delayed.
  await server.trial("faults", { path: "supplierFinance.claims.list", kind: "delay", ms: 50, times: 1 });
  // Deliberately not awaited: the session has to end while the look is still under way.
  const pressed = phone.press();
  endStaffSession();
  expect(await pressed).toBe("ambiguous");
  // The server's own record proves that no reimbursement arrived, which the word "ambiguous" alone
  // could not.
  expect((await mockApi.supplierFinance.claims.list()).claims.find(({ id }) => id === facts.claim.id)).toMatchObject({ reimbursedAmountMinor: 0 });
  phone.close();
});
