import { staffRoleMayHoldCapability } from "@/contracts/team/staff-tiers";
import type { Account } from "@/server/records/accounts";
import { type Gym, gyms } from "@/server/records/gyms";
import { financeGrants, type Grant, isActive, type StaffAssignment, staffAssignments, staffGrants } from "@/server/records/team/staff";
import { type BusinessDate, businessDateAt } from "@/server/store/business-dates";
import { type ChangeFeed, changeFeed } from "@/server/store/change-feed";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import type { GymDetails, GymSeed } from "./gym-seed";

/** A call of a signed-in account, without a gym. */
export type AccountCall = {
  records: Records;
  account: Account;
  /** The instant of this call, by the server's clock. */
  now: string;
  /** Whether the server can check Google's sign-in. */
  offersGoogle: boolean;
  createGym: (owner: Account, details: GymDetails) => GymSeed;
  /** An address under which a stored file opens without headers for some minutes; `expires` is in seconds. */
  fileUrl: (gymId: string, fileId: string) => { url: string; expires: number };
};

/** A call for one gym by somebody who works there. */
export type GymCall = AccountCall & {
  gym: Gym;
  assignment: StaffAssignment;
  /** The gym's business date. */
  today: BusinessDate;
  feed: ChangeFeed;
  /** Whether the caller holds a staff capability at that branch; null asks for all branches. */
  can: (capability: string, branchId: string | null) => boolean;
  /** Whether the caller holds a finance right at that branch; null asks for all branches. */
  holds: (right: string, branchId: string | null) => boolean;
};

export function gymCall(call: AccountCall, gymId: string): GymCall {
  const records = call.records.of(gymId);
  const gym = records.get(gyms, gymId);
  const assignment = records.where(staffAssignments, { accountId: call.account.id }).find((candidate) => isActive(candidate, call.now));
  if (!gym || !assignment) refuse(403, "no access to this gym");
  return {
    ...call,
    records,
    gym,
    assignment,
    today: businessDateAt(call.now, gym.timezone),
    feed: changeFeed(records),
    can: (capability, branchId) => mayUse(records, assignment, capability, branchId),
    holds: (right, branchId) => holdsRight(records, assignment, right, branchId),
  };
}

/** The owner can do everything; others what an active grant gives them, as far as their role may hold it at all. */
export function mayUse(records: Records, assignment: StaffAssignment, capability: string, branchId: string | null): boolean {
  if (assignment.role === "owner") return true;
  if (!staffRoleMayHoldCapability(assignment.role, capability)) return false;
  return records.where(staffGrants, { assignmentId: assignment.id }).some((grant) => grants(grant, capability, branchId));
}

export function holdsRight(records: Records, assignment: StaffAssignment, right: string, branchId: string | null): boolean {
  if (assignment.role === "owner") return true;
  return records.where(financeGrants, { assignmentId: assignment.id }).some((grant) => grants(grant, right, branchId));
}

function grants(grant: Grant, key: string, branchId: string | null): boolean {
  return grant.capability === key && grant.revokedAt === null && (grant.branchId === null || grant.branchId === branchId);
}

type Caller = { assignment: StaffAssignment };

export const isOwner = ({ assignment }: Caller) => assignment.role === "owner";
export const isOwnerOrAdmin = ({ assignment }: Caller) => assignment.role === "owner" || assignment.role === "admin";
/** The three roles that work at the desk. */
export const isDeskStaff = ({ assignment }: Caller) => ["owner", "admin", "reception"].includes(assignment.role);
