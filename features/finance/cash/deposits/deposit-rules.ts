/*
 * Turns the typed draft of a deposit into a write that can be submitted, or into one sentence on
 * what is wrong. Each check takes the entries and the deposit, stops at the first problem and
 * otherwise returns a payload with rows of labels and values that describe it. Nothing is sent or
 * kept here. The bank credit and the reclassification share the shape of their evidence and its
 * length limits.
 */
import type { CashCalls, CashDeposit } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { hasText, isAmount } from "@/features/finance/kit/fields/field-checks";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { toCreditedAt } from "./credited-at";

/**
 * The four checks read from this one draft, and each ignores what it does not need. Amounts and
 * the time are raw text, possibly malformed, until a check parses them.
 */
export type DepositEntries = {
  verifiedAmount: string;
  creditedAt: string;
  correctionReason: string;
  discrepancyAmount: string;
  discrepancyReason: string;
  /** Empty while none is chosen. */
  discrepancyId: string;
  reclassifyAs: "verified_deposit" | "physical_return";
  reclassificationReason: string;
} & BankEvidence;

/** One draft for the bank credit and for the reclassification. */
export type BankEvidence = { accountReference: string; bankReference: string; evidenceKind: "citation" | "uploaded_record"; citation: string };

/**
 * Takes the first parameter of the named call, less the two fields that the checks do not supply.
 * When a call comes to require another field, the check that builds its body stops compiling.
 */
type Body<Call extends keyof CashCalls> = Omit<Parameters<CashCalls[Call]>[0], "requestKey" | "removalMovementId">;
export type DepositCredit = Body<"depositVerify">;
export type DepositCorrection = Body<"depositCorrect">;
export type DepositLoss = Body<"depositDiscrepancy">;

const money = ({ currency }: CashDeposit, amountMinor: number) => formatMinorCurrency(amountMinor, currency);
/**
 * Opens the rows of the credit, the correction and the loss. The reclassification form names the
 * removal in its about text instead.
 */
const removalRow = (deposit: CashDeposit) => ({ label: "Removal", value: money(deposit, deposit.amountMinor) });

export function checkCredit(entries: DepositEntries, deposit: CashDeposit): PreparedWrite<DepositCredit> {
  const creditedAt = toCreditedAt(entries.creditedAt);
  // Only undefined is refused: null means that no time was given, and it goes into the payload as
  // it is.
  if (creditedAt === undefined) return { problem: "Enter the credit time as YYYY-MM-DD HH:MM, or leave it blank if you only know the date." };
  // Gives null for text that is no amount; the validator below turns that into a sentence.
  const amountMinor = parseRupeesToMinor(entries.verifiedAmount, deposit.currency);
  const problem = validateDepositVerify({ ...entries, amountMinor, outstandingMinor: deposit.outstandingAmountMinor });
  // A null amount has already led to a problem, so the second test is there for the type checker:
  // it narrows amountMinor to a number for the payload.
  if (problem !== null || amountMinor === null) return { problem: problem ?? "" };
  const credit = bankCredit(entries);
  // The payload carries creditedAt even when it is null, but the row appears only when there is a
  // time to show.
  return {
    payload: { amountMinor, ...credit, creditedAt },
    rows: [
      removalRow(deposit),
      { label: "Verified amount", value: money(deposit, amountMinor) },
      { label: "Account", value: credit.accountReference },
      evidenceRow(credit),
      ...(creditedAt ? [{ label: "Credited at", value: creditedAt }] : []),
    ],
  };
}

type DepositVerify = { amountMinor: number | null; outstandingMinor: number; accountReference: string; bankReference: string; citation: string };

/**
 * Returns the first problem in a fixed order, or null when there is none. Presence is tested
 * before length, so a missing reference or citation gets its own sentence and not the one about
 * being too long.
 */
export function validateDepositVerify({ amountMinor, outstandingMinor, accountReference, bankReference, citation }: DepositVerify): string | null {
  if (!isAmount(amountMinor)) return "Enter the verified (credited) amount, at least ₹1.";
  // Strictly greater, so the whole outstanding amount may be verified at once: 40000 of 40000
  // passes and 40001 does not.
  if (amountMinor > outstandingMinor) return "The verified amount cannot exceed the outstanding amount on this removal.";
  if (!hasText(accountReference) || !hasText(bankReference)) return "Enter the bank account and transaction references.";
  if (!areBankReferences(accountReference, bankReference)) return LONG_REFERENCE;
  if (!hasText(citation)) return "Enter the independent evidence citation — it is separate from any reason.";
  return hasText(citation, LONGEST_CITATION) ? null : LONG_CITATION;
}

/**
 * The number serves both the test and the sentence, so they stay in step. These constants may
 * stand below the function that reads them because it runs after the module has been evaluated.
 */
const LONGEST_CITATION = 500;
const LONG_CITATION = `Keep the evidence citation to ${LONGEST_CITATION} characters.`;
/**
 * The limit is written out here and again in areBankReferences; change both together.
 */
const LONG_REFERENCE = "Keep each bank reference to 200 characters.";
/**
 * Each reference is measured by itself; the lengths are not added up.
 */
const areBankReferences = (...references: string[]) => references.every((reference) => hasText(reference, 200));

