/*
 * Checks how the supplier forms turn typed drafts into payloads and confirmation rows, and how
 * they list what can be chosen. The prepare functions answer with either a problem or a payload,
 * and the shared helper turns an unexpected problem into a failed test. Fixtures are spread and
 * overridden per case, so each test states just what matters to it. Times and dates depend on the
 * gym's time zone, which is set once before the tests run.
 */
import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import { sessionChoices } from "@/features/finance/cash/session-choices";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { NEW_BILL_ACTION, prepareAdjustment, prepareBilledAmount, prepareDispute, prepareResolution } from "@/features/finance/suppliers/bills/bill-actions";
import { billChoices } from "@/features/finance/suppliers/bills/bill-choices";
import { NEW_BILL, prepareBill } from "@/features/finance/suppliers/bills/bill-record";
import { claimBranches, NEW_CLAIM, prepareClaim } from "@/features/finance/suppliers/claims/claim-record";
import { NEW_REIMBURSEMENT, prepareReimbursement } from "@/features/finance/suppliers/claims/reimbursement";
import { NEW_CREDIT_ACTION, prepareCreditApplication, prepareWriteOff } from "@/features/finance/suppliers/payouts/credit-actions";
import { NEW_RETURN, prepareReturn } from "@/features/finance/suppliers/payouts/credit-return";
import { changePayout, NEW_PAYOUT, preparePayout } from "@/features/finance/suppliers/payouts/payout-record";
import type { SupplierBill } from "@/features/finance/suppliers/supplier-records";
import { movementsToLink } from "@/features/finance/suppliers/use-drawer";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";

const proven = { dateText: "2026-11-19", timeText: "14:30", evidenceReference: " Line 4 ", accountReference: "Main", externalReference: "TX1" };
const supplier = { id: "s", name: "Steelform" };
/**
 * The same 9000 minor units read as 90.00 in INR, 9000 in JPY and 9.000 in KWD, so the currency
 * alone decides how an amount typed against this bill is scaled.
 */
const billIn = (currency: "JPY" | "KWD" | "INR") => ({ id: "b", supplier, category: "water", currency, effectiveAmountMinor: 9000 }) as const;
const payoutFacts = { suppliers: [supplier], bills: [billIn("INR")], movements: null, currency: "INR" };

// Kolkata is five and a half hours ahead of UTC, so 14:30 typed here is sent as 09:00Z, and a
// drawer closed at 15:35Z reads 9:05 pm.
beforeAll(() => setGymTimeZone("Asia/Kolkata"));

/**
 * Narrows the result to its sendable side; a refused form fails the test with its own sentence
 * rather than with a missing payload.
 */
function sent<Payload>(prepared: PreparedWrite<Payload>) {
  if ("problem" in prepared) throw new Error(prepared.problem);
  return prepared;
}

// Each text is chosen to come to 1500 minor units in its own currency: "1500" in JPY with no
// decimals, "15" in INR with two, "1.5" in KWD with three. Reading one with another currency's
// decimals gives a different number or a refusal.
test("every amount is read in the currency that it is shown and sent in", () => {
  const action = { ...NEW_BILL_ACTION, reason: "r", agreementReference: "a", disputeId: "d", outcome: "supplier_agreement" } as const;
  // The credit is in KWD while the bill it is applied to is in INR, so "15" must become 1500 and
  // not 15000.
  const source = { id: "p", label: "Steelform", currency: "KWD", branchId: "b" };
  const credit = { supplier, currency: "JPY" } as const;
  const claim = { id: "c", currency: "KWD", outstandingAmountMinor: 5000, incurredOn: "2026-11-01" } as const;
  const forms: Record<string, [PreparedWrite<object>, number]> = {
    "bill in yen": [prepareBill({ ...NEW_BILL, supplierId: "s", branchId: "b", amount: "1500" }, { ...payoutFacts, branches: null, currency: "JPY" }), 1500],
    "billed amount": [prepareBilledAmount({ ...action, billedAmount: "1500" }, billIn("JPY")), 1500],
    "revised amount": [prepareAdjustment({ ...action, revisedAmount: "1.5" }, billIn("KWD")), 1500],
    "disputed amount": [prepareDispute({ ...action, disputedAmount: "1.5" }, billIn("KWD")), 1500],
    "agreed amount": [prepareResolution({ ...action, agreedAmount: "1500" }, billIn("JPY")), 1500],
    payout: [preparePayout({ ...NEW_PAYOUT, ...proven, supplierId: "s", branchId: "b", amount: "1500" }, { ...payoutFacts, currency: "JPY" }), 1500],
    // One amount field serves both: the bill's currency decides here, the credit's below.
    "applied credit": [prepareCreditApplication({ ...NEW_CREDIT_ACTION, source, billId: "b", amount: "15" }, [billIn("INR")]), 1500],
    "written-off credit": [prepareWriteOff({ ...NEW_CREDIT_ACTION, source, reason: "r", amount: "1.5" }), 1500],
    return: [prepareReturn({ ...NEW_RETURN, ...proven, amount: "1500" }, { credit, payout: { payoutId: "p", branchId: "b" }, movements: null }), 1500],
    claim: [prepareClaim({ ...NEW_CLAIM, branchId: "b", amount: "1500" }, { currency: "JPY", today: "2026-11-19" }), 1500],
    reimbursement: [prepareReimbursement({ ...NEW_REIMBURSEMENT, ...proven, claimId: "c", amount: "1.5" }, { claims: [claim], movements: null }), 1500],
  };
  for (const [form, [prepared, minor]] of Object.entries(forms)) {
    // The form's name is compared along with the payload so that a failure tells which form broke.
    // The comma or brace after the number keeps 15000 from passing as 1500, and the two spellings
    // cover both a prefixed key such as revisedAmountMinor and a bare amountMinor.
    expect([form, JSON.stringify(sent(prepared).payload)]).toEqual([
      form,
      expect.stringMatching(new RegExp(`AmountMinor":${minor}[,}]|"amountMinor":${minor}[,}]`)),
    ]);
  }
});

