import { safeZone } from "@/data/local/business-date";
import type { LocalMember } from "@/data/local/readers";
import { businessDateOfArrival } from "@/data/local/sync/pull-apply";
import { graceText } from "@/features/attendance/attendance-labels";
import { formatDayOf } from "@/ui/text/display-dates";
import type { TextTone } from "@/ui/text/themed-text";
import type { MemberEntitlement } from "./member-record";

export type TodayFigure = { value: string; caption: string; tone: TextTone };

const entitlementStateLabels: Record<MemberEntitlement["state"], string> = {
  paid: "Paid",
  trial: "Trial",
  grace: "Grace",
  provisional: "Provisional",
  expired: "Expired",
  unknown: "Not evaluated",
  unavailable: "Unavailable",
};

export const CHECK_OUT_WAITS = "Checked out · waits to be sent";

type Presence = { arrivedAt: string | null; caption: string; tone: TextTone };

type Visit = { arrivedAt: string; checkedOutAt?: string | null; isCheckOutWaiting?: boolean };

/** An open visit counts, however old it is. The visits come newest first; `today` is the date in the gym's zone. */
export function decidePresence(visits: readonly Visit[], today: string, timezone: string): Presence {
  const open = visits.find(({ checkedOutAt }) => !checkedOutAt);
  if (open) return { arrivedAt: open.arrivedAt, caption: "In the gym now", tone: "success" };
  const visit = visits.find(({ arrivedAt }) => businessDateOfArrival(arrivedAt, safeZone(timezone)) === today);
  if (!visit) return { arrivedAt: null, caption: "Not checked in", tone: "muted" };
  return { arrivedAt: visit.arrivedAt, caption: visit.isCheckOutWaiting ? CHECK_OUT_WAITS : "Visited today", tone: "text" };
}

/** Whether the member may enter the home branch now, as far as the server could say; it may have been asked before somebody archived them. */
export function decideEntry(entitlement: Pick<MemberEntitlement, "state" | "allowed"> | null, memberStatus: LocalMember["status"]): TodayFigure {
  if (!entitlement) return { value: "—", caption: "Entry not checked", tone: "text" };
  const { state } = entitlement;
  const allowed = entitlement.allowed && memberStatus === "active";
  const value = entitlementStateLabels[state] ?? state;
  const tone = allowed && state !== "unknown" ? "success" : "text";
  if (state === "unknown" || state === "unavailable") return { value, caption: "Entry not confirmed", tone };
  return { value, caption: allowed ? "Entry allowed now" : "Entry not allowed", tone };
}

/** Until when the member's access holds, and what "Grace" is about. */
export function footingNote(entitlement: Pick<MemberEntitlement, "state" | "validUntil" | "paymentStatus"> | null): string {
  if (!entitlement) return "";
  const { state, validUntil, paymentStatus } = entitlement;
  return [validUntil && `Valid until ${formatDayOf(validUntil)}`, state === "grace" && graceText(paymentStatus)].filter(Boolean).join(" · ");
}