/**
 * Trims the texts and gives two of them their payload names, but checks nothing, so blanks come
 * out empty. checkCredit validates before calling it, checkReclassification tests what it returns.
 */
function bankCredit({ accountReference, bankReference, evidenceKind, citation }: BankEvidence) {
  return { accountReference: accountReference.trim(), bankTransactionReference: bankReference.trim(), evidenceKind, evidenceReference: citation.trim() };
}

function evidenceRow({ evidenceKind, evidenceReference }: ReturnType<typeof bankCredit>) {
  return { label: "Evidence", value: `${evidenceKind}: ${evidenceReference}` };
}

/** The bank credit that a correction retires: the first that still counts. */
export function standingVerification({ verifications }: CashDeposit): CashDeposit["verifications"][number] | undefined {
  // Any correction object, even an empty one, retires a credit. The result is undefined when all
  // are retired or there are none, and callers must deal with that.
  return verifications.find(({ correction }) => correction === null);
}

export function checkCreditCorrection({ correctionReason }: DepositEntries, deposit: CashDeposit): PreparedWrite<DepositCorrection> {
  const reason = correctionReason.trim();
  if (!reason) return { problem: "Enter the correction reason." };
  const standing = standingVerification(deposit);
  if (!standing) return { problem: "No standing verification is available to correct." };
  // The payload names the credit by id, so the one described in the rows is the one retired,
  // whatever its place in the list.
  return {
    payload: { verificationId: standing.id, reason },
    rows: [
      removalRow(deposit),
      { label: "Verification", value: `${money(deposit, standing.amountMinor)} · ${standing.bankTransactionReference}` },
      { label: "Reason", value: reason },
    ],
  };
}

export function checkLoss({ discrepancyAmount, discrepancyReason }: DepositEntries, deposit: CashDeposit): PreparedWrite<DepositLoss> {
  const amountMinor = parseRupeesToMinor(discrepancyAmount, deposit.currency);
  if (amountMinor === null) return { problem: "Enter the discrepancy amount in rupees." };
  const reason = discrepancyReason.trim();
  if (!reason) return { problem: "Enter the discrepancy reason." };
  // The row is formatted from the same parsed number that is sent: "50" in rupees becomes 5000 in
  // the payload and is shown from there.
  return {
    payload: { amountMinor, reason },
    rows: [removalRow(deposit), { label: "Discrepancy", value: money(deposit, amountMinor) }, { label: "Reason", value: reason }],
  };
}

/**
 * Common to both outcomes. The amount is copied from the discrepancy and not typed.
 */
type Asked = { discrepancyId: string; amountMinor: number; reason: string };
/**
 * The kind decides what else is needed: a session and a description for a physical return, the
 * bank evidence for a verified deposit.
 */
export type Reclassification = Asked &
  ({ kind: "physical_return"; sessionId: string; description: string } | ({ kind: "verified_deposit" } & ReturnType<typeof bankCredit>));

/** The whole amount of the discrepancy, always. */
export function checkReclassification(entries: DepositEntries, deposit: CashDeposit, sessionId: string): PreparedWrite<Reclassification> {
  const { discrepancyId, reclassifyAs } = entries;
  if (!discrepancyId) return { problem: "Choose the discrepancy to reclassify." };
  // The draft keeps just an id, which may no longer be in the deposit it is checked against, so
  // the entry is looked up anew and its amount read from there.
  const discrepancy = deposit.discrepancies.find(({ id }) => id === discrepancyId);
  if (!discrepancy) return { problem: "That discrepancy is no longer listed — refresh." };
  const reason = entries.reclassificationReason.trim();
  if (!reason) return { problem: "Enter the reclassification reason." };
  const { amountMinor } = discrepancy;
  const asked = { discrepancyId, amountMinor, reason };
  const amountRow = { label: "Amount", value: money(deposit, amountMinor) };
  const reasonRow = { label: "Reason", value: reason };
  // Returns before the bank fields are read, so references left half-typed in the draft neither
  // block a physical return nor get sent with it.
  if (reclassifyAs === "physical_return") {
    return {
      payload: { kind: reclassifyAs, ...asked, sessionId, description: "Cash physically returned under actual handover" },
      rows: [{ label: "Outcome", value: "Physical return" }, amountRow, reasonRow],
    };
  }
  const credit = bankCredit(entries);
  // The texts are already trimmed here, so blanks count as missing. The sentence names the
  // reclassification because the credit form has fields of the same kind.
  if (!credit.accountReference || !credit.bankTransactionReference) {
    return { problem: "Enter the bank account and transaction references for this reclassification." };
  }
  if (!areBankReferences(credit.accountReference, credit.bankTransactionReference)) return { problem: LONG_REFERENCE };
  if (!credit.evidenceReference) return { problem: "Enter the independent evidence citation for this reclassification." };
  if (!hasText(credit.evidenceReference, LONGEST_CITATION)) return { problem: LONG_CITATION };
  // The return above narrows reclassifyAs to "verified_deposit", which lets this payload fit the
  // union.
  return {
    payload: { kind: reclassifyAs, ...asked, ...credit },
    rows: [{ label: "Outcome", value: "Recognised bank deposit" }, amountRow, evidenceRow(credit), reasonRow],
  };
}
