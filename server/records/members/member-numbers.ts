import { gyms } from "@/server/records/gyms";
import type { Records } from "@/server/store/records";
import { members } from "./member";

export function isTakenNumber(records: Records, memberNumber: string): boolean {
  return records.where(members, { memberNumber }).length > 0;
}

/** Leading zeros keep the order of the numbers as texts that of joining. Numbers that staff chose themselves are passed over. */
export function nextMemberNumber(records: Records, gymId: string): string {
  const gym = records.need(gyms, gymId, "This gym was not found.");
  let last = gym.lastMemberNumber;
  let memberNumber: string;
  do {
    last += 1;
    memberNumber = String(last).padStart(4, "0");
  } while (isTakenNumber(records, memberNumber));
  records.put(gyms, { ...gym, lastMemberNumber: last });
  return memberNumber;
}
