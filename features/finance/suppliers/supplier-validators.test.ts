/*
 * Pins the exact sentences of the supplier validators, the order in which they find problems, and
 * the limits at which a reference becomes too long. Each table starts from a draft that passes and
 * changes a few fields, so the expected sentence can be traced to that change. Rows that break two
 * fields at once show which check comes first.
 */
import { sharePct, validateCreditReturn, validateDisputeResolution, validateReimbursement, validateSupplierPayout } from "./supplier-validators";

/**
 * Every reference sits exactly at its limit. The account reference is 122 characters with its
 * outer spaces, and passes because only the 120 inside them count.
 */
const money = {
  amountMinor: 100,
  actualMoneyAtIso: "2026-11-19T09:00:00.000Z",
  method: "bank_transfer",
  cashMovementChosen: false,
  evidenceKind: "bank_record",
  evidenceReference: "e".repeat(160),
  accountReference: ` ${"a".repeat(120)} `,
  externalReference: "x".repeat(128),
};
/**
 * Blanks all evidence, so a cash draft can pass only if the movement alone is enough.
 */
const cash = { method: "cash", evidenceKind: "", evidenceReference: "", accountReference: "", externalReference: "" };

// The second and fourth rows each break two fields: the source is asked for before the amount, and
// the amount before the time.
test.each([
  [{}, null],
  [{ sourceChosen: false, amountMinor: null }, "Choose the source payout with remaining credit."],
  [{ branchId: null }, "That source payout has no branch or supplier — refresh and try again."],
  [{ amountMinor: null, actualMoneyAtIso: null }, "Enter the return amount in rupees."],
  [{ actualMoneyAtIso: null }, "Enter the money date and time for this return, e.g. 2026-11-19 14:30."],
  [cash, "Choose the receiving cash-session movement this return links to."],
  [{ ...cash, cashMovementChosen: true }, null],
  [{ evidenceKind: "" }, "Choose the independent evidence source for this return."],
  [{ evidenceReference: "  " }, "Enter the evidence reference."],
  [{ accountReference: "a".repeat(121) }, "Keep the account reference to 120 characters."],
  [{ externalReference: "x".repeat(129) }, "Keep the external reference to 128 characters."],
])("a credit return with %j: %s", (change, problem) => {
  expect(validateCreditReturn({ ...money, sourceChosen: true, supplierId: "s", branchId: "b", ...change })).toBe(problem);
});

// The checks are shared with credit returns, so this covers what differs: the claim, the noun in
// the sentence and the drawer wording.
test("a reimbursement has words of its own", () => {
  const check = (change: object) => validateReimbursement({ ...money, claimChosen: true, ...change });
  expect([check({}), check({ claimChosen: false }), check({ amountMinor: null }), check(cash)]).toEqual([
    null,
    "Choose the claim to reimburse.",
    "Enter the reimbursement amount in rupees.",
    "Choose the drawer outflow movement this reimbursement links to.",
  ]);
});

// An unchosen dispute wins over a blank reason. The last row keeps the agreed amount of 5, which
// that outcome must not carry.
test.each([
  [{}, null],
  [{ disputeChosen: false, reason: "" }, "Choose the open dispute this resolution closes."],
  [{ reason: " " }, "Enter the resolution reason."],
  [{ reason: "r".repeat(1001) }, "Keep the reason to 1000 characters."],
  [{ agreedAmountMinor: null }, "Enter the amount the supplier agreed to."],
  [{ outcome: "evidence_unchanged" as const }, "The unchanged-evidence outcome carries no agreed amount."],
])("a dispute resolution with %j: %s", (change, problem) => {
  expect(validateDisputeResolution({ disputeChosen: true, outcome: "supplier_agreement", agreedAmountMinor: 5, reason: "Agreed", ...change })).toBe(problem);
});

// 12.5 rounds up to 13, 125 is cut to 100, -25 is raised to 0, and a total of 0 gives 0 instead of
// a division by zero.
test.each([
  [1, 3, 33],
  [1, 8, 13],
  [5, 4, 100],
  [-1, 4, 0],
  [3, 0, 0],
])("%d of %d is %d percent", (part, total, share) => expect(sharePct(part, total)).toBe(share));

const payout = {
  supplierChosen: true,
  branchChosen: true,
  amountMinor: 1,
  method: "upi",
  cashMovementChosen: false,
  evidenceKind: "bank_record",
  evidenceReference: "x".repeat(160),
  accountReference: "x".repeat(120),
  externalReference: "x".repeat(128),
};
/**
 * Null stands for no evidence kind here, where the drafts above use an empty string.
 */
const noEvidence = { evidenceKind: null, evidenceReference: "", accountReference: "", externalReference: "" };

// The cash row without a movement keeps its full bank evidence and is still refused, so evidence
// can't stand in for the drawer. Problems are matched by a fragment, not by the whole sentence.
test.each<{ rule: string; problem: string | null; says: string | null }>([
  { rule: "references at full length", problem: validateSupplierPayout(payout), says: null },
  { rule: "a reference one too long", problem: validateSupplierPayout({ ...payout, accountReference: "x".repeat(121) }), says: "account reference" },
  { rule: "cash with its movement", problem: validateSupplierPayout({ ...payout, ...noEvidence, method: "cash", cashMovementChosen: true }), says: null },
  { rule: "cash without its movement", problem: validateSupplierPayout({ ...payout, method: "cash" }), says: "outflow movement" },
])("$rule: $says", ({ problem, says }) => (says ? expect(problem).toContain(says) : expect(problem).toBeNull()));
