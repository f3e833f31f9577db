/*
 * Checks which finance and payment inputs are accepted and what a refused one says. Both tables
 * pass their values through refusal, which flattens the validator's issues into short texts, and
 * compare the whole list, so an additional issue fails a row just as a missing one does. The
 * fixtures between the tables are base records that rows spread and then override in the field
 * under test. The last test looks at the parsed output instead of the issues.
 */
import * as v from "valibot";
import { membershipInvoiceIssueInput, membershipInvoiceReplaceInput, membershipInvoiceVoidInput } from "@/contracts/payments/membership-invoices";
import { membershipPaymentFollowUpInput } from "@/contracts/payments/membership-payment-follow-ups";
import { openingBalanceCorrectionInput, openingBalanceCreateInput } from "@/contracts/payments/opening-balances";
import { paymentCollectionUpdateInput, receivingAccountUpdateInput } from "@/contracts/payments/payment-collection";
import { razorpayAllocateInput, razorpayConfigSaveInput } from "@/contracts/payments/razorpay";
import { taxSettingsRateUpsertInput, taxSettingsUpdateInput } from "@/contracts/payments/tax-settings";
import { financeCollectedByDayInput, financeReportInput, financeSpendingSummaryInput } from "./finance-reports";

/**
 * Written in lower case and with letters in it: the last test sends it in upper case and expects
 * this form back, which an id of digits alone could not show.
 */
const ID = "0f8fad5b-d9cb-469f-a165-70867728950e";

/** "field: message" for each failure with a sentence of our own, "field" for the others; null when the value is accepted. */
function refusal(record: v.GenericSchema, value: unknown) {
  // safeParse returns the failures instead of throwing; issues is undefined for an accepted value,
  // which the fallback below turns into null.
  const { issues } = v.safeParse(record, value);
  // An issue of the whole record has no path, so its text starts with ": ". The validator's own
  // messages begin with a capital "Invalid" and shrink to "refused", which keeps its wording out
  // of the tables. The match is case-sensitive, so a sentence such as "invalid report date" stays
  // whole.
  return issues?.map((issue) => `${v.getDotPath(issue) ?? ""}: ${issue.message.replace(/^Invalid .*/, "refused")}`) ?? null;
}

/**
 * Nothing stands before the colon because the range rule belongs to the record, not to "from" or
 * "to".
 */
const REPORT_RANGE = [": Choose an inclusive range of at most 366 days"];

// Both ends count. 2024-01-01 to 2024-12-31 is 366 days, and so is 2023-01-01 to 2024-01-01 (365 +
// 1), while 2024-01-01 to 2025-01-01 is 367. For the daily range, 31 + 29 + 31 days reach the end
// of March 2024, so 1 April is day 92 and 2 April day 93. The row of the year 0 expects the two
// field issues alone, without a range issue on top.
test.each([
  { rule: "a leap year fits", record: financeReportInput, from: "2024-01-01", to: "2024-12-31", issues: null },
  { rule: "a year and a day fit after a common year", record: financeReportInput, from: "2023-01-01", to: "2024-01-01", issues: null },
  { rule: "but not after a leap year", record: financeReportInput, from: "2024-01-01", to: "2025-01-01", issues: REPORT_RANGE },
  { rule: "the end is not before the start", record: financeReportInput, from: "2024-01-02", to: "2024-01-01", issues: REPORT_RANGE },
  { rule: "spending keeps the same rule", record: financeSpendingSummaryInput, from: "2024-01-01", to: "2025-01-01", issues: REPORT_RANGE },
  { rule: "92 single days fit", record: financeCollectedByDayInput, from: "2024-01-01", to: "2024-04-01", issues: null },
  {
    rule: "93 do not",
    record: financeCollectedByDayInput,
    from: "2024-01-01",
    to: "2024-04-02",
    issues: [": Choose an inclusive range of at most 92 days"],
  },
  {
    rule: "the year 0 is no report date",
    record: financeReportInput,
    from: "0000-02-29",
    to: "0000-02-29",
    issues: ["from: invalid report date", "to: invalid report date"],
  },
])("report range: $rule", ({ record, from, to, issues }) => expect(refusal(record, { from, to })).toEqual(issues));

const issue = { membershipPeriodId: ID, requestKey: "key" };
/**
 * Has no nextFollowUpOn: the date rows add one, and the row about NUL in the note expects no issue
 * for its absence.
 */
const followUp = { reportId: ID, note: "Called", requestKey: "key" };
/**
 * kind and party.type have to agree; the supplier row replaces only the party and so breaks the
 * pair.
 */
const balance = {
  kind: "member_due",
  branchId: ID,
  party: { type: "member", memberId: ID },
  amountMinor: 1,
  currency: "XYZ",
  cutoverDate: "2026-01-01",
  reference: "Old book",
  requestKey: "key",
};
/**
 * A null rateId marks a new rate, which goes together with expectedVersion 0; one row raises the
 * version to 1 and expects the issue on the record as a whole.
 */
const rate = { rateId: null, expectedVersion: 0, name: "GST", rateBasisPoints: 1800, effectiveFrom: "2026-04-01", enabled: true, requestKey: "key" };
const tax = { expectedVersion: 0, baseCurrency: "INR", taxRegistrationStatus: "registered", taxEnabled: true, requestKey: "key" };
/**
 * Lacks the idempotencyKey, so each row that spreads it supplies one. "12345678" has eight
 * characters and raises no issue; " 1234567 " has nine as sent but seven without its blanks, and
 * is refused.
 */
const allocation = { captureId: ID, receivingBranchId: ID, allocations: [{ invoiceId: ID, amountMinor: 1 }], retainedAdvanceMinor: 0 };

