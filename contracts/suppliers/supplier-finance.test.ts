/*
 * Checks the rules that span several fields of the supplier finance inputs, along with source time
 * precision and the treatment of missing or unknown fields. Base records hold what the cases have
 * in common, and each row of the table spreads one and adds or overrides the fields under test. A
 * row with `says` expects exactly that message; a row without it expects the value to pass. `test`
 * and `expect` are not imported, so the runner has to supply them as globals.
 */
import * as v from "valibot";
import { expenseClaimReimburseInput } from "./expense-claims";
import { supplierBillAdjustInput, supplierBillCreateInput, supplierBillDisputeResolveInput } from "./supplier-bills";
import { supplierCreditReturnInput, supplierPayoutInput } from "./supplier-payouts";
import { supplierFinanceSummaryInput } from "./supplier-summary";

const ID = "0f8fad5b-d9cb-469f-a165-70867728950e";
/**
 * Leaves out `knowledge` and `amountMinor`, the pair under test, so this is not a valid bill until
 * a row adds both.
 */
const bill = { supplierId: ID, branchId: ID, category: "water", currency: "INR", reference: null, description: null, dueOn: null, requestKey: "key" };
/**
 * Lacks `outcome` and `revisedAmountMinor`, which each adjustment row supplies together.
 */
const adjustment = { billId: ID, previousAmountMinor: 500, reason: "Agreed", agreementReference: "Letter", requestKey: "key" };
/**
 * Lacks `outcome` and `agreedAmountMinor`; the rows pair them.
 */
const resolution = { disputeId: ID, billId: ID, reason: "Agreed", evidenceReference: null, requestKey: "key" };
const evidence = { evidenceKind: "bank_record", evidenceReference: "Statement", accountReference: "Main", externalReference: "TX1" };
/**
 * Nulls are written out because the strict inputs refuse a missing key, even where null is
 * allowed.
 */
const noEvidence = { evidenceKind: null, evidenceReference: null, accountReference: null, externalReference: null };
/**
 * Valid proof for cash: a movement and four nulls. Rows break it by overriding one field after the
 * spread, where the later key wins.
 */
const byCash = { method: "cash", actualMoneyAt: null, ...noEvidence, cashMovementId: ID };
/**
 * The mirror image of cash: all four pieces of evidence and a null movement.
 */
const byTransfer = { method: "bank_transfer", actualMoneyAt: null, ...evidence, cashMovementId: null };
/**
 * With a null `billId` this is an advance. It has no method or proof until `byCash` or
 * `byTransfer` is spread in.
 */
const payout = { supplierId: ID, billId: null, branchId: ID, currency: "INR", amountMinor: 1, requestKey: "key" };

/**
 * The messages are repeated here as literals, so changing a text in a schema also means changing
 * it here.
 */
const BILL = "A billed obligation needs an amount; awaiting-bill must be unknown.";
const PAYOUT = "Cash needs exactly one cash-session movement; non-cash needs independent evidence and no cash movement.";
const RETURN = "A cash return needs exactly one receiving cash-session movement; non-cash needs independent evidence.";
const REIMBURSEMENT = "A cash reimbursement needs exactly one drawer outflow movement; non-cash needs independent evidence.";
const ADJUSTMENT = "A reduction needs a revised amount; a cancellation must not carry one.";
const RESOLUTION = "A supplier-agreement resolution needs the agreed amount.";

// Accepted rows sit beside refused ones to fix the boundary: an agreed amount of 0 passes with an
// agreement and fails with unchanged evidence.
test.each([
  { rule: "a billed obligation has an amount", record: supplierBillCreateInput, value: { ...bill, knowledge: "billed", amountMinor: null }, says: BILL },
  { rule: "an awaited bill has none", record: supplierBillCreateInput, value: { ...bill, knowledge: "awaiting_bill", amountMinor: 500 }, says: BILL },
  { rule: "an awaited bill", record: supplierBillCreateInput, value: { ...bill, knowledge: "awaiting_bill", amountMinor: null } },
  {
    rule: "a cancellation revises nothing",
    record: supplierBillAdjustInput,
    value: { ...adjustment, outcome: "cancellation", revisedAmountMinor: 1 },
    says: ADJUSTMENT,
  },
  { rule: "a reduction to the smallest amount", record: supplierBillAdjustInput, value: { ...adjustment, outcome: "reduction", revisedAmountMinor: 1 } },
  { rule: "an agreement on nothing", record: supplierBillDisputeResolveInput, value: { ...resolution, outcome: "supplier_agreement", agreedAmountMinor: 0 } },
  {
    rule: "unchanged evidence agrees on no amount",
    record: supplierBillDisputeResolveInput,
    value: { ...resolution, outcome: "evidence_unchanged", agreedAmountMinor: 0 },
    says: RESOLUTION,
  },
  { rule: "an advance in cash", record: supplierPayoutInput, value: { ...payout, ...byCash } },
  { rule: "cash carries no other evidence", record: supplierPayoutInput, value: { ...payout, ...byCash, evidenceKind: "bank_record" }, says: PAYOUT },
  { rule: "a transfer needs every piece of evidence", record: supplierPayoutInput, value: { ...payout, ...byTransfer, externalReference: null }, says: PAYOUT },
  { rule: "a source time in milliseconds", record: supplierPayoutInput, value: { ...payout, ...byTransfer, actualMoneyAt: "2031-03-01T09:00:00.123Z" } },
  {
    rule: "a source time is no finer than that",
    record: supplierPayoutInput,
    value: { ...payout, ...byTransfer, actualMoneyAt: "2031-03-01T09:00:00.1234Z" },
    says: "Use no more than millisecond precision for a reported source time.",
  },
  {
    rule: "a return in cash names its movement",
    record: supplierCreditReturnInput,
    value: { sourcePayoutId: ID, supplierId: ID, branchId: ID, currency: "INR", amountMinor: 1, requestKey: "key", ...byCash, cashMovementId: null },
    says: RETURN,
  },
  {
    rule: "a reimbursement in cash names no account",
    record: expenseClaimReimburseInput,
    value: { claimId: ID, currency: "INR", amountMinor: 1, requestKey: "key", ...byCash, accountReference: "Main" },
    says: REIMBURSEMENT,
  },
  { rule: "a summary drops what it does not know", record: supplierFinanceSummaryInput, value: { from: "2031-03-01", to: "2031-03-31", page: 2 } },
])("$rule", ({ record, value, says }) => {
  // The schema comes from the row, which lets one body serve six different inputs.
  const { issues } = v.safeParse(record, value);
  // `issues` is undefined after a successful parse, so the optional chain yields undefined and
  // matches a row without `says`. Comparing the whole array also catches a second, unexpected
  // issue.
  expect(issues?.map((issue) => issue.message)).toEqual(says ? [says] : undefined);
});

test("a nullable field must be there", () => {
  // Removes the key itself instead of setting it to null. The same payout with a null `billId`
  // passes in the table above, so the missing key alone causes the failure.
  const { billId: _, ...withoutBill } = { ...payout, ...byCash };
  expect(v.safeParse(supplierPayoutInput, withoutBill).success).toBe(false);
});
