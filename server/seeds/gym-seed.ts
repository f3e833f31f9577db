import type { BusinessDate } from "../business-dates";
import type { Branch, Gym } from "../records/gyms";
import type { Records } from "../records/records";
import type { StaffAssignment } from "../records/staff";
import type { SeededRandom } from "./seeded-random";

/** A gym at a moment for which records are made up. */
export type Seed = {
  records: Records;
  gym: Gym;
  now: string;
  today: BusinessDate;
  /** Ids and choices come from here, so that the same seed gives the same gym. */
  random: SeededRandom;
};

/** What a new gym has when the families add their part. */
export type GymSeed = Seed & { owner: StaffAssignment; firstBranch: Branch };

/** The sample gym with its branches, staff and their grants, plans, members, periods and visits. */
export type SampleGymSeed = GymSeed & {
  branches: { main: Branch; second: Branch; deactivated: Branch };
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