// A row with issues null must be accepted. The others expect one issue each, so a base record has
// to stay valid in all other fields: a fault in a fixture would add its issue to every row that
// spreads it. Fields that a record does not take are expected as refusals too, not silently
// dropped.
test.each([
  {
    rule: "a request key without NUL",
    record: membershipInvoiceIssueInput,
    value: { ...issue, requestKey: "a\u0000" },
    issues: ["requestKey: NUL is not allowed"],
  },
  {
    rule: "a void gives no second reason",
    record: membershipInvoiceVoidInput,
    value: { invoiceId: ID, reason: "Typing error", requestKey: "key", endedPeriodExceptionReason: "Late" },
    issues: ["endedPeriodExceptionReason: refused"],
  },
  {
    rule: "a replacement may",
    record: membershipInvoiceReplaceInput,
    value: { invoiceId: ID, reason: "Typing error", requestKey: "key", endedPeriodExceptionReason: "Late" },
    issues: null,
  },
  { rule: "a follow-up without a next date", record: membershipPaymentFollowUpInput, value: { ...followUp, nextFollowUpOn: null }, issues: null },
  {
    rule: "follow-ups end with 2100",
    record: membershipPaymentFollowUpInput,
    value: { ...followUp, nextFollowUpOn: "2101-01-01" },
    issues: ["nextFollowUpOn: invalid follow-up date"],
  },
  {
    rule: "a follow-up on a day that does not exist",
    record: membershipPaymentFollowUpInput,
    value: { ...followUp, nextFollowUpOn: "2023-02-29" },
    issues: ["nextFollowUpOn: invalid follow-up date"],
  },
  {
    rule: "a date of the wrong form has no sentence of its own",
    record: membershipPaymentFollowUpInput,
    value: { ...followUp, nextFollowUpOn: "2023-2-9" },
    issues: ["nextFollowUpOn: refused"],
  },
  { rule: "a note without NUL", record: membershipPaymentFollowUpInput, value: { ...followUp, note: "a\u0000" }, issues: ["note: note cannot contain NUL"] },
  { rule: "any three capitals are a currency of earlier books", record: openingBalanceCreateInput, value: balance, issues: null },
  {
    rule: "a member's debt is not a supplier's",
    record: openingBalanceCreateInput,
    value: { ...balance, party: { type: "supplier", name: "Water" } },
    issues: ["party: Kind must match the party type."],
  },
  {
    rule: "a capture settles an invoice at least",
    record: razorpayAllocateInput,
    value: { ...allocation, allocations: [], idempotencyKey: "12345678" },
    issues: ["allocations: refused"],
  },
  {
    rule: "a key of the gateway is longer than 7",
    record: razorpayAllocateInput,
    value: { ...allocation, idempotencyKey: " 1234567 " },
    issues: ["idempotencyKey: refused"],
  },
  { rule: "a secret holds no blank", record: razorpayConfigSaveInput, value: { keySecret: "12345678 " }, issues: ["keySecret: invalid secret"] },
  { rule: "a key id has its prefix", record: razorpayConfigSaveInput, value: { keyId: "abcdef123456" }, issues: ["keyId: invalid Razorpay key id"] },
  { rule: "each credential may be changed alone", record: razorpayConfigSaveInput, value: { keyId: "rzp_live_abc123" }, issues: null },
  {
    rule: "the way of collecting takes no request key",
    record: paymentCollectionUpdateInput,
    value: { expectedVersion: 0, mode: "cash", requestKey: "key" },
    issues: ["requestKey: refused"],
  },
  { rule: "an account change may change nothing", record: receivingAccountUpdateInput, value: { id: ID, expectedVersion: 1, requestKey: "key" }, issues: null },
  {
    rule: "an account starts at version 1",
    record: receivingAccountUpdateInput,
    value: { id: ID, expectedVersion: 0, requestKey: "key" },
    issues: ["expectedVersion: refused"],
  },
  {
    rule: "a new rate starts at version 0",
    record: taxSettingsRateUpsertInput,
    value: { ...rate, expectedVersion: 1 },
    issues: [": A new tax rate starts at version 0."],
  },
  {
    rule: "a rate on a day that does not exist",
    record: taxSettingsRateUpsertInput,
    value: { ...rate, effectiveFrom: "1999-02-29" },
    issues: ["effectiveFrom: Enter a real calendar date."],
  },
  {
    rule: "a rate of the last century",
    record: taxSettingsRateUpsertInput,
    value: { ...rate, effectiveFrom: "1999-12-31" },
    issues: ["effectiveFrom: Enter a date between 2000-01-01 and 2100-12-31."],
  },
  {
    rule: "a registration number is not converted",
    record: taxSettingsUpdateInput,
    value: { ...tax, taxRegistrationNumber: "29abc" },
    issues: ["taxRegistrationNumber: Use upper-case letters and digits only."],
  },
])("$rule", ({ record, value, issues }) => expect(refusal(record, value)).toEqual(issues));

test("a correction that cites nothing carries no citation, and ids come out in lower case", () => {
  const correction = { openingBalanceId: ID.toUpperCase(), expectedVersion: 0, action: "void", reason: "Wrong member", requestKey: "key" };
  // The blank evidenceReference is left out of the expected record. toEqual treats a missing key
  // and an undefined one alike, so the test holds for either, but an empty text would fail it. The
  // id is overridden after the spread because the correction still carries the upper-case form.
  expect(v.parse(openingBalanceCorrectionInput, { ...correction, evidenceReference: "  " })).toEqual({ ...correction, openingBalanceId: ID });
});
