import type { GymCall } from "@/server/calls/call";
import { refuse } from "@/server/store/refusal";

/** A write that was prepared under an assignment which has ended since is not done under the new one unseen. */
export function refuseOtherAssignment({ assignment }: Pick<GymCall, "assignment">, expectedAssignmentId: string): void {
  if (assignment.id !== expectedAssignmentId) refuse(409, "staff assignment changed");
}
