import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { measurementFailureCopy } from "@/contracts/members/measurement-form";

export function measurementFailureText(error: unknown): string {
  const { code, reason } = readFailure<RefusalOf<"bodyMeasurements">>(error);
  return measurementFailureCopy(code || null, reason || null);
}
