import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { recordKind, sharedRecordKind } from "@/server/store/record-kind";

export type Gym = {
  id: string;
  name: string;
  city: string;
  timezone: string;
  timezoneLastChanged: { oldTimezone: string; newTimezone: string; changedAt: string; changedByDisplayName: string | null } | null;
  currency: CurrencyCode;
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
  checkinMode: "automatic" | "staff_confirmed";
  /** The last change of the check-in mode; null when there was none. */
  checkinModeChange: { id: string; changedAt: string; changedByDisplayName: string | null } | null;
  createdAt: string;
  deactivatedAt: string | null;
};

export const gyms = sharedRecordKind<Gym>("gyms");
export const branches = recordKind<Branch>("branches", { feeds: { branch: "id" } });
