/*
 * Puts a new gym, its first branch and the owner's assignment into the store and adds default
 * plans and payment endpoints. It opens no write itself; the RPC endpoint calls it inside one. The
 * returned seed holds what further sample code works with, including `as` for acting as staff.
 */
import type { GymDetails, GymSeed } from "@/server/calls/gym-seed";
import type { SeededRandom } from "@/server/calls/seeded-random";
import { seedDefaultPlans } from "@/server/members/default-plans";
import { seedPaymentEndpoints } from "@/server/payments/default-endpoints";
import type { Account } from "@/server/records/accounts";
import { type Branch, branches, type Gym, gyms } from "@/server/records/gyms";
import { type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { businessDateAt } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { actAsStaff } from "./act-as-staff";

type NewGym = { records: Records; owner: Account; details: GymDetails; createdAt: string; now: string; random: SeededRandom };

/** A phone opens its only gym by itself when the membership has started by the phone's own clock, which may be slow. */
const STARTED_BEFORE_MS = 5 * 60_000;

/** Makes a gym with its first branch, its owner's assignment and what no screen can make. */
export function createGym({ records, owner, details, createdAt, now, random }: NewGym): GymSeed {
  // Ids are drawn in the order gym, branch, assignment. With a fixed seed, another order or an
  // extra draw before them changes the ids.
  const gym: Gym = {
    id: random.id(),
    name: details.businessName,
    city: details.city,
    timezone: details.timezone,
    timezoneLastChanged: null,
    currency: details.currency,
    branchPlansEnabled: details.branchPlans ?? false,
    branchPlansVersion: details.branchPlans ? 1 : 0,
    memberTrialsEnabled: false,
    memberTrialsVersion: 0,
    lastMemberNumber: 0,
    createdAt,
  };
  const firstBranch: Branch = {
    id: random.id(),
    name: details.branchName ?? details.city,
    status: "active",
    checkinMode: "staff_confirmed",
    checkinModeChange: null,
    createdAt,
    deactivatedAt: null,
  };
  // The start lies five minutes before the gym: created at 10:00:00Z, the owner's assignment
  // begins at 09:55:00Z.
  const assignment: StaffAssignment = {
    id: random.id(),
    accountId: owner.id,
    role: "owner",
    startsAt: new Date(Date.parse(createdAt) - STARTED_BEFORE_MS).toISOString(),
    endedAt: null,
    endedByAssignmentId: null,
    endReason: null,
    homeBranchId: null,
    mayRecordMeasurements: true,
  };
  // From here on the records of the new gym are used, not those passed in.
  const own = records.of(gym.id);
  own.put(gyms, gym);
  own.put(branches, firstBranch);
  own.put(staffAssignments, assignment);
  const seed: GymSeed = {
    records: own,
    gym,
    owner: assignment,
    firstBranch,
    now,
    today: businessDateAt(now, gym.timezone),
    random,
    as: actAsStaff(own, gym.id),
  };
  // Both come last, when the gym, the branch and the assignment they are handed are already
  // stored.
  seedDefaultPlans(seed);
  seedPaymentEndpoints(seed);
  return seed;
}
