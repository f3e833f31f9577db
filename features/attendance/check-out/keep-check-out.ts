import { gymApi } from "@/api/gym-api";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { buildCheckOutEnqueue } from "@/data/outbox/kinds/check-out";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { OfflineGateError } from "@/data/outbox/offline-save-rights";
import { keepOnPhone } from "@/data/saves/send-or-keep";
import { savedSoon } from "@/platform/network/silent-connection";
import type { CheckOutRequest } from "./use-check-out";

type VisitToCheckOut = { accountId: string; businessId: string; memberId: string; visit: { id: string; branchId: string } };

/** How a visit is checked out: at the server, or on this phone when no answer comes. */
export function checkOutOf({ accountId, businessId, memberId, visit }: VisitToCheckOut) {
  return {
    async onCheckOut(request: CheckOutRequest) {
      // The server does not know the visit yet; its check-out follows it through the outbox.
      if (isLocalOptimisticId(visit.id)) throw new Error("The visit waits to be sent.");
      const ended = await savedSoon(gymApi(businessId).attendanceVisits.checkOut({ memberId, ...request }));
      void keepAnswer({ accountId, businessId }, "visits", ended);
      return ended;
    },
    async onOfflineSave({ visitId, requestKey }: CheckOutRequest) {
      const entry = buildCheckOutEnqueue({ key: requestKey, memberId, visitId, occurredAt: new Date().toISOString() });
      const kept = await keepOnPhone({ accountId, businessId }, entry, visit.branchId);
      if (kept.kind !== "queued") throw new OfflineGateError(kept.message ?? "");
    },
  };
}
