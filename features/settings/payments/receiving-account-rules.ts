/*
 * Holds the rules and texts for the gym's register of receiving accounts. A draft starts empty or
 * from a stored account, and `validateReceivingAccountDraft` turns it into either a payload or
 * errors by field. Trimming happens in that check, so the draft keeps what was typed and the
 * payload is tidy. The remaining functions word an account's scope and a failed save.
 */
import type { FailureKind } from "@/api/read-failure";
import { NAME_MAX_LENGTH, REASON_MAX_LENGTH, typedName } from "@/contracts/fields/typed-texts";
import type { ReceivingAccountKind } from "@/contracts/payments/payment-collection-modes";

export const receivingAccountKindLabels: Record<ReceivingAccountKind, string> = {
  bank: "Bank account",
  upi_vpa: "UPI VPA",
  cash_drawer: "Cash drawer",
};

export const receivingAccountKindHints: Record<ReceivingAccountKind, string> = {
  bank: "A gym bank account that receives transfers.",
  upi_vpa: "The gym’s own UPI ID shown to members.",
  cash_drawer: "Physical cash received at the desk.",
};

/** Whose account it is and what it is called; `branchId` null stands for all branches. */
type AccountFields = { kind: ReceivingAccountKind; label: string; branchId: string | null; active: boolean };

/**
 * The note belongs to the change, not to the account, which is why it starts blank each time and
 * is left out of the comparison.
 */
export type ReceivingAccountDraft = AccountFields & { reason: string };

export function emptyReceivingAccountDraft(): ReceivingAccountDraft {
  return { kind: "bank", label: "", branchId: null, active: true, reason: "" };
}

/**
 * Copies field by field, so whatever else a register row carries, such as its version, stays out
 * of the draft.
 */
export function receivingAccountDraftFrom({ kind, label, branchId, active }: AccountFields): ReceivingAccountDraft {
  return { kind, label, branchId, active, reason: "" };
}

/**
 * `active` is missing here although switching it counts as a change; a caller that updates an
 * account has to take it from the draft.
 */
export type ReceivingAccountPayload = { kind: ReceivingAccountKind; label: string; branchId: string | null; reason?: string };

type DraftCheck = { ok: true; payload: ReceivingAccountPayload } | { ok: false; errors: { label?: string; reason?: string } };

/** `current` is null for a new account. A note alone is no change. */
export function validateReceivingAccountDraft(draft: ReceivingAccountDraft, current: AccountFields | null): DraftCheck {
  const { kind, branchId, active } = draft;
  const label = typedName(draft.label);
  const reason = draft.reason.trim();
  // Both lengths are measured after trimming. Spreading null adds no key, so an empty object means
  // that nothing is wrong.
  const errors = {
    ...(label.length < 1 || label.length > NAME_MAX_LENGTH ? { label: `Enter a label of 1 to ${NAME_MAX_LENGTH} characters.` } : null),
    ...(reason.length > REASON_MAX_LENGTH ? { reason: `Keep the note within ${REASON_MAX_LENGTH} characters.` } : null),
  };
  if (Object.keys(errors).length > 0) return { ok: false, errors };
  // Compares the tidied label, so added blanks are no change. For a new account `current` is null,
  // the chain stops there, and the draft cannot count as unchanged.
  const isSame = current && kind === current.kind && label === current.label && branchId === current.branchId && active === current.active;
  if (isSame) return { ok: false, errors: { label: "Change at least one field before saving." } };
  // A blank note adds no `reason` key. The order of the keys matters as well: the tests hold it
  // fixed, since it names the attempt.
  return { ok: true, payload: { kind, label, branchId, ...(reason && { reason }) } };
}

/** "All branches", or the account's own; a branch that was closed is not listed. */
export function receivingAccountScope(branchId: string | null, branches: readonly { id: string; name: string }[]): string {
  if (branchId === null) return "All branches";
  // An id that is not in the list still says that the account is bound to a branch, rather than
  // passing for all of them.
  return branches.find(({ id }) => id === branchId)?.name ?? "One branch";
}

export function receivingAccountFailureCopy(kind: FailureKind): string {
  switch (kind) {
    case "forbidden":
      return "You cannot change this receiving account: your permission does not cover this scope or was removed. Choose a branch you manage, or ask the gym owner.";
    case "not-found":
      return "That receiving account or branch no longer exists. Reload and try again.";
    case "conflict":
      return "A receiving account changed since this page loaded, the label is taken, or this save was already used. Reload and try again.";
    case "invalid":
      return "Tovrek did not accept these values. Check the fields.";
    default:
      return "The receiving account could not be saved. Try again.";
  }
}
