/*
 * Pins down the pure rules behind reporting a payment: reading and showing money, reading a local
 * time, building the request, and moving a submission from state to state. Most cases are table
 * rows that pair an input with the exact value or error text expected, so rewording a message
 * breaks a row here. The last three tests belong together: a failure is first sorted into a kind,
 * and that kind then decides whether the report may be edited or must be held.
 */
import { formatAmountMinor, parseAmountMinor } from "@/ui/forms/payment-amount";
import { buildPaymentReportInput, parseReportedMoneyAt } from "./payment-report";
import {
  mapPaymentFailure,
  type PaymentAttempt,
  type PaymentSubmissionEvent,
  type PaymentSubmissionState,
  paymentAttemptAfterFailure,
  paymentSubmissionReducer,
} from "./payment-submission";

/**
 * Shared by the rows for a sign, a comma and a missing digit before the point.
 */
const DIGITS_ONLY = "the fee must be digits with an optional decimal point, without symbols, commas or signs.";

// A number in `read` is the amount in minor units; a string is the refusal. "1500.5" gives 150050
// because a single decimal counts as tenths. One billion is still accepted, while 0.01 more is too
// large. Zero is refused like a blank field unless the row passes a minimum of 0.
test.each([
  { typed: " 1500 ", read: 150_000 },
  { typed: "1500.5", read: 150_050 },
  { typed: "1500.55", read: 150_055 },
  { typed: "1500.555", read: "INR allows at most 2 decimal places for the fee." },
  { typed: "1000000000", read: 100_000_000_000 },
  { typed: "1000000000.01", read: "the fee is too large." },
  { typed: "9".repeat(400), read: "the fee is too large." },
  { typed: "0.00", read: "Enter the fee." },
  { typed: "  ", read: "Enter the fee." },
  { typed: "-5", read: DIGITS_ONLY },
  { typed: "1,500", read: DIGITS_ONLY },
  { typed: ".5", read: DIGITS_ONLY },
  { typed: "12.5", currency: "JPY", read: "JPY has no decimal places. Enter the fee as a whole number." },
  { typed: "1.2345", currency: "KWD", read: "KWD allows at most 3 decimal places for the fee." },
  // Script engines say 0 digits here; the gyms' books have two.
  { typed: "12.5", currency: "PKR", read: 1250 },
  { typed: "0", currency: "JPY", minimum: 0, read: 0 },
])("the amount $typed $currency is read as $read", ({ typed, currency = "INR", minimum, read }) => {
  expect(parseAmountMinor(typed, currency, "the fee", minimum)).toEqual(typeof read === "number" ? { ok: true, minor: read } : { ok: false, error: read });
});

test("an amount is shown with its currency's digits, grouped by thousands", () => {
  // Ten million minor units with two decimals make 100,000.00, grouped by thousands even for INR.
  // JPY has no decimals, so 1500 stays 1,500.
  expect([formatAmountMinor(10_000_000, "INR"), formatAmountMinor(1500, "JPY")]).toEqual(["₹100,000.00", "¥1,500"]);
  expect(() => formatAmountMinor(1, "none")).toThrow("The runtime did not report digits for none");
});

// India is 5:30 ahead of UTC, so 14:30 becomes 09:00Z. A null `iso` means blank and accepted;
// undefined means refused. 30 February and 24:00 have the right digit pattern, so only the
// conversion to an instant can refuse them.
test.each([
  { typed: "2026-11-19 14:30", iso: "2026-11-19T09:00:00.000Z" },
  { typed: " 2026-11-19T14:30 ", iso: "2026-11-19T09:00:00.000Z" },
  { typed: "", iso: null },
  ...["2026-11-19", "2026-02-30 10:00", "2026-11-19 24:00", "19-11-2026 14:30"].map((typed) => ({ typed, iso: undefined })),
])("the time $typed in a gym in India is $iso", ({ typed, iso }) => {
  const read = parseReportedMoneyAt(typed, "Asia/Kolkata");
  expect(read).toEqual(iso === undefined ? { ok: false, error: "Enter a valid date and time as YYYY-MM-DD HH:MM, or leave it blank." } : { ok: true, iso });
});

