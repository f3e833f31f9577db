/*
 * Checks the payment input schemas by feeding them plain objects, with no server or database
 * behind them. Each table starts from one base object, spreads a row's change over it and passes
 * the result to safeParse, so a row shows what a single change does. Rows with a message also pin
 * the wording of the issue. The last two tests cover what the tables don't: a default value, and
 * the path under which a check that compares two fields reports its issue.
 */
import * as v from "valibot";
import { membershipPaymentMemberHistoryInput, membershipPaymentResolutionInput } from "./membership-payment-resolutions";
import { membershipPaymentConfirmInput, membershipPaymentEndpointCreateInput, membershipPaymentReportInput } from "./membership-payments";

/**
 * One id can serve as member, branch, report and invoice, because these tests look at the form of
 * an id and not at what it points to.
 */
const id = "11111111-1111-1111-1111-111111111111";

/**
 * This must pass by itself, as the first row with its empty change proves. If it didn't, the
 * refusing rows would succeed for the wrong reason.
 */
const report = {
  memberId: id,
  receivingBranchId: id,
  amountMinor: 150_000,
  currency: "INR",
  method: "cash",
  reportedMoneyAt: null,
  reportedExternalReference: null,
  requestKey: "key",
};

/**
 * Repeats the message in reportedSourceTime word for word, so a change of wording there has to be
 * made here too.
 */
const precision = "Use no more than millisecond precision for a reported source time.";

// Spreading undefined over the base overwrites its null, and v.nullable takes null but not
// undefined, so that row stands for a field left out. In the fraction rows, ".1234Z" matches the
// pattern for four or more digits before the Z, while ".123Z" doesn't.
test.each([
  { rule: "null says that no time was given", change: {}, accepted: true },
  { rule: "the time may not be left out", change: { reportedMoneyAt: undefined }, accepted: false },
  { rule: "three fraction digits pass", change: { reportedMoneyAt: "2026-03-01T10:00:00.123Z" }, accepted: true },
  { rule: "four fraction digits are too many", change: { reportedMoneyAt: "2026-03-01T10:00:00.1234Z" }, accepted: false, message: precision },
  { rule: "an offset is no instant", change: { reportedMoneyAt: "2026-03-01T10:00:00+05:30" }, accepted: false },
  { rule: "money of the online gateway is not reported by hand", change: { method: "razorpay" }, accepted: false },
  { rule: "the largest amount passes", change: { amountMinor: 100_000_000_000 }, accepted: true },
  { rule: "one more is refused", change: { amountMinor: 100_000_000_001 }, accepted: false },
  { rule: "a reference of blanks is none", change: { reportedExternalReference: "   " }, accepted: false },
])("report: $rule", ({ change, accepted, message }) => {
  const result = v.safeParse(membershipPaymentReportInput, { ...report, ...change });
  expect(result.success).toBe(accepted);
  // Comparing the whole list shows that the named issue is the only one. Rows without a message
  // check acceptance alone.
  if (message) expect(result.issues?.map((issue) => issue.message)).toEqual([message]);
});

const confirmation = {
  reportId: id,
  requestKey: "key",
  reportedPortionMinor: 1,
  paymentAmountMinor: 1,
  retainedAdvanceMinor: 0,
  actualMoneyAt: null,
  allocations: [],
  evidenceKind: null,
  evidenceReference: null,
  receivingEndpointId: null,
  externalReference: null,
};

// The length row has one blank and 128 letters, 129 characters in all, so it fails only because
// the reference is measured untrimmed.
test.each([
  { rule: "all of a payment may stay as advance", change: {}, accepted: true },
  { rule: "an external reference keeps its blanks", change: { externalReference: " ab " }, accepted: true },
  { rule: "an external reference is more than blanks", change: { externalReference: "  " }, accepted: false },
  { rule: "blanks count for its length", change: { externalReference: ` ${"a".repeat(128)}` }, accepted: false },
  { rule: "50 allocations pass", change: { allocations: Array(50).fill({ invoiceId: id, amountMinor: 1 }) }, accepted: true },
  { rule: "51 are too many", change: { allocations: Array(51).fill({ invoiceId: id, amountMinor: 1 }) }, accepted: false },
])("confirmation: $rule", ({ change, accepted }) => {
  const sent = { ...confirmation, ...change };
  const result = v.safeParse(membershipPaymentConfirmInput, sent);
  expect(result.success).toBe(accepted);
  // Equality with what was sent shows that parsing changed nothing; if " ab " were trimmed, this
  // would fail.
  if (accepted) expect(result.output).toEqual(sent);
});

/**
 * Has no outcome, so it isn't a valid input until a row adds one.
 */
const resolution = { reportId: id, assignmentId: id, requestKey: "key", reason: "The transfer failed" };

test.each([
  { rule: "money that never came needs its evidence", value: { outcome: "not_paid" }, accepted: false },
  { rule: "with its evidence it passes", value: { outcome: "not_paid", evidenceKind: "not_sent", evidenceReference: "a".repeat(160) }, accepted: true },
  { rule: "a duplicate names the other report", value: { outcome: "duplicate", duplicateOfReportId: id }, accepted: true },
  { rule: "and carries no evidence", value: { outcome: "duplicate", duplicateOfReportId: id, evidenceKind: "failed" }, accepted: false },
  { rule: "nobody resolves by hand", value: { outcome: "resolved" }, accepted: false },
  {
    rule: "a reason without NUL",
    value: { outcome: "duplicate", duplicateOfReportId: id, reason: "a\u0000" },
    accepted: false,
    message: "text cannot contain NUL",
  },
])("resolution: $rule", ({ value, accepted, message }) => {
  const result = v.safeParse(membershipPaymentResolutionInput, { ...resolution, ...value });
  expect(result.success).toBe(accepted);
  if (message) expect(result.issues?.map((issue) => issue.message)).toEqual([message]);
});

test("a page of the member's history has 25 rows unless asked otherwise, and its limit is a number", () => {
  expect(v.parse(membershipPaymentMemberHistoryInput, { memberId: id }).limit).toBe(25);
  // The string "50" is refused and not converted, so a caller that reads the limit from a query
  // string must turn it into a number first.
  expect(v.is(membershipPaymentMemberHistoryInput, { memberId: id, limit: "50" })).toBe(false);
});

test("an endpoint is identified by the fields of its kind", () => {
  // The kind and the identity are each valid alone. Only their disagreement can fail, which leads
  // to the check across both fields.
  const endpoint = { kind: "bank_account", identity: { kind: "upi_merchant", vpa: "gym@bank" }, label: "Bank", branchIds: [id], requestKey: "key" };
  const [issue] = v.safeParse(membershipPaymentEndpointCreateInput, endpoint).issues ?? [];
  // If the input were accepted, the empty list would leave issue undefined and the comparison
  // would fail instead of throwing.
  expect([issue?.message, issue && v.getDotPath(issue)]).toEqual(["identity fields must match the receiving endpoint kind", "identity"]);
});
