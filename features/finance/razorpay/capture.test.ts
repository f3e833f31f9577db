/*
 * Pins the rules for allocating captured money: when it is refused, which invoices qualify, which
 * branch receives it and how the sum splits between invoice and advance. The shared fixtures
 * describe a case that passes, and the rows override only what their rule needs. Fixtures and
 * payloads count minor units while the typed amount is rupee text, so the conversion is covered in
 * both directions.
 */
import { type AllocatableInvoice, type Capture, eligibleInvoicesFor, noAllocateReason, prepareAllocation, receivingBranchId, startAmount } from "./capture";

/**
 * The capture is worth ₹1,500.50 and the invoice below owes ₹1,200.00, so the two upper limits can
 * be told apart.
 */
const capture = { amountMinor: 150_050, currency: "INR", providerPaymentId: "pay_1", allocated: false, testMode: false } as Capture;
const invoice = {
  id: "first",
  invoiceReference: "INV-1",
  memberName: "Rani Das",
  memberNumber: "0007",
  branchId: "second",
  currency: "INR",
  status: "active",
  outstandingAmountMinor: 120_000,
} as AllocatableInvoice;

const open = { mode: "razorpay", razorpayAvailable: true } as const;

// Rows with more than one cause fix which reason wins: "Already allocated" over test mode, "View
// only" over already allocated, and "Not available" over view only. A row that omits state or
// canAllocate gets the permissive default from the callback.
test.each([
  { rule: "live money", change: {}, reason: null },
  { rule: "money of the test mode", change: { testMode: true }, reason: "Test-mode payment, cannot settle invoices" },
  { rule: "allocated money of the test mode", change: { testMode: true, allocated: true }, reason: "Already allocated" },
  { rule: "allocated money, for staff who may only look", change: { allocated: true }, canAllocate: false, reason: "View only" },
  { rule: "any money, while the gym collects cash", change: {}, state: { ...open, mode: "cash" as const }, canAllocate: false, reason: "Not available" },
  { rule: "any money, without the gateway", change: {}, state: { ...open, razorpayAvailable: false }, reason: "Not available" },
])("why $rule cannot be allocated: $reason", ({ change, state = open, canAllocate = true, reason }) => {
  expect(noAllocateReason({ ...capture, ...change }, state, canAllocate)).toBe(reason);
});

test("money settles only active invoices of its own currency that still owe something", () => {
  // Each of the three copies breaks exactly one condition. They stand before the valid invoice, so
  // getting that one alone shows that each was dropped.
  const others = [{ status: "voided" }, { currency: "USD" }, { outstandingAmountMinor: 0 }].map((change) => ({ ...invoice, ...change }) as AllocatableInvoice);
  expect(eligibleInvoicesFor([...others, invoice], capture)).toEqual([invoice]);
});

// The order is the picked branch, then the invoice's own if it is listed, then the first listed.
// With an empty list the invoice's branch is kept, as the last row shows.
test.each([
  { rule: "the picked branch", picked: "main", listed: ["main", "second"], expected: "main" },
  { rule: "the invoice's own", picked: null, listed: ["main", "second"], expected: "second" },
  { rule: "the first one where the invoice's is not the caller's", picked: null, listed: ["main"], expected: "main" },
  { rule: "the invoice's own while no branch is listed", picked: null, listed: [], expected: "second" },
])("the money arrives at $rule", ({ picked, listed, expected }) => {
  const branches = listed.map((id) => ({ id, name: id }));
  expect(receivingBranchId(picked, invoice, branches)).toBe(expected);
});

/**
 * The branch "main" differs from the invoice's "second", so the payload shows that the given
 * branch is used.
 */
const allocate = (amount: string) => prepareAllocation({ invoice, amount, branchId: "main" }, capture);

// Of 150,050 minor units, 100,000 go to the invoice and 50,050 remain as the advance. The starting
// amount is the whole capture without a trailing zero. The empty objects match any row, so the
// test fixes that there are six rows but checks the values of the last three only.
test("what the invoice does not take is kept as an advance", () => {
  expect(startAmount(capture)).toBe("1500.5");
  expect(allocate("1000.00")).toMatchObject({
    payload: { invoiceId: "first", amountMinor: 100_000, retainedAdvanceMinor: 50_050, receivingBranchId: "main" },
    rows: [{}, {}, {}, { value: "INV-1 · outstanding ₹1,200.00" }, { value: "₹1,000.00" }, { value: "₹500.50" }],
  });
});

// 1500.51 is above both limits yet the message names the capture, so that limit is tested first.
// 1200.01 fits the capture and exceeds the invoice by a single paisa.
test.each([
  { amount: "", problem: "Enter the amount to allocate in rupees." },
  { amount: "1500.51", problem: "The amount cannot be more than the ₹1,500.50 of this captured payment." },
  { amount: "1200.01", problem: "The amount cannot be more than the ₹1,200.00 still outstanding on INV-1." },
])("allocating '$amount': $problem", ({ amount, problem }) => {
  // Compares the whole result, so a refusal must come without a payload or rows.
  expect(allocate(amount)).toEqual({ problem });
});
