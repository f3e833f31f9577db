import { readFailure } from "@/api/read-failure";
import type { ServiceRefusal } from "@/contracts/fields/refusals";
import { measurementFailureCopy } from "@/contracts/members/measurement-form";
import type { MembersRefusal } from "@/contracts/members/refusals";

export function measurementFailureText(error: unknown): string {
  const { code, reason } = readFailure<MembersRefusal | ServiceRefusal>(error);
  return measurementFailureCopy(code || null, reason || null);
}
