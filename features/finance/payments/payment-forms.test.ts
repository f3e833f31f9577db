/*
 * Tests the plain functions behind the payment forms, without drawing a component or calling a
 * server. One cash report in INR with 150050 minor units open is the base, and the cases copy it
 * with a few fields changed. The confirm helper runs a fresh draft through prepareConfirmation
 * with fixed lists, so a case states just what differs from an untouched form. Further cases cover
 * resolutions, follow-ups and the list after a confirmation.
 */
import { type ConfirmationDraft, prepareConfirmation, startConfirmation, toggleInvoice } from "./payment-confirmation";
import { prepareFollowUp } from "./payment-follow-up";
import { type PaymentReport, withoutPortion } from "./payment-report";
import { duplicateCandidates, prepareResolution, type ResolutionDraft, startResolution } from "./payment-resolution";

/**
 * The cast lets the fixture leave out fields that these cases do not need. One of them is
 * confirmedAmountMinor, which the last test therefore adds itself.
 */
const report = {
  id: "first",
  acknowledgementReference: "ACK-1",
  memberId: "member",
  receivingBranchId: "branch",
  method: "cash",
  currency: "INR",
  remainingAmountMinor: 150_050,
  amountMinor: 150_050,
  status: "pending",
  canResolveNotPaid: true,
  canLinkDuplicate: true,
} as PaymentReport;
const upi: PaymentReport = { ...report, method: "upi" };

const invoice = (invoiceId: string, outstandingAmountMinor: number, currency: "INR" | "JPY" = "INR") =>
  ({ invoiceId, invoiceReference: `INV-${invoiceId}`, outstandingAmountMinor, currency }) as Parameters<typeof toggleInvoice>[1];
const endpoint = (id: string, kind: "upi_merchant" | "bank_account" | "card_terminal") => ({ id, kind, label: `At ${id}` }) as never;
/**
 * The invoices are listed as 1, 2 while the cases choose 2 first, so a result in list order would
 * be noticed.
 */
const lists = { invoices: [invoice("1", 120_000), invoice("2", 90_050)], endpoints: [endpoint("qr", "upi_merchant"), endpoint("bank", "bank_account")] };
/**
 * The change is laid over a freshly started draft, so portion and amount are already filled with
 * the open sum unless a case overrides them.
 */
const confirm = (change: Partial<ConfirmationDraft> = {}, of = report) => prepareConfirmation({ ...startConfirmation(of), ...change }, of, lists);

test("cash is confirmed as it was reported, without any evidence", () => {
  const none = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };
  // The draft names a listed endpoint and a typed reference on purpose. toEqual compares the
  // complete answer, so a leftover evidence value or an additional row would fail.
  expect(confirm({ endpointId: "qr", evidenceReference: "typed before" })).toEqual({
    payload: { reportedPortionMinor: 150_050, paymentAmountMinor: 150_050, retainedAdvanceMinor: 0, allocations: [], ...none },
    rows: [
      { label: "Report", value: "ACK-1" },
      { label: "Verified amount", value: "₹1,500.50" },
      { label: "Reported portion", value: "₹1,500.50" },
      { label: "Kept as advance", value: "₹0.00" },
    ],
  });
});

test("an amount in yen has no decimals, neither where it is filled in nor where it is read", () => {
  const yen: PaymentReport = { ...report, currency: "JPY", remainingAmountMinor: 1500 };
  expect(startConfirmation(yen).portion).toBe("1500");
  // The comma in the typed advance is accepted as a thousands separator, and 1,500 yen stay 1500
  // minor units instead of becoming 150000.
  expect(confirm({ advance: "1,500" }, yen)).toMatchObject({ payload: { reportedPortionMinor: 1500, retainedAdvanceMinor: 1500 } });
});

/**
 * The blanks around both references show that they are trimmed before they are sent.
 */
const evidence = { endpointId: "qr", evidenceReference: " Line 4 ", externalReference: " UTR 9 " };
const allocations = toggleInvoice(toggleInvoice([], lists.invoices[1]!), lists.invoices[0]!);

test("an invoice starts with all that it owes, in the order of choice, and one that was settled meanwhile is left out", () => {
  expect(allocations).toEqual([
    { invoiceId: "2", amount: "900.5" },
    { invoiceId: "1", amount: "1200" },
  ]);
  // The lists have no invoice with the id settled, so its entry disappears without a problem, and
  // the other two keep their order.
  expect(confirm({ allocations: [...allocations, { invoiceId: "settled", amount: "5" }] })).toMatchObject({
    payload: {
      allocations: [
        { invoiceId: "2", amountMinor: 90_050 },
        { invoiceId: "1", amountMinor: 120_000 },
      ],
    },
  });
  // Toggling a chosen invoice again removes it and leaves the other one untouched.
  expect(toggleInvoice(allocations, lists.invoices[1]!)).toEqual([{ invoiceId: "1", amount: "1200" }]);
});

// The third endpoint is in no list: its id must still reach the payload, with the bank record as
// its evidence.
test.each([
  { endpointId: "qr", kind: "merchant_record" },
  { endpointId: "bank", kind: "bank_record" },
  { endpointId: "not listed any more", kind: "bank_record" },
])("money at $endpointId is proved by a $kind", ({ endpointId, kind }) => {
  expect(confirm({ ...evidence, endpointId }, upi)).toMatchObject({
    payload: { evidenceKind: kind, evidenceReference: "Line 4", receivingEndpointId: endpointId, externalReference: "UTR 9" },
  });
});

