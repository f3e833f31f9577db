/*
 * Turns staff notifications into what a screen shows: who may see them, the badge, the age, the
 * joined list and the summary after marking them read. The functions keep no state; the age alone
 * depends on something besides its arguments, namely the clock by default and the gym's time zone.
 */
import { gymTimeZone } from "@/ui/text/gym-time-zone";
import type { StaffRole } from "./role-rights";

export type StaffNotificationKind = "payment_reported" | "payment_confirmed" | "payment_resolved" | "staff_joined" | "support_answered";

export const staffNotificationKindMeta: Record<StaffNotificationKind, { label: string; tone: "warning" | "success" | "accent" }> = {
  payment_reported: { label: "Payment reported", tone: "warning" },
  payment_confirmed: { label: "Payment confirmed", tone: "success" },
  payment_resolved: { label: "Payment resolved", tone: "accent" },
  staff_joined: { label: "Staff joined", tone: "success" },
  support_answered: { label: "Support answered", tone: "accent" },
};

export function canSeeStaffNotifications(role: StaffRole | null | undefined): boolean {
  return role === "owner" || role === "admin";
}

/** Null without a number worth showing. */
export function staffNotificationBadgeText(count: number): string | null {
  // Turns away fractions, NaN and infinity along with zero and negative counts.
  if (!Number.isInteger(count) || count <= 0) return null;
  return count > 99 ? "99+" : String(count);
}

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;
const DAY_MS = 86_400_000;
const MONTH_MS = 30 * DAY_MS;

/** "5m ago"; from 30 days on, the date in the phone's own locale. */
export function formatNotificationAge(createdAt: string, nowMs: number = Date.now()): string {
  const createdMs = Date.parse(createdAt);
  // Text that is no date is shown as it came: "soon" stays "soon".
  if (Number.isNaN(createdMs)) return createdAt;
  const ageMs = nowMs - createdMs;
  // A time ahead of this phone's clock ends here too: 30 seconds ahead gives an age of -30000.
  if (ageMs < MINUTE_MS) return "just now";
  // Rounded down, so 90 seconds is "1m ago" and a second below an hour is still "59m ago".
  if (ageMs < HOUR_MS) return `${Math.floor(ageMs / MINUTE_MS)}m ago`;
  if (ageMs < DAY_MS) return `${Math.floor(ageMs / HOUR_MS)}h ago`;
  if (ageMs < MONTH_MS) return `${Math.floor(ageMs / DAY_MS)}d ago`;
  return new Date(createdMs).toLocaleDateString(undefined, { day: "numeric", month: "short", year: "numeric", timeZone: gymTimeZone() });
}

/** Pages shift while new notifications arrive: one that comes twice stays at its first place. */
export function flattenNotificationPages<Notification extends { id: string }>(pages: readonly { notifications: readonly Notification[] }[]): Notification[] {
  const byId = new Map<string, Notification>();
  // A Map keeps the order of first insertion. Without the check a repeated id would keep its
  // place, but the later copy would replace the first.
  for (const page of pages) for (const notification of page.notifications) if (!byId.has(notification.id)) byId.set(notification.id, notification);
  return [...byId.values()];
}

export function filterNotifications<Notification extends { readAt: string | null }>(items: readonly Notification[], filter: "all" | "unread"): Notification[] {
  // Both ways give a new array, so changing the result leaves the given list alone.
  return filter === "all" ? [...items] : items.filter((notification) => notification.readAt === null);
}

export function markAllReadSummary(marked: number): string {
  if (marked === 0) return "Nothing was unread.";
  return marked === 1 ? "1 notification marked read." : `${marked} notifications marked read.`;
}