test("an awaited bill carries no amount, and a blank revised amount cancels what is not known yet", () => {
  // The draft still holds "90", yet an unknown bill must send null and show no amount row. The
  // blank reference also becomes null, and without a branch list the row shows the bare branch id.
  const bill = prepareBill({ ...NEW_BILL, supplierId: "s", branchId: "b", known: false, amount: "90", reference: " " }, { ...payoutFacts, branches: null });
  // Arrays inside toMatchObject must agree in length, so an extra row would fail here.
  expect(sent(bill)).toMatchObject({
    payload: { knowledge: "awaiting_bill", amountMinor: null, reference: null, dueOn: null },
    rows: [{ value: "Steelform" }, { value: "b" }, { value: "other" }, { value: "Awaiting bill" }],
  });
  // A bill with no known amount counts as 0 before the change, while the cancelled amount itself
  // is null and not 0.
  const cancelled = prepareAdjustment({ ...NEW_BILL_ACTION, reason: " Void ", agreementReference: "Letter" }, { ...billIn("INR"), effectiveAmountMinor: null });
  expect(sent(cancelled)).toMatchObject({
    payload: { body: { outcome: "cancellation", previousAmountMinor: 0, revisedAmountMinor: null, reason: "Void" } },
    rows: [{ value: "Cancel bill" }, { value: "Void" }],
  });
});

test("a payout is proven by its evidence or by the drawer, never by both", () => {
  // The draft carries both kinds of proof at once, so each method has to drop the other's.
  const draft = { ...NEW_PAYOUT, ...proven, supplierId: "s", branchId: "b", billId: "b", amount: "1,250.5", cashMovementId: "m" };
  // "1,250.5" loses its grouping comma and gains the missing decimal: 1250.50, or 125050 minor
  // units. The empty object leaves the fourth row unchecked, though it must be there.
  expect(sent(preparePayout(draft, payoutFacts))).toMatchObject({
    payload: { amountMinor: 125_050, actualMoneyAt: "2026-11-19T09:00:00.000Z", evidenceReference: "Line 4", cashMovementId: null },
    rows: [{ value: "Steelform" }, { label: "Bill", value: "Water" }, { value: "Bank transfer" }, {}, { value: "bank_record: Line 4" }],
  });
  // Switching the same draft to cash keeps the movement and sends all four evidence fields as
  // null.
  const cash = sent(preparePayout({ ...draft, method: "cash" }, payoutFacts));
  expect(cash.payload).toMatchObject({ evidenceKind: null, evidenceReference: null, accountReference: null, externalReference: null, cashMovementId: "m" });
  // The linked bill belongs to supplier "s", so it can't be paid under another supplier's id.
  expect(preparePayout({ ...draft, supplierId: "other" }, payoutFacts)).toEqual({ problem: "That bill is not listed for this supplier — refresh." });
  expect(preparePayout({ ...draft, timeText: "" }, payoutFacts)).toEqual({ problem: "Enter the money date and time, e.g. 2026-11-19 14:30." });
});

test("another supplier unlinks the bill and another drawer its movement; nothing else clears anything", () => {
  const draft = { ...NEW_PAYOUT, supplierId: "s", billId: "b", cashSessionId: "c", cashMovementId: "m" };
  // Only the bill goes; the drawer and its movement stay linked.
  expect(changePayout(draft, { supplierId: "t" })).toEqual({ ...draft, supplierId: "t", billId: null });
  // The movement is emptied to "" where an unlinked bill is null, and the bill survives.
  expect(changePayout(draft, { cashSessionId: "d" })).toEqual({ ...draft, cashSessionId: "d", cashMovementId: "" });
  // Changing the method to cash or the branch leaves bill, drawer and movement as they were.
  expect(changePayout(draft, { branchId: "x", method: "cash" })).toEqual({ ...draft, branchId: "x", method: "cash" });
});

