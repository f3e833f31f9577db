import { readFailure } from "@/api/read-failure";
import { measurementFailureCopy } from "@/contracts/members/measurement-form";

export function measurementFailureText(error: unknown): string {
  const { code, reason } = readFailure(error);
  return measurementFailureCopy(code || null, reason || null);
}
