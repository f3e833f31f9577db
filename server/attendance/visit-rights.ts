import type { GymCall } from "@/server/calls/call";
import { visits } from "@/server/records/attendance/visits";

/** For `allow`: an unknown visit lets the call pass, which then ends with "not found". */
export function mayAtVisit({ records, can }: Pick<GymCall, "records" | "can">, right: string, visitId: string): boolean {
  const visit = records.get(visits, visitId);
  return !visit || can(right, visit.branchId);
}
