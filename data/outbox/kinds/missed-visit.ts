/*
 * Describes how a visit entered after the fact waits on the phone and is sent later, and builds
 * the save that is queued. The arrival is typed by staff, so it belongs to the payload, unlike
 * that of a live check-in. It also decides whether the save is too old, while the moment of saving
 * sets the sending order.
 */
import { newRequestKey } from "@/api/request-key";
import { isHardWindowOverflow } from "@/data/outbox/age-limits";
import { type Enqueue, visitRow } from "@/data/outbox/local-rows";
import type { OfflineKind } from "@/data/outbox/offline-kind";

type MissedVisit = { memberId: string; branchId: string; expectedAssignmentId: string; arrivedAt: string; reason: string };

export const missedVisit: OfflineKind<MissedVisit> = {
  label: "Missed visit",
  right: {
    of: "retrospective",
    denied:
      'Offline missed visits need the "record a missed visit" permission. This phone’s last synced copy shows the account lacks it. Ask an owner for the retrospective permission, sync online, then save offline.',
  },
  table: "visits",
  needs: ["memberId", "branchId", "expectedAssignmentId", "arrivedAt"],
  copy: {
    incomplete: "This missed visit is missing its details. Discard it and record again.",
    refused: "The server refused this missed visit.",
    memberRefused: "The member for this missed visit still needs attention. Resolve the new member first, then retry.",
  },
  // A stored payload may lack its arrival; the queue's own time, which the builder sets to the
  // same value, then takes its place.
  tooOld: ({ occurredAt, payload }, { nowMs }) => (isHardWindowOverflow(Date.parse(payload.arrivedAt || occurredAt), nowMs) ? TOO_OLD : null),
  answers: "visits",
  // The reason is not among the needs, because an empty one is replaced here.
  send: (api, { reason, ...visit }, { id }) =>
    api.attendanceVisits.recordRetrospective({ ...visit, reason: reason || "Recorded offline in the staff app", requestKey: id }),
};

const TOO_OLD = "This was recorded offline more than 7 days ago, so the server can no longer accept it. Record it again with today as the date.";

export function buildMissedVisitEnqueue({ key = newRequestKey("missedVisit"), ...payload }: MissedVisit & { key?: string }): Enqueue<"missedVisit"> {
  const { memberId, branchId, arrivedAt, reason } = payload;
  // Two different times: a visit of Monday entered on Wednesday has Monday as occurredAt but
  // Wednesday as createdAt, so it is queued behind a check-in tapped on Tuesday.
  return {
    id: key,
    kind: "missedVisit",
    payload,
    occurredAt: arrivedAt,
    createdAt: Date.now(),
    optimistic: [visitRow(key, { memberId, branchId, arrivedAt }, { source: "retrospective", retrospectiveReason: reason })],
  };
}