// Several cases break two rules at once, because the order of the checks is part of what is
// tested: advance first, then allocations, then portion. The last case resolves 1500.50 with a
// payment of 1 and an advance of 99999, and still has no problem.
test.each<{ rule: string; change: Partial<ConfirmationDraft>; of?: PaymentReport; problem: string | null }>([
  { rule: "a blank advance is none", change: { advance: " " }, problem: null },
  { rule: "a written zero is none", change: { advance: "0.00" }, problem: null },
  {
    rule: "an advance with three decimals comes before all else",
    change: { advance: "0.000", portion: "" },
    problem: "Enter the kept-as-advance amount in rupees, or leave it blank.",
  },
  {
    rule: "an allocation comes before the portion",
    change: { allocations: [{ invoiceId: "2", amount: "" }], portion: "" },
    problem: "Enter the allocation for INV-2 in rupees (at least ₹1).",
  },
  { rule: "a portion of nothing", change: { portion: "0" }, problem: "Enter the reported portion resolved, at least ₹1." },
  { rule: "no amount", change: { amount: "abc" }, problem: "Enter the verified payment amount, at least ₹1." },
  { rule: "no endpoint", change: {}, of: upi, problem: "Choose the owner-configured receiving endpoint for this non-cash payment." },
  { rule: "sums are not compared", change: { portion: "1,500.50", amount: "1", advance: "99999" }, problem: null },
])("confirming: $rule", ({ change, of, problem }) => {
  const prepared = confirm(change, of);
  // A prepared write has either a problem or a payload, so a missing problem key is turned into
  // null, which stands for accepted.
  expect("problem" in prepared ? prepared.problem : null).toBe(problem);
});

test("only an open report of the same member, branch, currency and method can be kept in place of a duplicate", () => {
  const other = (id: string, change: Partial<PaymentReport> = {}): PaymentReport => ({ ...report, id, acknowledgementReference: `ACK-${id}`, ...change });
  // The queue holds the report itself, one that qualifies, and four that each differ in a single
  // excluding point. The one that is kept is partially confirmed, so open means more than pending.
  const queue = [
    report,
    other("kept", { status: "partially_confirmed" }),
    other("closed", { status: "resolved" }),
    other("card", { method: "card_terminal" }),
    other("stranger", { memberId: "another" }),
    other("elsewhere", { receivingBranchId: "another" }),
  ];
  const candidates = duplicateCandidates(report, queue);
  expect(candidates.map(({ id }) => id)).toEqual(["kept"]);
  const draft: ResolutionDraft = { ...startResolution(report), outcome: "duplicate", reason: " Typed twice ", keptReportId: "kept" };
  // An empty object matches any row, but toMatchObject still requires the same number of rows, so
  // an added or missing row fails.
  expect(prepareResolution(draft, report, candidates)).toMatchObject({
    payload: { outcome: "duplicate", reason: "Typed twice", duplicateOfReportId: "kept" },
    rows: [{}, { value: "Duplicate" }, {}, { label: "Kept report", value: "ACK-kept" }],
  });
  // The draft still names the kept report, yet with no candidates the choice is refused: the id
  // has to be found among them.
  expect(prepareResolution(draft, report, [])).toEqual({
    problem: "Choose the canonical report to keep for this same member, branch, currency and method.",
  });
});

test("a report was not paid by evidence that is no echo of the reason", () => {
  const resolve = (citation: string) => prepareResolution({ ...startResolution(report), evidenceKind: "not_sent", reason: "Never sent", citation }, report, []);
  // The citation equals the reason once the blanks are trimmed. In the next case it differs by one
  // capital letter, and that is enough to pass.
  expect(resolve(" Never sent ")).toEqual({ problem: "Cite the independently checked outcome — it must differ from the reason, not repeat it." });
  expect(resolve("never sent ")).toMatchObject({ payload: { evidenceReference: "never sent" }, rows: [{}, { value: "Not paid: not sent" }, {}, {}] });
});

// The first case has a bad date as well, which shows that the note is checked first. The last date
// does not exist in the calendar but has the right form, so it passes.
test.each([
  { note: " ", nextDate: "1/2/2027", answer: { problem: "Enter the follow-up note." } },
  { note: "Called", nextDate: "1/2/2027", answer: { problem: "Enter the next date as YYYY-MM-DD, or leave it blank." } },
  { note: " Called ", nextDate: " ", answer: { payload: { note: "Called" } } },
  { note: "Called", nextDate: " 2027-02-30 ", answer: { payload: { note: "Called", nextFollowUpOn: "2027-02-30" } } },
])("a follow-up of '$note' for '$nextDate'", ({ answer, ...draft }) => {
  expect(prepareFollowUp(draft, "ACK-1")).toMatchObject(answer);
});

test("what was confirmed of a report is owed no more, and a report without a rest has left the list", () => {
  const sent = { ...report, confirmedAmountMinor: 0 };
  // 150050 less 60050 leaves 90000, which is still above zero, so the report stays in the list as
  // partially confirmed.
  const rest = withoutPortion([sent], sent, 60_050);
  expect(rest).toMatchObject([{ remainingAmountMinor: 90_000, confirmedAmountMinor: 60_050, status: "partially_confirmed" }]);
  // The list was read again before the answer came.
  expect(withoutPortion(rest, sent, 60_050)).toEqual(rest);
  // The whole sum is confirmed here, so nothing is left and the report goes, while the one with
  // another id stays.
  expect(withoutPortion([{ ...report, id: "other" }, report], sent, 150_050).map(({ id }) => id)).toEqual(["other"]);
});
