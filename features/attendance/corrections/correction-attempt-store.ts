import { type CorrectionFailureKind, type CorrectionInput, isDefiniteCorrectionFailure } from "./correction-rules";

/** A save that may have been applied. It goes out again as it was, or not at all. */
export type CorrectionAttempt = { input: CorrectionInput };

const attempts = new Map<string, CorrectionAttempt>();

export function correctionAttemptIdentity(accountId: string, businessId: string, visitId: string): string {
  return [accountId, businessId, visitId].join(":");
}

export function getCorrectionAttempt(identity: string): CorrectionAttempt | null {
  return attempts.get(identity) ?? null;
}

export function setCorrectionAttempt(identity: string, attempt: CorrectionAttempt | null): void {
  if (attempt) attempts.set(identity, attempt);
  else attempts.delete(identity);
}

export const correctionAttemptStore = { get: getCorrectionAttempt, set: setCorrectionAttempt };

/** What is held after a failed save; null when nothing is. */
export function correctionAttemptAfterFailure(kind: CorrectionFailureKind, input: CorrectionInput): CorrectionAttempt | null {
  return isDefiniteCorrectionFailure(kind) ? null : { input };
}
