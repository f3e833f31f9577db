import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { latestEnding, periodStatusOn } from "@/server/records/members/membership-summary";
import { type BusinessDate, businessDateAt, endOfDay } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { type AccessGrant, accessGrantStatus, accessGrants } from "./access-grant";
import type { Visit } from "./visits";

export type Arrival = { memberId: string; branchId: string; arrivedAt: string; timezone: string };

export type Admission = Pick<Visit, "admissionBasis" | "outsideScope"> & {
  /** When the access that covers the arrival ends. */
  accessExpiresAt: string | null;
};

/** What a member's visit stands on. It never stops a visit: the desk decides who comes in. */
export function admissionOf(records: Records, { memberId, branchId, arrivedAt, timezone }: Arrival): Admission {
  const periods = periodsOn(records, memberId, businessDateAt(arrivedAt, timezone));
  const period = latestEnding(periods.filter((candidate) => coversBranch(candidate, branchId))) ?? latestEnding(periods);
  if (period) {
    const outsideScope = coversBranch(period, branchId) || period.branchScope === "all" ? null : period.branchScope;
    return { admissionBasis: "covered", outsideScope, accessExpiresAt: lastMomentOf(period, timezone) };
  }
  const [grant] = activeAccessGrants(records, { memberId, branchId, arrivedAt });
  if (grant) return { admissionBasis: "covered", outsideScope: null, accessExpiresAt: grant.expiresAt };
  return { admissionBasis: "no_current_period", outsideScope: null, accessExpiresAt: null };
}

/** The period that lets a member into that branch on that day; of several the one that lasts longest. */
export function coveringPeriod(records: Records, memberId: string, { branchId, date }: { branchId: string; date: BusinessDate }): MembershipPeriod | undefined {
  return latestEnding(periodsOn(records, memberId, date).filter((period) => coversBranch(period, branchId)));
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

function periodsOn(records: Records, memberId: string, date: BusinessDate): MembershipPeriod[] {
  return records.where(membershipPeriods, { memberId }).filter((period) => periodStatusOn(period, date) === "current");
}

function coversBranch({ branchScope, scopeHomeBranchId, scopeBranchIds }: MembershipPeriod, branchId: string): boolean {
  if (branchScope === "home") return scopeHomeBranchId === branchId;
  return branchScope === "all" || scopeBranchIds.includes(branchId);
}
