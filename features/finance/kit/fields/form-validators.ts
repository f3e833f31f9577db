/**
 * What finance forms check before they send: the first problem as a sentence, or null. Amounts come as minor units, null
 * where the field held none. The server checks the same again.
 */

type ConfirmInput = {
  method: string;
  endpointId: string | null;
  evidenceReference: string;
  externalReference: string;
  portionMinor: number | null;
  amountMinor: number | null;
  advanceMinor: number | null;
};

/**
 * The amounts come first because every method needs them; the endpoint and the references matter
 * for non-cash alone. Only the first problem is named.
 */
export function validateConfirmInput(input: ConfirmInput): string | null {
  if (!isAmount(input.portionMinor)) return "Enter the reported portion resolved, at least ₹1.";
  if (!isAmount(input.amountMinor)) return "Enter the verified payment amount, at least ₹1.";
  // Zero is an answer here and null is not, so this tests for null instead of calling isAmount,
  // which would refuse 0.
  if (input.advanceMinor === null) return "Enter the amount kept as advance, or 0.";
  // Cash ends the check, so an endpoint or reference left over from another method neither blocks
  // the form nor is looked at.
  if (input.method === "cash") return null;
  if (!input.endpointId) return "Choose the owner-configured receiving endpoint for this non-cash payment.";
  if (!hasText(input.evidenceReference, 160)) return "Enter the independent evidence reference (up to 160 characters).";
  if (!hasText(input.externalReference, 128)) return "Enter the provider external reference (up to 128 characters).";
  return null;
}

type NotPaidResolution = { canResolve: boolean; reason: string; evidenceKind: string | null; citation: string };

export function validateNotPaidResolution({ canResolve, reason, evidenceKind, citation }: NotPaidResolution): string | null {
  if (!canResolve) return "The server did not authorize a not-paid resolution for this report.";
  if (!hasText(reason, 1000)) return "Enter a reason, up to 1000 characters.";
  if (!isOneOf(evidenceKind, ["failed", "cancelled", "not_sent"])) return "Choose the verified outcome: failed, cancelled or not sent.";
  // trim() does not strip a NUL character, so a citation made of one would count as text; it is
  // refused wherever it stands.
  if (!hasText(citation, 160) || citation.includes("\0")) {
    return "Cite the independently checked outcome (up to 160 characters) — it must differ from the reason.";
  }
  // Both sides are trimmed, as in hasText: a reason copied with a space after it is still a
  // repeat.
  if (citation.trim() === reason.trim()) return "Cite the independently checked outcome — it must differ from the reason, not repeat it.";
  return null;
}

type DuplicateResolution = { canLink: boolean; reason: string; targetId: string | null; candidateIds: readonly string[] };

export function validateDuplicateResolution({ canLink, reason, targetId, candidateIds }: DuplicateResolution): string | null {
  if (!canLink) return "The server did not authorize duplicate linking for this report.";
  if (!hasText(reason, 1000)) return "Enter a reason, up to 1000 characters.";
  // The target must be among the candidates passed in now, so an id chosen from an earlier list is
  // refused once it has left, and with no candidates nothing passes.
  if (!isOneOf(targetId, candidateIds)) return "Choose the canonical report to keep for this same member, branch, currency and method.";
  return null;
}

type DepositVerify = { amountMinor: number | null; outstandingMinor: number; accountReference: string; bankReference: string; citation: string };

export function validateDepositVerify({ amountMinor, outstandingMinor, accountReference, bankReference, citation }: DepositVerify): string | null {
  if (!isAmount(amountMinor)) return "Enter the verified (credited) amount, at least ₹1.";
  // A part may be verified and so may the whole: with 5000 outstanding, 5000 passes and 5001 does
  // not. The isAmount check above has ruled out null, which lets the two be compared.
  if (amountMinor > outstandingMinor) return "The verified amount cannot exceed the outstanding amount on this removal.";
  if (!hasText(accountReference) || !hasText(bankReference)) return "Enter the bank account and transaction references.";
  if (!hasText(citation, 500)) return "Enter the independent evidence citation — it is separate from any reason.";
  return null;
}

type SupplierPayout = {
  supplierChosen: boolean;
  branchChosen: boolean;
  amountMinor: number | null;
  method: string;
  cashMovementChosen: boolean;
  evidenceKind: string | null;
  evidenceReference: string;
  accountReference: string;
  externalReference: string;
};

export function validateSupplierPayout(payout: SupplierPayout): string | null {
  if (!payout.supplierChosen) return "Choose the supplier for this payout.";
  if (!payout.branchChosen) return "Choose the branch for this payout.";
  if (payout.amountMinor === null) return "Enter the verified payout amount in rupees.";
  // Cash needs its linked movement alone; the evidence kind and the three references are read for
  // other methods only.
  if (payout.method === "cash") return payout.cashMovementChosen ? null : "Choose the cash-session outflow movement this payout links to.";
  if (!isOneOf(payout.evidenceKind, ["bank_record", "merchant_record", "terminal_record"])) {
    return "Choose the independent evidence source for this payout.";
  }
  if (!hasText(payout.evidenceReference, 160)) return "Enter the evidence reference, up to 160 characters.";
  if (!hasText(payout.accountReference, 120)) return "Enter the account reference, up to 120 characters.";
  if (!hasText(payout.externalReference, 128)) return "Enter the external reference, up to 128 characters.";
  return null;
}

/** "At least ₹1" in the sentences is said of one minor unit. */
function isAmount(minor: number | null): minor is number {
  // Null fails just as 0 does. The type guard lets callers use the value as a number afterwards.
  return minor !== null && minor >= 1;
}

function hasText(text: string, longest = Number.POSITIVE_INFINITY): boolean {
  // Outer spaces count for nothing: a text of spaces has length 0 and fails, while 160 characters
  // with a space on each side still fit a limit of 160.
  const { length } = text.trim();
  return length > 0 && length <= longest;
}

function isOneOf(value: string | null, choices: readonly string[]): boolean {
  return value !== null && choices.includes(value);
}
