/*
 * Sends claims and a report range that break a rule and looks at both sides of the refusal: the
 * sentence for people in `data.error` and, where a row gives `detail`, the message for
 * programmers.
 */
import { randomUUID } from "node:crypto";
import { owner } from "@/server/testing/sample-gym";

const id = randomUUID();
const claim = { branchId: id, claimantAssignmentId: null, category: "water", currency: "INR", amountMinor: 900, incurredOn: "2026-03-01" } as const;
const claimWith = (change: object) =>
  owner.api.supplierFinance.claims.create({ ...claim, description: null, evidenceReference: null, requestKey: randomUUID(), ...change });

// The field's name is turned into words: `amountMinor` becomes "amount minor", loses "minor" and
// gives "Check the amount."
test.each([
  { rule: "a field in its words", send: () => claimWith({ amountMinor: 0 }), told: "Check the amount.", detail: /^amountMinor: Invalid/ },
  { rule: "an id without the word", send: () => claimWith({ branchId: "here" }), told: "Check the branch." },
  { rule: "a sentence of the record", send: () => claimWith({ amountMinor: 2e11 }), told: "This amount is too high to be recorded." },
  {
    rule: "a remark of the record as a sentence",
    send: () => owner.api.financeReports.summary({ from: "2026-03-02", to: "2026-03-01" }),
    told: "Choose an inclusive range of at most 366 days.",
  },
])("a refusal tells people $rule", async ({ send, told, detail = /./ }) => {
  await expect(send()).rejects.toMatchObject({ status: 400, message: expect.stringMatching(detail), data: { error: told } });
});
