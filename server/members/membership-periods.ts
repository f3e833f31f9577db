/*
 * Lists, previews and creates the periods during which a member's membership is valid. Preview and
 * create both go through planPeriod, which finds the member and the plan revision, settles the
 * dates and reports an overlap without storing anything. Create then refuses archived members and
 * overlaps before it writes; preview only reports the overlap. A period carries its own copy of
 * the plan's label and coverage, taken from the revision at that moment.
 */
import { randomUUID } from "node:crypto";
import type { PlanKind } from "@/contracts/members/membership-plan-values";
import { type GymCall, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { members } from "@/server/records/members/member";
import { lastValidDateOf, type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import { addDays, type BusinessDate } from "@/server/store/business-dates";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { periodAnswer } from "./member-answers";

const LIST_MAX = 100;

export const membershipPeriodsFamily = family("membershipPeriods", {
  list: {
    run: ({ records, today }, { memberId }) => {
      records.need(members, memberId, "member not found");
      // Dates are text in the form 2031-01-31, so comparing the strings compares the dates.
      // Sorting comes before the cut to LIST_MAX, so the oldest periods are the ones dropped.
      const newest = records.where(membershipPeriods, { memberId }).sort((a, b) => (a.startDate < b.startDate ? 1 : -1));
      return { periods: newest.slice(0, LIST_MAX).map((period) => periodAnswer(period, today)) };
    },
  },

  preview: {
    allow: isOwnerOrAdmin,
    run: (call, choice) => {
      const { period, revision, overlap } = planPeriod(call, choice);
      // The id is made afresh on each call and nothing is stored under it, so it is left out
      // together with the other fields that only mean something for a stored period.
      const { id: _, memberId: __, createdAt: ___, reason: ____, ...preview } = periodAnswer(period, call.today);
      return {
        ...preview,
        priceMinor: revision?.priceMinor ?? null,
        currency: revision?.currency ?? null,
        overlap,
        suggested: choice.startDate === undefined,
      };
    },
  },

  create: {
    allow: isOwnerOrAdmin,
    run: (call, { reason = null, ...choice }) => {
      const { period, overlap } = planPeriod(call, choice);
      // An unknown member has already been refused by planPeriod, so this only has to look at the
      // status.
      if (call.records.get(members, choice.memberId)?.status === "archived") refuse(409, "member is archived");
      if (overlap) refuse(409, "the dates overlap another period of this member");
      return periodAnswer(call.records.put(membershipPeriods, { ...period, reason }), call.today);
    },
  },
});

type Choice = { memberId: string; planKind?: PlanKind; planRevisionId?: string; startDate?: BusinessDate };

/** The period that this choice would give, not yet stored. */
function planPeriod({ records, today, now }: GymCall, { memberId, planKind, planRevisionId, startDate }: Choice) {
  const member = records.need(members, memberId, "member not found");
  const revision = planRevisionId === undefined ? defaultRevision(records, planKind) : records.need(planRevisions, planRevisionId, "plan revision not found");
  // The plan is read only when the choice names no duration.
  const kind = planKind ?? records.need(membershipPlans, revision?.planId ?? "", "membership plan not found").planKind;

  const earlier = records.where(membershipPeriods, { memberId });
  const first = startDate ?? suggestedStart(earlier, today);
  // Compared as text, this refuses the year 9999 and later. A yearly period from 9998-12-31 still
  // ends within four-digit years, where text order and date order agree.
  if (first >= "9999") refuse(400, "the start date is too late");
  // Right after another period the dates go on from that one's day: 31 January, 28 February, 31 March.
  const before = earlier.find(({ lastValidDate }) => addDays(lastValidDate, 1) === first);
  // The day is inherited only without a gap. A period from 28 February that follows one anchored
  // on the 31st keeps 31; after a gap, or for a first period, the day is cut from the start date.
  const anchorDay = before?.anchorDay ?? Number(first.slice(8));
  const branchScope = revision?.scope ?? "all";
  const period: MembershipPeriod = {
    id: randomUUID(),
    memberId,
    planKind: kind,
    startDate: first,
    lastValidDate: lastValidDateOf(first, kind, anchorDay),
    anchorDay,
    reason: null,
    createdAt: now,
    planRevisionId: revision?.id ?? null,
    planLabel: revision?.label ?? null,
    branchScope,
    scopeHomeBranchId: branchScope === "home" ? member.homeBranchId : null,
    scopeBranchIds: revision?.branchIds ?? [],
  };
  // Both ends count as valid days, hence <= on each side: a period that ends on 29 April overlaps
  // one that starts on 29 April, but not one that starts on the 30th.
  return { period, revision, overlap: earlier.some((other) => other.startDate <= period.lastValidDate && period.startDate <= other.lastValidDate) };
}

/** A duration alone stands for its default plan, which may have no price yet. */
function defaultRevision(records: Records, planKind: PlanKind | undefined): PlanRevision | undefined {
  const [plan] = records.where(membershipPlans, { planKind, legacyDefault: true });
  // The last revision is the current one, so this relies on the records coming back in the order
  // they were stored. A plan without revisions gives undefined, and the period then has no price
  // or label and covers all branches.
  return plan && records.where(planRevisions, { planId: plan.id }).at(-1);
}

function suggestedStart(earlier: readonly MembershipPeriod[], today: BusinessDate): BusinessDate {
  const lastDay = earlier
    .map(({ lastValidDate }) => lastValidDate)
    .sort()
    .at(-1);
  // A membership that ends today is followed by a start tomorrow. One that ended yesterday starts
  // today, which still counts as gapless and keeps the anchor day.
  return lastDay !== undefined && lastDay >= today ? addDays(lastDay, 1) : today;
}
