/*
 * Pins down how an invoice request is built and how its failures are worded. The request cases
 * each lay a few changed fields over one shared draft, so a case shows just what differs from an
 * ended period with a valid reason. The shared map of frozen intents is never touched, so the
 * cases need no reset between them.
 */
import {
  firstInvoiceKey,
  frozenInvoiceIssueIntent,
  invoiceIssueFailureCopy,
  isDefinitiveEndedPeriodRejection,
  resolveInvoiceIssueIntent,
} from "./invoice-issue-intents";

/**
 * Spelled out here because the module keeps its own constant private; if the two drift apart, the
 * last test fails.
 */
const ENDED = "ended membership periods require an authorized exception reason";
const draft = {
  frozen: undefined,
  membershipPeriodId: "p",
  requestKey: firstInvoiceKey("p"),
  canAddEndedReason: true,
  reasonScope: "p",
  reason: " Paid late ",
};
/**
 * The key is written out, while the draft builds it with `firstInvoiceKey`, so a changed key
 * format shows up here.
 */
const first = { membershipPeriodId: "p", requestKey: "membership-invoice:p" };

test.each([
  { rule: "an ended period is billed with its reason", change: {}, request: { ...first, endedPeriodExceptionReason: "Paid late" } },
  { rule: "a blank reason sends nothing", change: { reason: "  " }, request: null },
  { rule: "a reason typed for another period sends nothing", change: { reasonScope: "q" }, request: null },
  { rule: "a running period needs no reason and sends none", change: { canAddEndedReason: false }, request: first },
  {
    rule: "a frozen request goes out as it was, whatever was typed since",
    change: { frozen: frozenInvoiceIssueIntent({ ...first, endedPeriodExceptionReason: "Agreed" }), requestKey: "new", reason: "Other" },
    request: { ...first, endedPeriodExceptionReason: "Agreed" },
  },
])("$rule", ({ change, request }) => expect(resolveInvoiceIssueIntent({ ...draft, ...change })).toEqual(request));

// The first case shows that a known reason wins over the general "forbidden" copy. The last has no
// entry among the known reasons and falls through to the unconfirmed wording.
test.each([
  [{ code: "FORBIDDEN", data: { error: "member must have a home branch before invoicing" } }, /^Assign a home branch/],
  [{ code: "FORBIDDEN" }, /no longer authorized/],
  [{ code: "CONFLICT", data: { error: ENDED } }, /^Invoice issuance could not be confirmed/],
])("an invoice that failed with %j says %s", (error, copy) => expect(invoiceIssueFailureCopy(error)).toMatch(copy));

test("only the exact refusal proves that an ended period lacks its reason", () => {
  const rejections = [
    { code: "CONFLICT", data: { error: ENDED } },
    { code: "CONFLICT", data: { error: ENDED.toUpperCase() } },
  ];
  expect(rejections.map(isDefinitiveEndedPeriodRejection)).toEqual([true, false]);
});
