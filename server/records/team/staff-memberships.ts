/*
 * Looks through every gym's own records for the account's assignments and keeps the active ones.
 * Two active assignments in one gym would list that gym twice.
 */
import { type Gym, gyms } from "@/server/records/gyms";
import type { Records } from "@/server/store/records";
import { isActive, type StaffAssignment, staffAssignments } from "./staff";

/** The gyms in which an account works now. */
export function activeMemberships(records: Records, accountId: string, now: string): { gym: Gym; assignment: StaffAssignment }[] {
  return records.all(gyms).flatMap((gym) =>
    records
      .of(gym.id)
      .where(staffAssignments, { accountId })
      .filter((assignment) => isActive(assignment, now))
      .map((assignment) => ({ gym, assignment })),
  );
}
