import { gymApi } from "@/api/gym-api";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { buildMissedVisitEnqueue } from "@/data/outbox/kinds/missed-visit";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { OfflineGateError } from "@/data/outbox/offline-save-rights";
import { keepOnPhone } from "@/data/saves/send-or-keep";
import { savedSoon } from "@/platform/network/silent-connection";
import type { MissedVisitInput } from "./missed-visit-rules";

/** How a missed visit is recorded: at the server, or on this phone when no answer comes. */
export function missedVisitOf({ accountId, businessId }: { accountId: string; businessId: string }) {
  return {
    async onRecord(request: MissedVisitInput) {
      // The server does not know the member yet; their visit follows them through the outbox.
      if (isLocalOptimisticId(request.memberId)) throw new Error("The member waits to be sent.");
      const visit = await savedSoon(gymApi(businessId).attendanceVisits.recordRetrospective(request));
      void keepAnswer({ accountId, businessId }, "visits", visit);
      return visit;
    },
    async onOfflineSave({ requestKey, ...visit }: MissedVisitInput) {
      const kept = await keepOnPhone({ accountId, businessId }, buildMissedVisitEnqueue({ key: requestKey, ...visit }), visit.branchId);
      if (kept.kind !== "queued") throw new OfflineGateError(kept.message ?? "");
    },
  };
}
