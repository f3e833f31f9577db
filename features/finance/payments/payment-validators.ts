/*
 * Each validator runs its checks in a fixed order and returns at the first failure, so the order
 * decides which sentence staff see. The two for resolutions test the server's permission before
 * any field, and the one for confirmations tests the amounts before the evidence. Fields that can
 * be left unfilled are nullable, which lets an incomplete form be answered with a sentence.
 */
import { hasText, isAmount, isOneOf } from "@/features/finance/kit/fields/field-checks";

/** What the forms of a payment report check before they send: the first problem as a sentence, or null. The server checks the same again. */

type ConfirmInput = {
  method: string;
  endpointId: string | null;
  evidenceReference: string;
  externalReference: string;
  /**
   * These three are minor units, 50 being half a rupee; null means that no amount could be read
   * from the field.
   */
  portionMinor: number | null;
  amountMinor: number | null;
  advanceMinor: number | null;
};

export function validateConfirmInput(input: ConfirmInput): string | null {
  if (!isAmount(input.portionMinor)) return "Enter the reported portion resolved, at least ₹1.";
  if (!isAmount(input.amountMinor)) return "Enter the verified payment amount, at least ₹1.";
  // Zero is a legitimate advance, so this tests for null alone where the two amounts above go
  // through isAmount.
  if (input.advanceMinor === null) return "Enter the amount kept as advance, or 0.";
  // Cash is done here. Any other method must also name an endpoint, an evidence reference and an
  // external reference.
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
  // The NUL character is looked for separately, so a short citation such as a\0b is refused
  // although it is far below 160 characters.
  if (!hasText(citation, 160) || citation.includes("\0")) {
    return "Cite the independently checked outcome (up to 160 characters) — it must differ from the reason.";
  }
  // Both sides are trimmed because prepareResolution passes the citation as typed: " Bounced "
  // counts as a repeat of "Bounced".
  if (citation.trim() === reason.trim()) return "Cite the independently checked outcome — it must differ from the reason, not repeat it.";
  return null;
}

type DuplicateResolution = { canLink: boolean; reason: string; targetId: string | null; candidateIds: readonly string[] };

export function validateDuplicateResolution({ canLink, reason, targetId, candidateIds }: DuplicateResolution): string | null {
  if (!canLink) return "The server did not authorize duplicate linking for this report.";
  if (!hasText(reason, 1000)) return "Enter a reason, up to 1000 characters.";
  // The candidates come from the current queue, so a report chosen earlier that has since left it
  // is refused: "c" fails against a list of "a" and "b".
  if (!isOneOf(targetId, candidateIds)) return "Choose the canonical report to keep for this same member, branch, currency and method.";
  return null;
}
