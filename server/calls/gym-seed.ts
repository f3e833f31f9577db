import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { Branch, Gym } from "@/server/records/gyms";
import type { StaffAssignment } from "@/server/records/team/staff";
import type { BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import type { SeededRandom } from "./seeded-random";
import type { StaffCalls } from "./staff-calls";

/** A gym at a moment for which records are made up. */
export type Seed = {
  records: Records;
  gym: Gym;
  now: string;
  today: BusinessDate;
  /** Choices come from here, so that the same seed gives the same gym. */
  random: SeededRandom;
  /** What somebody of the staff does at some time, by the same calls as on every other day. */
  as: (who: StaffAssignment, at: string) => StaffCalls;
};

/** What a new gym has when the rest is added. */
export type GymSeed = Seed & { owner: StaffAssignment; firstBranch: Branch };

/** The sample gym on one of its days: what is made up then needs only these. */
export type DaySeed = Seed & {
  staff: Pick<SampleStaff, "owner" | "admin" | "reception">;
  branches: { main: Branch; second: Branch };
};

/** The sample gym with its branches, staff and their grants, plans, members, periods and visits. */
export type SampleGymSeed = GymSeed & {
  /** The newest one is about to open and has no members yet. */
  branches: { main: Branch; second: Branch; newest: Branch; deactivated: Branch };
  staff: SampleStaff;
};

export type SampleStaff = {
  owner: StaffAssignment;
  admin: StaffAssignment;
  reception: StaffAssignment;
  /** A role without rights. */
  trainer: StaffAssignment;
  /** Works in the second gym too. */
  visiting: StaffAssignment;
  ended: StaffAssignment;
};

/** What an owner says of a new gym. */
export type GymDetails = {
  businessName: string;
  city: string;
  branchName?: string;
  timezone: string;
  currency: CurrencyCode;
  branchPlans?: boolean;
};
