/*
 * Describes how a check-out waits on the phone and is sent later, and builds the save that is
 * queued. It adds no row of its own, since the visit already has one; instead it marks that visit
 * as pending, so that pulls leave it alone until the save is settled. The visit's own check-in may
 * still be in the queue, which is why the copy has sentences for a visit that is gone, refused or
 * of another day.
 */
import { newRequestKey } from "@/api/request-key";
import { type Enqueue, savedAt } from "@/data/outbox/local-rows";
import type { OfflineKind } from "@/data/outbox/offline-kind";

type CheckOut = { memberId: string; visitId: string };

/** Carries no time: the server takes its own, so a visit of another day is not checked out any more. */
export const checkOut: OfflineKind<CheckOut> = {
  label: "Check-out",
  right: {
    of: "checkOut",
    denied:
      "Offline check-out needs the check-out permission for this branch. This phone’s last synced copy shows the account lacks it. Ask an owner for the check-out permission, sync online, then save offline.",
  },
  table: null,
  needs: ["memberId", "visitId"],
  copy: {
    incomplete: "This check-out is missing its visit. Discard it and check out again.",
    refused: "The server refused this check-out.",
    memberRefused: "The member for this check-out still needs attention. Resolve it first, then retry.",
    visitGone:
      "The check-in for this check-out is no longer queued on this phone (it was sent and cleared, or discarded), so it was not sent. Record the visit again, then check out.",
    visitRefused: "The visit for this check-out still needs attention. Resolve it first, then retry.",
    visitOfAnotherDay:
      "This check-out was saved offline for a visit from another day, so it was not sent. Check the visit list and check out again if it is still open.",
  },
  answers: "visits",
  // The time of the tap stays behind in the queue; only the two ids and the key are sent.
  send: (api, { memberId, visitId }, { id }) => api.attendanceVisits.checkOut({ memberId, visitId, requestKey: id }),
};

/** The visit may itself be queued: its id then begins "local:". */
export function buildCheckOutEnqueue({
  key = newRequestKey("checkOut"),
  occurredAt,
  ...payload
}: CheckOut & { key?: string; occurredAt: string }): Enqueue<"checkOut"> {
  // The time of the tap sets the place in the queue: a check-out tapped at 10:00 is ordered behind
  // the check-in tapped at 09:00 that it may depend on.
  return {
    id: key,
    kind: "checkOut",
    payload,
    ...savedAt(occurredAt),
    optimistic: [],
    extraPending: [{ table: "visits", id: payload.visitId }],
  };
}