test("own claims are offered only at active branches that the right covers", () => {
  const branches = [{ id: "a" }, { id: "b" }];
  // The right also names "closed", which is absent from the listed branches and therefore must not
  // appear.
  expect(claimBranches(branches, { selfClaimAllBranches: false, selfClaimBranchIds: ["b", "closed"] })).toEqual([{ id: "b" }]);
  // With the right to all branches, the empty id list restricts nothing.
  expect(claimBranches(branches, { selfClaimAllBranches: true, selfClaimBranchIds: [] })).toEqual(branches);
});

test("a bill is offered with what was paid on it, and with its branch where another one reads the same", () => {
  // Uses one id for bill and branch, so a label ending in "Branch b" shows which bill it stands
  // for. What is owed follows from what was paid: 9000 less 4000 leaves 5000.
  const bill = (id: string, paidAmountMinor: number, part: Partial<SupplierBill> = {}) =>
    ({
      ...billIn("INR"),
      id,
      branchId: id,
      paidAmountMinor,
      appliedAmountMinor: 0,
      outstandingAmountMinor: 9000 - paidAmountMinor,
      dueOn: null,
      ...part,
    }) as SupplierBill;
  const awaited = { effectiveAmountMinor: null, outstandingAmountMinor: null };
  // The fully paid bill is put first on purpose, since it is expected last.
  const bills = [bill("a", 9000), bill("b", 0), bill("c", 0), bill("d", 4000), bill("e", 4000, awaited)];
  const choices = billChoices(
    bills,
    () => "Water",
    (branchId) => `Branch ${branchId}`,
  );
  // Bills b and c would both read "Water · ₹90.00", so they alone get a branch. The paid part
  // already tells d from its neighbours, and e differs by its unknown amount. Bill a has nothing
  // outstanding, so it is disabled and moved to the end.
  expect(choices.map(({ label, disabled }) => [label, disabled])).toEqual([
    ["Water · ₹90.00 · Branch b", false],
    ["Water · ₹90.00 · Branch c", false],
    ["Water · ₹90.00 · ₹40.00 paid", false],
    ["Water · amount unknown · ₹40.00 paid", false],
    ["Water · ₹90.00 · ₹90.00 paid", true],
  ]);
});

test("two drawers of a branch that were closed on the same day are offered with the time", () => {
  // A null closing time makes an open drawer with no closing record, whose label carries no date.
  const drawer = (id: string, closedAt: string | null) =>
    ({ id, branch: { name: "Annex" }, currency: "INR", state: closedAt ? "closed" : "open", closing: closedAt && { at: closedAt } }) as CashSession;
  const drawers = [drawer("now", null), drawer("late", "2026-11-19T15:35:00Z"), drawer("early", "2026-11-19T08:00:00Z"), drawer("old", "2026-11-18T15:35:00Z")];
  // Two drawers share 19 November and need their times, 15:35Z being 9:05 pm and 08:00Z being 1:30
  // pm; the one of the 18th is alone on its day and shows the date only. The order given is kept.
  expect(sessionChoices(drawers).map(({ label }) => label)).toEqual([
    "Annex · INR",
    "Annex · INR · closed 19 Nov 2026 · 9:05 pm",
    "Annex · INR · closed 19 Nov 2026 · 1:30 pm",
    "Annex · INR · closed 18 Nov 2026",
  ]);
});

test("a payment is linked to what is left of cash that moved its way", () => {
  // By default an expense of 700 going out with nothing returned. The unlinked amount is left
  // undefined, which makes the function work out the rest itself.
  const movement = (id: string, part: Partial<CashMovement> = {}) =>
    ({ id, kind: "expense", direction: "outflow", amountMinor: 700, effectiveAmountMinor: 700, returnedAmountMinor: 0, ...part }) as CashMovement;
  const movements = [
    movement("whole"),
    movement("partly returned", { returnedAmountMinor: 300 }),
    movement("returned", { returnedAmountMinor: 700 }),
    movement("partly paid", { unlinkedAmountMinor: 180 }),
    movement("paid", { unlinkedAmountMinor: 0 }),
    movement("recording error", { effectiveAmountMinor: 0 }),
    movement("for the bank", { kind: "deposit_removal" }),
    movement("inflow", { kind: "manual_inflow", direction: "inflow" }),
  ];
  // What remains is 700 less 300, so 400, for the partly returned one, while a stated unlinked
  // amount of 180 is taken as it is. The fully returned, fully paid and mistaken ones come to 0
  // and drop out; the last two fail on kind and direction.
  expect(movementsToLink(movements, "outflow").map(({ id, amountMinor }) => [id, amountMinor])).toEqual([
    ["whole", 700],
    ["partly returned", 400],
    ["partly paid", 180],
  ]);
});
