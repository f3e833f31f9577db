import { recordKind, sharedRecordKind } from "./record-kind";

export type Gym = {
  id: string;
  name: string;
  city: string;
  timezone: string;
  timezoneLastChanged: { byAssignmentId: string; at: string; from: string } | null;
  currency: string;
  branchPlansEnabled: boolean;
  branchPlansVersion: number;
  memberTrialsEnabled: boolean;
  memberTrialsVersion: number;
  /** The last number that the counter gave to a member. */
  lastMemberNumber: number;
  createdAt: string;
};

export type Branch = {
  id: string;
  name: string;
  status: "active" | "deactivated";
  checkinMode: string;
  checkinModeChange: { id: string; byAssignmentId: string; at: string } | null;
  createdAt: string;
  deactivatedAt: string | null;
};

export const gyms = sharedRecordKind<Gym>("gyms");
export const branches = recordKind<Branch>("branches", { feeds: { branch: "id" } });
