import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { measurementCopy, measurementFailureCopy } from "@/contracts/members/measurement-form";

export function measurementFailureText(error: unknown): string {
  const { code, reason } = readFailure<RefusalOf<"bodyMeasurements">>(error);
  return measurementFailureCopy(code || null, reason || null);
}

/** Of a read: nobody may take a measurement that is saved for a lost one. */
export function measurementReadFailureText(error: unknown): string {
  const text = measurementFailureText(error);
  const isOfSave = text === measurementCopy.invalid || text === measurementCopy.server;
  return isOfSave ? "The measurements could not be loaded. Try again." : text;
}
