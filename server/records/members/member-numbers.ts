import { gyms } from "@/server/records/gyms";
import type { Records } from "@/server/store/records";
import { members } from "./member";

export function isTakenNumber(records: Records, memberNumber: string): boolean {
  return records.where(members, { memberNumber }).length > 0;
}

/** Leading zeros keep the order of the numbers as texts that of joining. What staff chose themselves is passed over, with any zeros: "382" is "0382" too. */
export function nextMemberNumber(records: Records, gymId: string): string {
  const gym = records.need(gyms, gymId, "This gym was not found.");
  const taken = new Set(records.all(members).map(({ memberNumber }) => Number(memberNumber)));
  let last = gym.lastMemberNumber + 1;
  while (taken.has(last)) last += 1;
  records.put(gyms, { ...gym, lastMemberNumber: last });
  return String(last).padStart(4, "0");
}
