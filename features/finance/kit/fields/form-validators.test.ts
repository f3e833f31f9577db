/*
 * Holds the validators of the finance forms to their rules, one row for each case. The inputs
 * below are accepted as they stand, and a row spreads one of them and changes what its rule is
 * about, so that a complaint can be traced to that change. A validator answers null for a good
 * input and otherwise a sentence, of which a row names a telling part.
 */
import { validateConfirmInput, validateDepositVerify, validateDuplicateResolution, validateNotPaidResolution, validateSupplierPayout } from "./form-validators";

/**
 * The portion of 50 minor units is the half rupee of the first row: less than a whole rupee has to
 * pass.
 */
const confirm = { method: "upi", endpointId: "id", evidenceReference: "ref", externalReference: "ref", portionMinor: 50, amountMinor: 1, advanceMinor: 0 };
/**
 * The citation has to differ from the reason here, because a row below expects a complaint when it
 * repeats the reason, even with spaces around it.
 */
const notPaid = { canResolve: true, reason: "Bounced", evidenceKind: "failed", citation: "Statement of 3 March" };
const duplicate = { canLink: true, reason: "Typed twice", targetId: "a", candidateIds: ["a", "b"] };
/**
 * Both limits are met exactly: 500 of 500 outstanding, and a citation of 500 characters. One more
 * of either, 501, is refused in the rows below.
 */
const deposit = { amountMinor: 500, outstandingMinor: 500, accountReference: "1", bankReference: "2", citation: "x".repeat(500) };
/**
 * Each reference is as long as it may be expected to pass: 160, 120 and 128 characters. Only the
 * account reference is also tried one longer, at 121.
 */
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
 * Spread after `payout`, it blanks the evidence of a bank payment, to show that cash with a chosen
 * movement passes without any.
 */
const noEvidence = { evidenceKind: null, evidenceReference: "", accountReference: "", externalReference: "" };

// The validators run while this table is built, before the first test starts: one that throws
// fails the whole file instead of its own row. A null in `says` expects no problem at all.
// Otherwise a part of the sentence is enough, so the wording around it may change freely.
test.each<{ rule: string; problem: string | null; says: string | null }>([
  { rule: "half a rupee may be confirmed", problem: validateConfirmInput(confirm), says: null },
  { rule: "a portion of nothing", problem: validateConfirmInput({ ...confirm, portionMinor: null }), says: "reported portion" },
  { rule: "an unread advance", problem: validateConfirmInput({ ...confirm, advanceMinor: null }), says: "advance, or 0" },
  {
    rule: "cash needs no evidence",
    problem: validateConfirmInput({ ...confirm, method: "cash", endpointId: null, evidenceReference: "", externalReference: "" }),
    says: null,
  },
  { rule: "money on an account names the account", problem: validateConfirmInput({ ...confirm, endpointId: null }), says: "receiving endpoint" },
  { rule: "blank evidence", problem: validateConfirmInput({ ...confirm, evidenceReference: "  " }), says: "independent evidence" },
  { rule: "a cited outcome", problem: validateNotPaidResolution(notPaid), says: null },
  { rule: "the server's own no comes first", problem: validateNotPaidResolution({ ...notPaid, canResolve: false, reason: "" }), says: "did not authorize" },
  { rule: "a citation with a hidden character", problem: validateNotPaidResolution({ ...notPaid, citation: "a\0b" }), says: "up to 160" },
  { rule: "a citation that repeats the reason", problem: validateNotPaidResolution({ ...notPaid, citation: " Bounced " }), says: "not repeat it" },
  { rule: "a report that may be kept", problem: validateDuplicateResolution(duplicate), says: null },
  { rule: "a report that has left the list", problem: validateDuplicateResolution({ ...duplicate, targetId: "c" }), says: "canonical report" },
  { rule: "the whole deposit, cited at full length", problem: validateDepositVerify(deposit), says: null },
  { rule: "more than is outstanding", problem: validateDepositVerify({ ...deposit, amountMinor: 501 }), says: "cannot exceed" },
  { rule: "a citation one too long", problem: validateDepositVerify({ ...deposit, citation: "x".repeat(501) }), says: "independent evidence citation" },
  { rule: "references at full length", problem: validateSupplierPayout(payout), says: null },
  { rule: "a reference one too long", problem: validateSupplierPayout({ ...payout, accountReference: "x".repeat(121) }), says: "account reference" },
  { rule: "cash with its movement", problem: validateSupplierPayout({ ...payout, ...noEvidence, method: "cash", cashMovementChosen: true }), says: null },
  { rule: "cash without its movement", problem: validateSupplierPayout({ ...payout, method: "cash" }), says: "outflow movement" },
])("$rule: $says", ({ problem, says }) => (says ? expect(problem).toContain(says) : expect(problem).toBeNull()));
