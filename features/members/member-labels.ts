import type { PlanKind } from "@/contracts/members/membership-plan-values";
import { daysBetween, formatDuration } from "@/data/local/business-date";
import { passActionLabels } from "@/features/attendance/attendance-labels";
import type { StatusTone } from "@/ui/theme/theme";

export const memberStatusLabels: Record<string, string> = { active: "Active", archived: "Archived" };

export const planLabels: Record<PlanKind, string> = { monthly: "Monthly", quarterly: "Quarterly", half_yearly: "Half-yearly", yearly: "Yearly" };

const periodStatusLabels: Record<string, string> = { scheduled: "Scheduled", current: "Current", ended: "Ended" };

/** The tone of a membership's state. */
export const periodTone: Record<string, StatusTone> = { current: "success", scheduled: "pending", ended: "neutral", none: "warning" };

/** A value that the server adds later shows as it is; so do the statuses below. */
export function planLabel(kind: string): string {
  return (planLabels as Partial<Record<string, string>>)[kind] ?? kind;
}

export function periodStatusLabel(status: string): string {
  return periodStatusLabels[status] ?? status;
}

export function branchScopeLabel(scope: string, branchIds: readonly string[], nameOf: (id: string) => string | null | undefined = () => null): string {
  if (scope === "all") return "All branches";
  if (scope === "home") return "Home branch only";
  const names = branchIds.flatMap((id) => nameOf(id) ?? []);
  if (names.length > 0 && names.length === branchIds.length) return `Selected: ${names.join(", ")}`;
  return `${branchIds.length} selected ${branchIds.length === 1 ? "branch" : "branches"}`;
}

type PeriodFacts = { status: string; startDate: string; lastValidDate: string };

/** Null when nothing is left to count. */
export function timeLeftLabel({ status, startDate, lastValidDate }: PeriodFacts, today: string): { label: string } | null {
  if (status === "scheduled") {
    const days = daysBetween(today, startDate);
    return days > 0 ? { label: `Starts in ${countedDays(days)}` } : null;
  }
  if (status !== "current") return null;
  const days = daysBetween(today, lastValidDate);
  // Also for a text that is no date.
  if (!(days >= 0)) return null;
  return { label: days === 0 ? "Last day" : `${countedDays(days)} left` };
}

/** The one that started last comes first. */
export function sortPeriods<Period extends { id: string; startDate: string }>(periods: readonly Period[]): Period[] {
  return [...periods].sort((a, b) => compareTexts(b.startDate, a.startDate) || compareTexts(a.id, b.id));
}

export function visitDurationLabel(seconds: number | null): string {
  return seconds === null ? "—" : formatDuration(seconds);
}

type PassPage = { events: readonly { action?: string | null }[]; active: unknown; nextCursor: string | null };

/** The events come newest first. */
export function describeMemberPass({ events, active, nextCursor }: PassPage): { status: string; history: string } {
  const [newest] = events;
  if (!newest) return { status: "No pass issued", history: "No pass events yet" };
  const words = events.length === 1 && !nextCursor ? "pass event" : "pass events";
  const action = newest.action ? (passActionLabels[newest.action] ?? newest.action) : "No active pass";
  return { status: active ? "Active pass" : action, history: `${events.length}${nextCursor ? "+" : ""} ${words}` };
}

/** What a telephone link takes; null for less than three characters. */
export function dialablePhone(phone: string): string | null {
  const dialable = phone.replace(/[^0-9+]/g, "");
  return dialable.length < 3 ? null : dialable;
}

/** Everything but the "@" is encoded: a "#" or "?" in the address would end it. */
export function mailLink(address: string): string {
  return `mailto:${address.trim().split("@").map(encodeURIComponent).join("@")}`;
}

const countedDays = (days: number) => `${days} ${days === 1 ? "day" : "days"}`;

/** By character code: ids and dates have the same order on every phone. */
export const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);
