/*
 * Turns a gym's summary and the money answers into what the overview displays: key figures, rows
 * by branch and slices of the plan chart. Nothing is read here; callers pass in answers, and a
 * money answer that is null gives no card. Each money card passes two checks, the gate's right and
 * the presence of its answer. overviewCapabilities stands apart and decides from the role alone
 * which parts are shown.
 */
import { canRecordAttendance, type StaffRole } from "@/features/frame/role-rights";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import type { DonutSlice } from "@/ui/charts/donut-chart";
import { formatNumber } from "@/ui/text/money-format";
import { firstSentence } from "./attention-items";
import type { MoneyGate } from "./money-access";
import { collectedToday, type MoneyAnswers, outstandingMoneyCard, paymentReportsMoneyCard } from "./money-cards";
import type { OverviewLink } from "./overview-link";

export type OverviewCapabilities = { viewOverview: boolean; arrivalsByHour: boolean; growth: boolean };

export function overviewCapabilities(role: StaffRole | null | undefined): OverviewCapabilities {
  // A role that is null, undefined or an empty string closes the overview. Growth compares exact
  // names, so another spelling does not open it.
  return { viewOverview: Boolean(role), arrivalsByHour: canRecordAttendance(role), growth: role === "owner" || role === "admin" };
}

export type KpiId = "members" | "visits" | "periods-expiring" | "payment-reports" | "outstanding" | "collected";

/** A figure without a link opens nothing. */
export type KpiCard = { id: KpiId; label: string; value: string; detail?: string; link?: OverviewLink };

/**
 * Gate and answers lie flat in one object, so a caller can spread either over the other.
 */
export type MoneyInputs = MoneyGate & MoneyAnswers;

/** In their order on the screen. */
export function overviewKpiCards({ members, periods, visitsToday }: HomeSummary, money: MoneyInputs): KpiCard[] {
  // The first three cards are there for everybody. The link of the expiring card is spread in only
  // above zero, because spreading false adds nothing: at 0 the card has no link property at all.
  return [
    {
      id: "members",
      label: "Members on roll",
      value: formatNumber(members.active),
      detail: counted(members.archived, "archived member"),
      link: { kind: "members", label: "Open registry" },
    },
    {
      id: "visits",
      label: "Checked in today",
      value: formatNumber(visitsToday.total),
      detail: counted(visitsToday.distinctMembers, "distinct member"),
      link: { kind: "attendance", label: "Open visit log" },
    },
    {
      id: "periods-expiring",
      label: "Expiring in 7 days",
      value: formatNumber(periods.expiringSoon),
      detail: "Ends within 7 days.",
      ...(periods.expiringSoon > 0 && { link: { kind: "members", membership: "expiring_soon", label: "Show expiring" } }),
    },
    ...(money.showMoney ? moneyCards(money) : []),
  ];
}

/**
 * A right without an answer leaves its card out, so a read that is under way or has failed never
 * looks like a zero.
 */
function moneyCards({ access, scopes, invoices, queue, collections }: MoneyInputs): KpiCard[] {
  const cards: KpiCard[] = [];
  // An empty queue is still an answer and gives a card with "0" and "None waiting"; only null
  // skips it.
  if (access.paymentReports && queue) {
    const { label, detail, empty } = paymentReportsMoneyCard(queue, scopes.paymentReports);
    cards.push({
      id: "payment-reports",
      label,
      value: formatNumber(queue.reports.length),
      detail: empty ? "None waiting" : firstSentence(detail),
      link: { kind: "finance", section: "payments", label: "Confirm payments" },
    });
  }
  if (access.outstanding && invoices) {
    // The value arrives as finished text because it may hold several currencies, such as "₹0.00 ·
    // $25.00", which no single number could carry.
    const { value, detail, empty } = outstandingMoneyCard(invoices, scopes.outstanding);
    cards.push({
      id: "outstanding",
      label: "Outstanding balances",
      value,
      detail: empty ? "Issued amounts less payments confirmed in Tovrek." : firstSentence(detail),
      link: { kind: "finance", section: "invoices", label: "Open invoices" },
    });
  }
  // Collections have no right of their own in the gate and follow the one for payment reports. The
  // check is against null because a day without money still has a text to show.
  const collected = access.paymentReports ? collectedToday(collections) : null;
  if (collected !== null) cards.push({ id: "collected", label: "Collected today", value: collected, detail: "Confirmed in Tovrek records." });
  return cards;
}

/**
 * Only adds an "s", so the noun must come last and be regular: 1 gives "1 archived member", 0
 * gives "0 archived members".
 */
function counted(count: number, what: string): string {
  return `${formatNumber(count)} ${what}${count === 1 ? "" : "s"}`;
}

export type BranchRow = { branchId: string; name: string; total: number; value: string };

/**
 * Keeps the total as a number beside its formatted text, and the branches in the order of the
 * summary.
 */
export function overviewBranchRows({ visitsToday }: Pick<HomeSummary, "visitsToday">): BranchRow[] {
  return visitsToday.byBranch.map(({ branchId, branchName, total }) => ({ branchId, name: branchName, total, value: formatNumber(total) }));
}

/**
 * Explains the slices of planSlices to the reader, so a change to what they count has to be made
 * here as well.
 */
export const planNote =
  "On a current plan counts members with a current membership period today, including those whose plan ends within 7 days. Lapsed members are not archived but have no current period; archived members are counted as not on a plan.";

/**
 * Members whose plan ends soon get no slice: the first one includes them already, and they would
 * count twice. With 900, 300 and 1 the ring stands for 1,201 members.
 */
export function planSlices({ members, periods }: Pick<HomeSummary, "members" | "periods">): DonutSlice[] {
  return [
    { label: "On a current plan", value: periods.activeWithCurrentPeriod },
    { label: "No current period", value: periods.activeWithoutCurrentPeriod },
    { label: "Archived", value: members.archived },
  ];
}
