/*
 * Holds the rules for cash movements as plain functions without state, shared by the forms, the
 * rows and the hooks. The two checks turn typed entries either into a problem to show or into a
 * payload with the rows that describe it, and they stop at the first problem. The other functions
 * decide which kinds, originals and corrections are offered, and word titles and labels. The kinds
 * and the pairing of returns with outflows come from the contract tables.
 */
import { CASH_MOVEMENT_KINDS, type CashMovementKind, RETURNED_MOVEMENT_KINDS } from "@/contracts/cash/cash-values";
import { typedName } from "@/contracts/fields/typed-texts";
import type { CashDeposit, CashMovement, CashSessionRights } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";
import { tellApart } from "@/features/finance/kit/records/tell-apart";
import { formatMinorCurrency } from "@/ui/text/money-format";

/**
 * Keeps all fields whatever the kind is, so one of them may hold text that the present kind does
 * not use. checkMovement sorts that out.
 */
export type MovementEntries = { kind: CashMovementKind; amount: string; description: string; payee: string; originalId: string };

/**
 * Carries neither session nor currency. The amount counts minor units of the currency that was
 * given to the check, and the hook adds the session id on sending.
 */
export type NewMovement = {
  kind: CashMovementKind;
  amountMinor: number;
  description: string;
  counterparty: string | null;
  returnsMovementId: string | null;
};

/**
 * Keeps the order of the contract's list, which matters because the recording hook falls back on
 * the first kind offered. Without either right the result is empty.
 */
export function offeredMovementKinds({ manage, recordExpense }: Pick<CashSessionRights, "manage" | "recordExpense">): CashMovementKind[] {
  return CASH_MOVEMENT_KINDS.filter((kind) => (kind === "expense" ? recordExpense : manage));
}

export function isReturn(kind: CashMovementKind): boolean {
  return RETURNED_MOVEMENT_KINDS[kind] !== undefined;
}

/** The outflows that a return of this kind may name; how much is left of them is the server's to know. */
export function eligibleOriginals(kind: CashMovementKind, movements: readonly CashMovement[]): CashMovement[] {
  // For a kind that is no return the lookup gives undefined, which equals no movement's kind, so
  // the result is empty without a check of its own.
  return movements.filter((movement) => movement.kind === RETURNED_MOVEMENT_KINDS[kind]);
}

/** To choose one of them; two of the same kind and amount are told apart by what they were for. */
export function movementChoices(movements: readonly CashMovement[]): { value: string; label: string }[] {
  const nameOf = ({ kind, amountMinor, currency }: CashMovement) => `${moneyMethodLabel(kind)} · ${formatMinorCurrency(amountMinor, currency)}`;
  const labelOf = tellApart(movements, nameOf, ({ description }) => description);
  return movements.map((movement) => ({ value: movement.id, label: labelOf(movement) }));
}

/**
 * The order of the checks decides which message appears when several entries are wrong. The
 * currency must be the session's, since it sets how many decimals the amount has: 360 in INR is
 * 36000, 5.25 in KWD is 5250.
 */
export function checkMovement(entries: MovementEntries, currency: string, movements: readonly CashMovement[]): PreparedWrite<NewMovement> {
  const { kind, originalId } = entries;
  const description = entries.description.trim();
  // Null and empty differ here. Null means that this kind has no payee and passes, while an empty
  // string means an expense without one and is refused below.
  const payee = kind === "expense" ? typedName(entries.payee) : null;
  const amountMinor = parseRupeesToMinor(entries.amount, currency);
  // Zero is refused by this line as well as text that is no amount, because the parser answers
  // null for both.
  if (amountMinor === null) return { problem: "Enter the movement amount in rupees." };
  if (!description) return { problem: "Enter a purpose or note for this movement." };
  if (payee === "") return { problem: "Enter the payee for this expense." };
  // One that was chosen for another kind still stands in the form.
  const original = eligibleOriginals(kind, movements).find(({ id }) => id === originalId);
  // A kind that is no return goes on without an original and sends null, even if an id from an
  // earlier choice is still in the entries.
  if (isReturn(kind) && !original) return { problem: "Choose the original outflow this return gives back." };
  return {
    payload: { kind, amountMinor, description, counterparty: payee, returnsMovementId: original?.id ?? null },
    rows: [
      { label: "Kind", value: kind },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      { label: "Description", value: description },
      ...(payee ? [{ label: "Payee", value: payee }] : []),
      ...(original ? [{ label: "Original movement", value: `${original.kind} · ${formatMinorCurrency(original.amountMinor, original.currency)}` }] : []),
    ],
  };
}

/**
 * The sign comes from the direction and not from the number, so amounts are expected without one:
 * 36000 INR flowing out reads −₹360.00.
 */
export function movementTitle({ direction, amountMinor, currency }: Pick<CashMovement, "direction" | "amountMinor" | "currency">): string {
  return `${direction === "inflow" ? "+" : "−"}${formatMinorCurrency(amountMinor, currency)}`;
}

/**
 * Parts that do not apply are false and are filtered out before joining, so no separator is left
 * dangling. An empty description drops out in the same way.
 */
export function movementMeta({ kind, description, correctedAmountMinor, returnedAmountMinor, currency }: CashMovement): string {
  return [
    moneyMethodLabel(kind),
    description,
    correctedAmountMinor > 0 && "corrected",
    returnedAmountMinor > 0 && `${formatMinorCurrency(returnedAmountMinor, currency)} returned`,
  ]
    .filter(Boolean)
    .join(" · ");
}

type Correctable = Pick<CashMovement, "kind" | "correctedAmountMinor" | "returnedAmountMinor">;
/**
 * Asks only for the part of a deposit that the rule reads, so a full deposit fits as well as a
 * small object in a test.
 */
type Verified = { verifications: readonly Pick<CashDeposit["verifications"][number], "correction">[] };

/** Only an outflow that nothing else stands on yet: no return, no earlier correction, no bank credit that still counts. */
export function canCorrectMovement(
  { kind, correctedAmountMinor, returnedAmountMinor }: Correctable,
  { manage, correctExpense, verifyDeposit }: Omit<CashSessionRights, "assignmentId" | "recordExpense">,
  deposit?: Verified,
): boolean {
  // Only kinds that take cash out are listed. For the others the lookup gives undefined, which
  // counts as no, whatever rights there are.
  const rights: Partial<Record<CashMovementKind, boolean>> = {
    expense: correctExpense,
    deposit_removal: verifyDeposit || manage,
    manual_outflow: manage,
  };
  // One verification without a correction is enough to block. No deposit, no verifications, or
  // only corrected ones leave the way open.
  const isVerified = deposit?.verifications.some(({ correction }) => correction === null) ?? false;
  return Boolean(rights[kind]) && correctedAmountMinor === 0 && returnedAmountMinor === 0 && !isVerified;
}

export type MovementCorrectionBody = { reason: string };

/**
 * The payload is the reason alone; the movement is used for the rows, and its id is added by the
 * hook. A reason of nothing but spaces counts as missing.
 */
export function checkCorrection(typedReason: string, { kind, amountMinor, currency }: CashMovement): PreparedWrite<MovementCorrectionBody> {
  const reason = typedReason.trim();
  if (!reason) return { problem: "Enter the reason for this correction." };
  return {
    payload: { reason },
    rows: [
      { label: "Movement", value: `${kind} · ${formatMinorCurrency(amountMinor, currency)}` },
      { label: "Corrected as", value: "Recording error — no cash returned" },
      { label: "Reason", value: reason },
    ],
  };
}
