/*
 * Decides whether a member may enter a branch now, and why. It looks in a fixed order: a
 * membership period that covers the arrival, then an active grant, then what the member had
 * before. The first find settles the answer, so a running membership hides a trial.
 */
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { accessGrants } from "@/server/records/attendance/access-grant";
import { activeAccessGrants, coveringPeriod, hasAccessSomewhere, lastMomentOf } from "@/server/records/attendance/admission";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { duesToAskFor } from "@/server/records/payments/dues";
import { invoices, outstandingAmount } from "@/server/records/payments/invoices";

export const accessGrantsFamily = family("accessGrants", {
  entitlement: {
    run: (call, { memberId, branchId }) => {
      call.records.need(branches, branchId, "branch not found");
      return entitlementAt(call, memberId, branchId);
    },
  },
});

type Place = Pick<GymCall, "records" | "gym" | "now" | "today">;

/** On what footing a member may enter that branch now. An archived one may not, whatever has been paid: no visit can be recorded. */
export function entitlementAt({ records, gym, now, today }: Place, memberId: string, branchId: string) {
  // Kept apart from the state: an archived member with a paid period gets "paid" and still may not
  // enter.
  const allowed = records.need(members, memberId, "member not found").status === "active";
  const arrival = { memberId, branchId, arrivedAt: now, timezone: gym.timezone };
  const period = coveringPeriod(records, arrival);
  if (period) {
    const owes = records.where(invoices, { membershipPeriodId: period.id }).some((invoice) => outstandingAmount(records, invoice) > 0);
    // Who has paid at the desk is not asked again while nobody has confirmed the money.
    const due = duesToAskFor(records, memberId).length > 0 ? ("due" as const) : ("unknown" as const);
    // A bill paid in full at the desk but not yet confirmed still has an outstanding amount, while
    // no dues are left to ask for: the result is "grace" with "unknown".
    const standing = owes ? ({ state: "grace", paymentStatus: due } as const) : ({ state: "paid", paymentStatus: "paid" } as const);
    return { ...standing, allowed, validUntil: lastMomentOf(period, gym.timezone), evaluatedAt: now };
  }
  const [grant] = activeAccessGrants(records, arrival);
  if (grant) {
    const paymentStatus = grant.kind === "trial" ? ("not_required" as const) : ("due" as const);
    return { state: grant.kind, allowed, validUntil: grant.expiresAt, paymentStatus, evaluatedAt: now };
  }
  // Dates and times are compared as text, which works because their ISO form sorts by time. The
  // last valid day still counts, so only an earlier one is past; a grant is over at the very
  // moment it expires.
  const hadAccess =
    records.where(membershipPeriods, { memberId }).some(({ lastValidDate }) => lastValidDate < today) ||
    records.where(accessGrants, { memberId }).some(({ expiresAt }) => expiresAt <= now);
  // "expired" needs an earlier access and none that goes on at another branch.
  return {
    state: hadAccess && !hasAccessSomewhere(records, arrival) ? ("expired" as const) : ("unknown" as const),
    allowed: false,
    validUntil: null,
    paymentStatus: "unknown" as const,
    evaluatedAt: now,
  };
}
