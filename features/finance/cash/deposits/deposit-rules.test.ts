/*
 * Exercises the checks that turn the draft of a deposit into a payload with rows, or into a
 * problem. One deposit and one complete draft serve the tests, and a case replaces just the fields
 * that its rule is about. Payloads are matched in part, so further fields may be added without
 * breaking a test. A table at the end tries the limits of validateDepositVerify directly.
 */
import type { CashDeposit } from "@/features/finance/cash/cash-records";
import { checkCredit, checkCreditCorrection, checkLoss, checkReclassification, type DepositEntries, validateDepositVerify } from "./deposit-rules";

/**
 * The verified 60000 and the outstanding 40000 make up the 100000 removed. The retired
 * verification comes first, so a search that took the first one blindly would fail. Because of the
 * cast, a check that starts to read another field gets undefined here without a type error.
 */
const deposit = {
  currency: "INR",
  amountMinor: 100_000,
  outstandingAmountMinor: 40_000,
  verifications: [
    { id: "retired", correction: {} },
    { id: "standing", amountMinor: 60_000, bankTransactionReference: "TX1", correction: null },
  ],
  discrepancies: [{ id: "lost", amountMinor: 5_000, reason: "Missing" }],
} as CashDeposit;

/**
 * Most texts carry blanks at both ends, so a clean payload proves the trimming. The 400 rupees
 * equal the 40000 minor units outstanding.
 */
const entries: DepositEntries = {
  verifiedAmount: "400",
  creditedAt: "",
  accountReference: " Main ",
  bankReference: " TX2 ",
  evidenceKind: "citation",
  citation: " Line 4 ",
  correctionReason: " Typed twice ",
  discrepancyAmount: "50",
  discrepancyReason: " Missing ",
  discrepancyId: "lost",
  reclassifyAs: "physical_return",
  reclassificationReason: " Found ",
};
/**
 * The evidence as a payload holds it: trimmed, with the bank reference and the citation under
 * other names than in the draft.
 */
const credit = { accountReference: "Main", bankTransactionReference: "TX2", evidenceKind: "citation", evidenceReference: "Line 4" };

test("a bank credit is sent trimmed, and its time before all else must be one", () => {
  // An amount equal to the outstanding one is accepted. Without a time there are four rows, and
  // creditedAt is sent as null.
  expect(checkCredit(entries, deposit)).toMatchObject({ payload: { amountMinor: 40_000, ...credit, creditedAt: null }, rows: { length: 4 } });
  // A time adds a fifth row. The empty objects in the match accept the first three rows whatever
  // they hold.
  const timed = checkCredit({ ...entries, creditedAt: "2026-11-16T14:30:00Z" }, deposit);
  expect(timed).toMatchObject({ rows: [{}, {}, {}, { value: "citation: Line 4" }, { label: "Credited at", value: "2026-11-16T14:30:00.000Z" }] });
  // The time and the amount are both wrong here, and the time is reported because it is checked
  // first.
  expect(checkCredit({ ...entries, creditedAt: "2026-11-16", verifiedAmount: "" }, deposit)).toEqual({ problem: expect.stringContaining("credit time") });
  // One minor unit too many: 40001 against 40000.
  expect(checkCredit({ ...entries, verifiedAmount: "400.01" }, deposit)).toEqual({ problem: expect.stringContaining("cannot exceed") });
});

test("a correction retires the first credit that still counts", () => {
  // The first verification has a correction, if an empty one, and is therefore passed over.
  expect(checkCreditCorrection(entries, deposit)).toMatchObject({ payload: { verificationId: "standing", reason: "Typed twice" } });
  expect(checkCreditCorrection(entries, { ...deposit, verifications: [] })).toEqual({ problem: "No standing verification is available to correct." });
});

test("a loss needs an amount and a reason", () => {
  expect(checkLoss(entries, deposit)).toMatchObject({ payload: { amountMinor: 5_000, reason: "Missing" } });
  // A reason made of blanks counts as missing.
  expect(checkLoss({ ...entries, discrepancyReason: " " }, deposit)).toEqual({ problem: "Enter the discrepancy reason." });
});

test("a reclassification takes the whole discrepancy, with evidence only for a bank credit", () => {
  const asked = { discrepancyId: "lost", amountMinor: 5_000, reason: "Found" };
  // The empty citation does no harm here, since a physical return ends before the evidence is
  // read.
  expect(checkReclassification({ ...entries, citation: "" }, deposit, "drawer")).toMatchObject({
    payload: { kind: "physical_return", ...asked, sessionId: "drawer", description: "Cash physically returned under actual handover" },
  });
  // Without the const assertion reclassifyAs would widen to string and no longer fit
  // DepositEntries.
  const credited = { ...entries, reclassifyAs: "verified_deposit" as const };
  expect(checkReclassification(credited, deposit, "drawer")).toMatchObject({ payload: { kind: "verified_deposit", ...asked, ...credit } });
  expect(checkReclassification({ ...credited, citation: "" }, deposit, "drawer")).toEqual({ problem: expect.stringContaining("evidence citation") });
  // With the account and the citation both missing, the account is the one reported.
  expect(checkReclassification({ ...credited, accountReference: "", citation: "" }, deposit, "drawer")).toEqual({
    problem: expect.stringContaining("bank account"),
  });
  // An unknown id gets a sentence of its own, different from the one for no choice at all.
  expect(checkReclassification({ ...entries, discrepancyId: "gone" }, deposit, "drawer")).toEqual({ problem: expect.stringContaining("no longer listed") });
});

/**
 * Stands on two limits at once: 500 of 500 outstanding, and a citation of 500 characters. The
 * refused rows below each go one past a single limit: 501, 201 characters and 501 characters.
 */
const verified = { amountMinor: 500, outstandingMinor: 500, accountReference: "1", bankReference: "2", citation: "x".repeat(500) };

test.each<{ rule: string; problem: string | null; says: string | null }>([
  { rule: "the whole deposit, cited at full length", problem: validateDepositVerify(verified), says: null },
  { rule: "more than is outstanding", problem: validateDepositVerify({ ...verified, amountMinor: 501 }), says: "cannot exceed" },
  { rule: "a bank reference one too long", problem: validateDepositVerify({ ...verified, bankReference: "x".repeat(201) }), says: "200 characters" },
  { rule: "a citation one too long", problem: validateDepositVerify({ ...verified, citation: "x".repeat(501) }), says: "500 characters" },
])("$rule: $says", ({ problem, says }) => (says ? expect(problem).toContain(says) : expect(problem).toBeNull()));
