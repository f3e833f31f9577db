/*
 * Keeps a gym's catalogue of membership plans and its switches for branch plans and member trials.
 * A plan record holds what stays fixed, such as its duration, while label, price and coverage live
 * in revisions that are added and not overwritten; the last one stored is the current one. The
 * switches sit on the gym record, each with a version that goes up by one per change. Writing is
 * left to the owner, and each write carries a requestKey.
 */
import { randomUUID } from "node:crypto";
import type { MembershipPlanScope } from "@/contracts/members/membership-plan-values";
import { isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches, gyms } from "@/server/records/gyms";
import { membershipPlans, type PlanRevision, planRevisions } from "@/server/records/members/membership-plan";
import { refuse } from "@/server/store/refusal";
import { planListAnswer, revisionAnswer } from "./plan-answers";

const PLANS_MAX = 200;
const HISTORY_MAX = 50;

export const membershipPlansFamily = family("membershipPlans", {
  list: { run: planListAnswer },

  save: {
    allow: isOwner,
    key: { field: "requestKey" },
    run: ({ records, gym, now }, { planId, planKind, label, offered, priceMinor, scope = "all", branchIds = [], reason = null }) => {
      const existing = planId === undefined ? undefined : records.need(membershipPlans, planId, "membership plan not found");
      // The limit applies to new plans only, so a gym that has reached it can still change those
      // it has.
      if (!existing && records.all(membershipPlans).length >= PLANS_MAX) refuse(400, `a gym has at most ${PLANS_MAX} plans`);
      // Deactivated branches are accepted: the editor sends them back without showing them.
      for (const branchId of branchIds) records.need(branches, branchId, "branch not found");

      // Repeated branch ids are dropped here, before the comparison and the storing, so stored
      // coverage holds each id once.
      const coverage = { scope, branchIds: [...new Set(branchIds)] };
      const current = existing && records.where(planRevisions, { planId: existing.id }).at(-1);
      // With branch plans off, only the coverage "all" or exactly that of the current revision
      // passes. A plan for the home branch can thus still get a new price, but can't move to
      // selected branches.
      if (!gym.branchPlansEnabled && scope !== "all" && !coversTheSame(coverage, current)) {
        refuse(409, "plan_coverage_unavailable", "This gym has branch plans switched off. Choose every branch, or switch them on first.");
      }
      // planKind counts only for a new plan; for an existing one the stored duration stays,
      // whatever was sent.
      const plan =
        existing ??
        records.put(membershipPlans, { id: randomUUID(), planKind: planKind ?? "monthly", legacyDefault: false, firstLabel: label, createdAt: now });
      // The gym's currency is written into the revision, so each price keeps the currency it was
      // set in.
      const revision = { id: randomUUID(), planId: plan.id, label, offered, priceMinor, currency: gym.currency, ...coverage, reason, createdAt: now };
      return revisionAnswer(plan, records.put(planRevisions, revision));
    },
  },

  planHistory: {
    run: ({ records }, { planId }) => {
      const plan = records.need(membershipPlans, planId, "membership plan not found");
      // Reversed before the cut, so a long history loses its oldest entries and not its newest.
      const newest = records.where(planRevisions, { planId }).toReversed().slice(0, HISTORY_MAX);
      return { entries: newest.map((revision) => revisionAnswer(plan, revision)) };
    },
  },

  setBranchPlans: {
    allow: isOwner,
    key: { field: "requestKey" },
    run: ({ records, gym }, { enabled }) => {
      const version = gym.branchPlansVersion + 1;
      // The whole gym record is put back, so the spread is needed to keep its other fields.
      records.put(gyms, { ...gym, branchPlansEnabled: enabled, branchPlansVersion: version });
      return { enabled, version };
    },
  },
});

export const memberTrialSettingsFamily = family("memberTrialSettings", {
  get: {
    run: (call) => ({ memberTrialsEnabled: call.gym.memberTrialsEnabled, version: call.gym.memberTrialsVersion, canManage: isOwner(call) }),
  },

  set: {
    allow: isOwner,
    key: { field: "requestKey" },
    run: ({ records, gym }, { enabled }) => {
      // The version also goes up when the value sent is the one already set.
      const version = gym.memberTrialsVersion + 1;
      records.put(gyms, { ...gym, memberTrialsEnabled: enabled, memberTrialsVersion: version });
      return { enabled, version };
    },
  },
});

type Coverage = { scope: MembershipPlanScope; branchIds: readonly string[] };

/** Turning a plan off or on sends its old coverage along, also after branch plans were switched off. */
function coversTheSame(sent: Coverage, current: PlanRevision | undefined): boolean {
  // Sorted, so the order of the ids doesn't matter: b, a equals a, b. The copy is needed because
  // sort changes its array in place.
  const ids = (coverage: Coverage) => [...coverage.branchIds].sort().join();
  return current !== undefined && sent.scope === current.scope && ids(sent) === ids(current);
}
