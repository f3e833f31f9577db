import { homeBranchAt, members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { latestEnding, periodStatusOn } from "@/server/records/members/membership-summary";
import { businessDateAt, endOfDay } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { type AccessGrant, accessGrantStatus, accessGrants } from "./access-grant";
import type { Visit } from "./visits";

export type Arrival = { memberId: string; branchId: string; arrivedAt: string; timezone: string };

export type Admission = Pick<Visit, "admissionBasis" | "outsideScope"> & {
  /** When the access that covers the arrival ends. */
  accessExpiresAt: string | null;
};

/** What a member's visit stands on. It never stops a visit: the desk decides who comes in. */
export function admissionOf(records: Records, arrival: Arrival): Admission {
  const covering = coveringPeriod(records, arrival);
  const period = covering ?? latestEnding(periodsAt(records, arrival));
  if (period) {
    const outsideScope = covering || period.branchScope === "all" ? null : period.branchScope;
    return { admissionBasis: "covered", outsideScope, accessExpiresAt: lastMomentOf(period, arrival.timezone) };
  }
  const [grant] = activeAccessGrants(records, arrival);
  if (grant) return { admissionBasis: "covered", outsideScope: null, accessExpiresAt: grant.expiresAt };
  return { admissionBasis: "no_current_period", outsideScope: null, accessExpiresAt: null };
}

/** The period that lets a member into that branch on that day; of several the one that lasts longest. */
export function coveringPeriod(records: Records, arrival: Arrival): MembershipPeriod | undefined {
  return latestEnding(periodsAt(records, arrival).filter((period) => coversBranch(records, period, arrival)));
}

/** Whether the member may enter any branch at that instant. */
export function hasAccessSomewhere(records: Records, arrival: Arrival): boolean {
  const grants = records.where(accessGrants, { memberId: arrival.memberId });
  return periodsAt(records, arrival).length > 0 || grants.some((grant) => accessGrantStatus(grant, arrival.arrivedAt) === "active");
}

/** The access grants that open the branch at that instant, the one that lasts longest first. */
export function activeAccessGrants(records: Records, { memberId, branchId, arrivedAt }: Omit<Arrival, "timezone">): AccessGrant[] {
  return records
    .where(accessGrants, { memberId })
    .filter((grant) => accessGrantStatus(grant, arrivedAt) === "active" && (grant.branchId === null || grant.branchId === branchId))
    .sort((a, b) => b.expiresAt.localeCompare(a.expiresAt));
}

/** The last valid day lets the member in until its end. */
export function lastMomentOf({ lastValidDate }: MembershipPeriod, timezone: string): string {
  return new Date(endOfDay(lastValidDate, timezone)).toISOString();
}

function periodsAt(records: Records, { memberId, arrivedAt, timezone }: Arrival): MembershipPeriod[] {
  const date = businessDateAt(arrivedAt, timezone);
  return records.where(membershipPeriods, { memberId }).filter((period) => periodStatusOn(period, date) === "current");
}

/** Of an arrival that is sent later, the home branch is the one that the member had then. */
function coversBranch(records: Records, { branchScope, scopeBranchIds }: MembershipPeriod, { memberId, branchId, arrivedAt }: Arrival): boolean {
  if (branchScope === "home") return homeBranchAt(records.need(members, memberId, "member not found"), arrivedAt) === branchId;
  return branchScope === "all" || scopeBranchIds.includes(branchId);
}
