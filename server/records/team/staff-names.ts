import { accounts } from "@/server/records/accounts";
import type { Records } from "@/server/store/records";
import type { StaffAssignment } from "./staff";

/** How a person of the staff is called; the address stands for somebody who gave no name. */
export function staffName(records: Records, assignment: StaffAssignment): string {
  const account = records.get(accounts, assignment.accountId);
  return account?.name?.trim() || account?.email || "Staff member";
}
