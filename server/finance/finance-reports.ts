/*
 * Answers the finance reports: totals by metric, collections by day and by plan, and spending.
 * Each call is let in by `holdsAnyRight`, which only asks for some finance right; what the caller
 * gets to see is decided later, when the functions that gather the rows filter them by register
 * and branch. An answer can therefore be empty without being refused, and the `access` of the
 * shared header tells the reader why.
 */
import { type GymCall, isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { planRevisions } from "@/server/records/members/membership-plan";
import { invoices } from "@/server/records/payments/invoices";
import { paymentAllocations } from "@/server/records/payments/payments";
import { financeGrants } from "@/server/records/team/staff";
import type { Records } from "@/server/store/records";
import { totalOf } from "@/server/store/sums";
import { type Collection, collections } from "./collections";
import { readsRegister } from "./finance-registers";
import { summaryRows } from "./finance-summary";
import { spendingSummary } from "./spending-summary";

type Range = { from: string; to: string };

// Any finance right is enough for an answer; `access` says which registers it covers.
export const financeReportsFamily = family("financeReports", {
  summary: {
    allow: holdsAnyRight,
    // `untracked` names money going back to members, for which the rows have no metric, so that
    // the totals are not read as net of it.
    run: (call, range) => ({ ...header(call, range), untracked: ["member_refunds", "member_payment_reversals"], rows: summaryRows(call, range) }),
  },

  collectedByDay: {
    allow: holdsAnyRight,
    run: (call, range) => {
      // Dates are text with the year first, so sorting the keys puts the days in order. No two
      // keys are equal, which is why the comparison needs no case for 0.
      const days = [...Map.groupBy(collections(call, range), ({ date, currency }) => `${date}/${currency}`)].sort(([a], [b]) => (a < b ? -1 : 1));
      return {
        ...header(call, range),
        days: days.map(([, paid]) => {
          // A group exists only because a payment fell into it, so there is a first one.
          const { date, currency } = paid[0] as Collection;
          return { date, currency, amountMinor: totalOf(paid), count: paid.length };
        }),
      };
    },
  },

  collectedByPlan: {
    allow: holdsAnyRight,
    run: (call, range) => {
      // One payment may give several parts, for instance when it settles invoices of two plans and
      // leaves an advance.
      const parts = collections(call, range).flatMap((payment) => planParts(call.records, payment));
      const plans = [...Map.groupBy(parts, ({ planId, currency }) => `${planId}/${currency}`).values()].map((group) => {
        const { planId, kind, currency } = group[0] as PlanPart;
        // The label comes from the last revision listed for the plan, so earlier payments appear
        // under that label too.
        const label = planId === null ? null : (call.records.where(planRevisions, { planId }).at(-1)?.label ?? null);
        // Payments are counted, not parts: one that settles two invoices of the same plan counts
        // once.
        return { planId, label, kind, currency, amountMinor: totalOf(group), count: new Set(group.map(({ paymentId }) => paymentId)).size };
      });
      return { ...header(call, range), plans: plans.sort((a, b) => b.amountMinor - a.amountMinor) };
    },
  },

  spendingSummary: {
    allow: holdsAnyRight,
    run: (call, { from, to, branchId = null }) => {
      // Without a branch the report covers all that the caller may read. An unknown branch is
      // refused here instead of giving an empty report.
      if (branchId !== null) call.records.need(branches, branchId, "This branch was not found.");
      const { access, ...head } = header(call, { from, to });
      const spendingAccess = { ...access, suppliers: readsRegister(call, "suppliers"), claims: readsRegister(call, "claims") };
      return { ...head, branchId, access: spendingAccess, ...spendingSummary(call, { from, to, branchId }) };
    },
  },
});

function holdsAnyRight(call: GymCall): boolean {
  // Which right it is and for which branch does not matter here; a revoked one does not count.
  return isOwner(call) || call.records.where(financeGrants, { assignmentId: call.assignment.id, revokedAt: null }).length > 0;
}

function header(call: GymCall, { from, to }: Range) {
  const access = { invoices: readsRegister(call, "invoices"), payments: readsRegister(call, "payments"), cash: readsRegister(call, "cash") };
  return { businessId: call.gym.id, timezone: call.gym.timezone, from, to, generatedAt: call.now, access };
}

type PlanPart = ReturnType<typeof planParts>[number];

/** A payment counts for the plans of the invoices that it settles; an advance explains no plan. */
function planParts(records: Records, payment: Collection) {
  const { id: paymentId, currency, amountMinor: paid } = payment;
  // An invoice without a plan gives a part with `planId` null, which joins the advances in the
  // same row.
  const settled = records.where(paymentAllocations, { paymentId }).map(({ invoiceId, amountMinor }) => {
    const invoice = records.get(invoices, invoiceId);
    const planId = invoice?.planId ?? null;
    return { paymentId, planId, kind: planId === null ? null : (invoice?.planKind ?? null), currency, amountMinor };
  });
  // What the allocations leave over: 160,000 paid with 150,000 allocated gives an advance of
  // 10,000. A payment that is used up adds no such part.
  const advance = { paymentId, planId: null, kind: null, currency, amountMinor: paid - totalOf(settled) };
  return advance.amountMinor > 0 ? [...settled, advance] : settled;
}
