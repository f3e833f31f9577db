/*
 * Checks the three validators through one table. Each row calls its validator while the table is
 * being built, and the shared body only compares the returned sentence. The rows start from an
 * input that passes and change just the fields their rule concerns, so a refusal can be traced to
 * that change. A row's says is a fragment of the expected sentence, or null where the input must
 * be accepted.
 */
import { validateConfirmInput, validateDuplicateResolution, validateNotPaidResolution } from "./payment-validators";

/**
 * Amounts are minor units, so a portion of 50 is half a rupee. The advance of 0 is a valid answer,
 * unlike the null that a row below refuses.
 */
const confirm = { method: "upi", endpointId: "id", evidenceReference: "ref", externalReference: "ref", portionMinor: 50, amountMinor: 1, advanceMinor: 0 };
const notPaid = { canResolve: true, reason: "Bounced", evidenceKind: "failed", citation: "Statement of 3 March" };
const duplicate = { canLink: true, reason: "Typed twice", targetId: "a", candidateIds: ["a", "b"] };

// Some rows fix an order or a detail. With canResolve false and a blank reason, the permission
// sentence must win over the missing reason. The citation " Bounced " carries spaces so that the
// comparison with the reason has to ignore them.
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
])("$rule: $says", ({ problem, says }) => (says ? expect(problem).toContain(says) : expect(problem).toBeNull()));
