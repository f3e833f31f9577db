import type { BusinessDate } from "../business-dates";
import type { Branch, Gym } from "../records/gyms";
import type { Records } from "../records/records";
import type { StaffAssignment } from "../records/staff";
import type { SeededRandom } from "./seeded-random";

/** What a new gym has when the families add their part. */
export type GymSeed = {
  records: Records;
  gym: Gym;
  owner: StaffAssignment;
  firstBranch: Branch;
  now: string;
  today: BusinessDate;
  /** Ids and choices come from here, so that the same seed gives the same gym. */
  random: SeededRandom;
};

/** The sample gym with its branches, staff, plans, members, periods and visits. */
export type SampleGymSeed = GymSeed & {
  branches: { main: Branch; second: Branch; deactivated: Branch };
  staff: { owner: StaffAssignment; admin: StaffAssignment; reception: StaffAssignment; trainer: StaffAssignment; ended: StaffAssignment };
};
