/*
 * Tests on what footing a member may enter a branch, as one table of cases for the entitlement
 * call. Each case starts with a new member, gives it periods, bills, payments or grants, and
 * compares only the fields that it names. The clock is set once to noon of 10 March 2031 in the
 * gym's zone, and the dates in the cases lie around that day.
 */
import { randomUUID } from "node:crypto";
import { type AccessGrant, accessGrants } from "@/server/records/attendance/access-grant";
import { branches } from "@/server/records/gyms";
import { gym, owner, reception, server } from "@/server/testing/sample-gym";

beforeAll(() => server.service.clock.set("2031-03-10T06:30:00.000Z"));

const ends = "2031-03-12T00:00:00.000Z";
/**
 * Writes a grant straight into the records. It copies one of the sample gym to have the remaining
 * fields filled, and runs from 9 to 12 March without being tied to a branch. The change comes
 * last, so a case can replace any of this.
 */
const grant = (memberId: string, change: Partial<AccessGrant>) =>
  server.service.store.write(() => {
    const [sample] = gym.records.all(accessGrants);
    if (!sample) throw new Error("The sample gym has no access grant.");
    gym.records.put(accessGrants, { ...sample, id: randomUUID(), memberId, branchId: null, startsAt: "2031-03-09T00:00:00.000Z", expiresAt: ends, ...change });
  });
const period = (memberId: string, lastValidDate: string, change: object = {}) => gym.period(memberId, { startDate: "2031-02-11", lastValidDate, ...change });
/**
 * Without this step a period owes nothing and reads as paid, as in the first case.
 */
const bill = ({ id }: { id: string }) => owner.api.membershipInvoices.issue({ membershipPeriodId: id, requestKey: randomUUID() });
/**
 * Only reports the money; nobody confirms it in these cases. The amount is in paise, so 150 000
 * are 1500 rupees.
 */
const reportCash = (memberId: string, amountMinor: number) => {
  const money = { currency: "INR" as const, method: "cash" as const, reportedMoneyAt: null, reportedExternalReference: null };
  return owner.api.membershipPayments.report({ memberId, receivingBranchId: gym.branchId, amountMinor, requestKey: randomUUID(), ...money });
};

test.each([
  {
    rule: "a membership lets in until the last valid day of the gym has ended",
    // The day ends at 18:30 UTC in a zone that is five and a half hours ahead, hence the last
    // millisecond before it.
    arrange: (id: string) => void period(id, "2031-03-10"),
    entitlement: { state: "paid", allowed: true, validUntil: "2031-03-10T18:29:59.999Z", paymentStatus: "paid" },
  },
  {
    rule: "an archived member is not let in, though the membership goes on",
    arrange: async (id: string) => {
      period(id, "2031-03-10");
      await owner.api.members.archive({ memberId: id });
    },
    entitlement: { state: "paid", allowed: false },
  },
  {
    rule: "a membership whose invoice still owes money lets in with the payment due",
    arrange: (id: string) => bill(period(id, "2031-03-10")),
    entitlement: { state: "grace", allowed: true, validUntil: "2031-03-10T18:29:59.999Z", paymentStatus: "due" },
  },
  {
    rule: "money that was paid at the desk is not asked for again before somebody has confirmed it",
    arrange: async (id: string) => {
      await bill(period(id, "2031-03-10"));
      // The report covers the whole bill, so nothing is left to ask for. The invoice stays open
      // until the money is confirmed, which gives "grace" together with "unknown".
      await reportCash(id, 150_000);
    },
    entitlement: { state: "grace", allowed: true, paymentStatus: "unknown" },
  },
  {
    rule: "what a part payment leaves is asked for",
    arrange: async (id: string) => {
      await bill(period(id, "2031-03-10"));
      // 50 000 less than in the case before, so a part of the bill is still to be asked for.
      await reportCash(id, 100_000);
    },
    entitlement: { state: "grace", paymentStatus: "due" },
  },
  {
    rule: "an invoice that was voided owes nothing",
    arrange: async (id: string) => {
      const { invoice } = await bill(period(id, "2031-03-10"));
      await owner.api.membershipInvoices.void({ invoiceId: invoice.id, reason: "Typing error", requestKey: randomUUID() });
    },
    entitlement: { state: "paid", paymentStatus: "paid" },
  },
  {
    rule: "a membership comes before a trial",
    arrange: (id: string) => {
      // Both would let the member in; the state shows which of them is looked at first.
      period(id, "2031-03-31");
      grant(id, { kind: "trial" });
    },
    entitlement: { state: "paid", allowed: true },
  },
  { rule: "a trial lets in", arrange: (id: string) => grant(id, { kind: "trial" }), entitlement: { state: "trial", allowed: true, validUntil: ends } },
  {
    rule: "provisional access lets in although the payment is due",
    arrange: (id: string) => grant(id, { kind: "provisional" }),
    entitlement: { state: "provisional", allowed: true, paymentStatus: "due" },
  },
  { rule: "a cancelled grant does not", arrange: (id: string) => grant(id, { cancelledAt: ends }), entitlement: { state: "unknown", allowed: false } },
  {
    rule: "a membership that ended yesterday does not",
    // The last valid day is 9 March and today is the 10th, so the period is over and nothing
    // follows it.
    arrange: (id: string) => void period(id, "2031-03-09"),
    entitlement: { state: "expired", allowed: false },
  },
  {
    rule: "a membership of another branch does not",
    // The state is "unknown" and not "expired", because the plan still runs somewhere.
    arrange: (id: string) => void period(id, "2031-03-31", { branchScope: "selected", scopeBranchIds: [otherBranchId()] }),
    entitlement: { state: "unknown", allowed: false },
  },
  {
    rule: "a membership that goes on at another branch has not expired, whatever ended before it",
    arrange: (id: string) => {
      // This period alone would give "expired"; the second one, running elsewhere, turns that into
      // "unknown".
      period(id, "2031-03-09");
      period(id, "2031-03-31", { startDate: "2031-03-10", branchScope: "selected", scopeBranchIds: [otherBranchId()] });
    },
    entitlement: { state: "unknown", allowed: false },
  },
  {
    rule: "nor has a trial that goes on at another branch",
    arrange: (id: string) => {
      // Ended six and a half hours before the time on the clock, while the next grant runs until
      // 12 March.
      grant(id, { kind: "trial", expiresAt: "2031-03-10T00:00:00.000Z" });
      grant(id, { kind: "trial", branchId: otherBranchId() });
    },
    entitlement: { state: "unknown", allowed: false },
  },
  { rule: "without any of them nothing is known", arrange: () => {}, entitlement: { state: "unknown", allowed: false, validUntil: null } },
])("$rule", async ({ arrange: prepare, entitlement }) => {
  const { id: memberId } = gym.member();
  await prepare(memberId);
  const { api } = reception;
  await expect(api.accessGrants.entitlement({ memberId, branchId: gym.branchId })).resolves.toMatchObject(entitlement);
});

/**
 * May stand below the table, because the cases call it only when their tests run and this constant
 * has its value by then.
 */
const otherBranchId = () => gym.records.all(branches).find(({ id }) => id !== gym.branchId)?.id ?? "";
