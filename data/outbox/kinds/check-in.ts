/*
 * Describes how a check-in waits on the phone and is sent later, and builds the save that is
 * queued. The time of the tap travels beside the payload, not in it: it sets the place in the
 * sending order, stands in the local visits row, decides whether the save is too old and is sent
 * as the arrival. A check-in sent hours later therefore still carries its own time.
 */
import { newRequestKey } from "@/api/request-key";
import { isCheckInWindowOverflow } from "@/data/outbox/age-limits";
import { type Enqueue, savedAt, visitRow } from "@/data/outbox/local-rows";
import type { OfflineKind } from "@/data/outbox/offline-kind";

type CheckIn = { memberId: string; branchId: string; expectedAssignmentId: string };

/**
 * The right counts at any branch, so the branch of a check-in is not compared with the branches
 * known to this phone.
 */
export const checkIn: OfflineKind<CheckIn> = {
  label: "Check-in",
  right: {
    of: "checkIn",
    atAnyBranch: true,
    denied:
      "Offline check-in needs the live check-in permission. This phone’s last synced copy shows the account lacks it (owner, admin or reception role). Ask an owner to fix the role, sync online, then save offline.",
  },
  table: "visits",
  needs: ["memberId", "branchId", "expectedAssignmentId"],
  copy: {
    incomplete: "This check-in is missing its branch or assignment. Discard it and record again.",
    refused: "The server refused this check-in.",
    memberRefused:
      "The member for this check-in is no longer queued on this phone (it was sent and cleared, or it still needs attention). Discard this save and record again, or resolve the new member first and retry.",
  },
  // Judged by the tap, not by the time of sending. The time zone is handed on because this window,
  // unlike that of a missed visit, is reckoned with it.
  tooOld: ({ occurredAt }, { nowMs, timeZone }) => (isCheckInWindowOverflow(Date.parse(occurredAt), nowMs, timeZone) ? TOO_OLD : null),
  answers: "visits",
  // Takes the fields by name, so other entries of a stored payload are not sent.
  send: (api, { memberId, branchId, expectedAssignmentId }, { id, occurredAt }) =>
    api.attendanceVisits.recordOffline({ memberId, branchId, expectedAssignmentId, arrivedAt: occurredAt, requestKey: id }),
};

const TOO_OLD =
  "This check-in was recorded offline more than 7 days ago, so the server can no longer accept it. It may already be recorded — check the member’s visits online before recording again.";

/** `occurredAt` is the instant of the tap; the server records it as the arrival. */
export function buildCheckInEnqueue({
  key = newRequestKey("checkIn"),
  occurredAt,
  ...payload
}: CheckIn & { key?: string; occurredAt: string }): Enqueue<"checkIn"> {
  const { memberId, branchId } = payload;
  // The row's id is "local:" plus this key, by which a later check-out can name the visit before
  // the server knows it.
  return {
    id: key,
    kind: "checkIn",
    payload,
    ...savedAt(occurredAt),
    optimistic: [visitRow(key, { memberId, branchId, arrivedAt: occurredAt }, { source: "live", recordedOffline: true })],
  };
}