test("a report shows all its errors at once, and sends what was typed without the blanks around it", () => {
  const draft = {
    memberId: "m",
    receivingBranchId: "b",
    amountText: "10",
    currency: "INR",
    method: "cash",
    reportedMoneyAtText: "",
    referenceText: " slip 4 ",
  };
  expect(buildPaymentReportInput(draft, "UTC")).toEqual({
    ok: true,
    input: {
      memberId: "m",
      receivingBranchId: "b",
      amountMinor: 1000,
      currency: "INR",
      method: "cash",
      reportedMoneyAt: null,
      reportedExternalReference: "slip 4",
    },
  });
  // Each field breaks its own rule: a lone space counts as no member, and 129 characters is one
  // over the limit.
  const empty = { ...draft, memberId: " ", receivingBranchId: "", amountText: "", reportedMoneyAtText: "today", referenceText: "x".repeat(129) };
  const refused = buildPaymentReportInput(empty, "UTC");
  // An accepted report would give `true` here and fail. The list also fixes the order of the
  // errors.
  expect(refused.ok || Object.keys(refused.errors)).toEqual(["member", "branch", "amount", "reportedMoneyAt", "reference"]);
});

test.each<{ rule: string; events: PaymentSubmissionEvent[]; state: PaymentSubmissionState }>([
  { rule: "a refusal lets the fields be edited", events: [{ type: "failed", kind: "invalid" }], state: { status: "editing" } },
  { rule: "an edit waits for the answer", events: [{ type: "edit" }], state: { status: "sending", requestKey: "one", wasAmbiguous: false } },
  { rule: "a lost answer keeps the key", events: [{ type: "failed", kind: "network" }], state: { status: "confirm-retry", requestKey: "one" } },
  {
    rule: "a retry sends the same key, and no refusal frees it any more",
    events: [
      { type: "failed", kind: "server" },
      { type: "submit", requestKey: "two" },
      { type: "failed", kind: "invalid" },
    ],
    state: { status: "confirm-retry", requestKey: "one" },
  },
  { rule: "a second tap changes nothing", events: [{ type: "submit", requestKey: "two" }, { type: "saved" }], state: { status: "saved" } },
])("$rule", ({ events, state }) => {
  // Each row starts with a first request already under way under key "one", so a key "two" in the
  // result would mean that a retry or second tap had replaced it.
  const sending: PaymentSubmissionState = { status: "sending", requestKey: "one", wasAmbiguous: false };
  expect(events.reduce(paymentSubmissionReducer, sending)).toEqual(state);
});

// Failures arrive in several shapes, as a thrown error, a status or a code. The odd capital in
// "member_Archived" checks that case is ignored.
test.each([
  { failure: new TypeError("no network"), kind: "network" },
  { failure: { status: 500, code: "INTERNAL_SERVER_ERROR" }, kind: "server" },
  { failure: { statusCode: 401 }, kind: "unauthorized" },
  { failure: { code: "FORBIDDEN", data: { error: "business selection required" } }, kind: "business-selection-required" },
  { failure: { code: "CONFLICT", data: { error: "member_Archived" } }, kind: "archived-member" },
  { failure: { status: 409 }, kind: "duplicate" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(mapPaymentFailure(failure)).toBe(kind));

test("a report that may have been saved outlives every refusal", () => {
  const attempt = { requestKey: "one", wasAmbiguous: false } as PaymentAttempt;
  expect(paymentAttemptAfterFailure(attempt, "invalid")).toBeNull();
  const unclear = paymentAttemptAfterFailure(attempt, "network");
  expect(unclear && paymentAttemptAfterFailure(unclear, "invalid")).toEqual({ ...attempt, wasAmbiguous: true });
});
