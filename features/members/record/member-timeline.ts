/*
 * Merges a member's periods, visits, payments and notes into one short list of events, the newest
 * first. Each source is turned into the same `TimelineItem` shape, then the whole is sorted by
 * `at` and cut. Nothing is fetched or stored here.
 */
import type { LocalPeriod, LocalVisit } from "@/data/local/readers";
import { admissionText } from "@/features/attendance/attendance-labels";
import { formatMoney } from "@/features/members/member-money";
import { formatDay, formatDayOf } from "@/ui/text/display-dates";
import type { MemberNote, MemberPaymentPage } from "./member-record";

export type TimelineItem = {
  id: string;
  kind: "period" | "visit" | "payment" | "note";
  /** Orders the items; a period stands at the start of its first day. */
  at: string;
  day: string;
  title: string;
  meta: string;
};

export type TimelineFacts = {
  periods: readonly LocalPeriod[];
  visits: readonly LocalVisit[];
  payments: MemberPaymentPage | null;
  notes: readonly MemberNote[] | null;
};

/**
 * Counts all kinds together, so many recent visits can push an older payment or note out.
 */
const SHOWN_ITEMS = 8;

/** What happened last, the newest first. */
export function memberTimeline({ periods, visits, payments, notes }: TimelineFacts): TimelineItem[] {
  const happened = (kind: TimelineItem["kind"], id: string, { at, title, detail }: { at: string; title: string; detail: string }): TimelineItem => {
    const day = formatDayOf(at);
    // The kind in front keeps a visit and a note with the same id apart; the panel uses these ids
    // as React keys.
    return { id: `${kind}-${id}`, kind, at, day, title, meta: `${day} · ${detail}` };
  };
  // Payments or notes that are null add nothing. A payment without a `paymentId` takes its
  // `reportId`, and underscores in its status become spaces.
  const items = [
    ...periods.map(periodItem),
    ...visits.map(({ id, arrivedAt, admissionBasis }) =>
      happened("visit", id, { at: arrivedAt, title: "Checked in", detail: admissionText(admissionBasis ?? "not_evaluated") }),
    ),
    ...(payments?.payments ?? []).map(({ paymentId, reportId, occurredAt, amountMinor, currency, status }) =>
      happened("payment", paymentId ?? reportId, { at: occurredAt, title: formatMoney(amountMinor, currency || "INR"), detail: status.replaceAll("_", " ") }),
    ),
    ...(notes ?? []).map(({ id, createdAt, currentRevision }) =>
      happened("note", id, { at: createdAt, title: "Note added", detail: currentRevision.revisedByDisplayName || "Staff" }),
    ),
  ];
  // Times are compared as text, which works because they start with year, month and day. A
  // period's "2025-01-06T00:00:00" thus stands below a visit at "2025-01-06T08:00:00Z". The cut
  // must follow the sort, or it would keep the first eight by kind instead of the newest.
  return items
    .filter(({ at }) => at)
    .sort((a, b) => (a.at === b.at ? 0 : a.at < b.at ? 1 : -1))
    .slice(0, SHOWN_ITEMS);
}

function periodItem({ id, startDate, lastValidDate, planKind, planLabel }: LocalPeriod): TimelineItem {
  // The start is a calendar date without a time, so it goes through `formatDay`, not through
  // `formatDayOf` as the instants above do.
  const day = formatDay(startDate);
  return {
    id: `period-${id}`,
    kind: "period",
    at: `${startDate}T00:00:00`,
    day,
    title: planLabel || capitalised(planKind),
    meta: `${day} → ${formatDay(lastValidDate)}`,
  };
}

/**
 * "half_yearly" becomes "Half Yearly".
 */
const capitalised = (kind: string) =>
  kind
    .split("_")
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");
