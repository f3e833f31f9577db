/*
 * Joins the shared check-out control to one visit: it supplies the server call, the offline save
 * and the store of attempts. The control gets both ways of saving as callbacks and reports success
 * through a third. The offline way asks the phone's own copy for permission before it queues
 * anything.
 */
import { useMemo } from "react";
import { gymApi } from "@/api/gym-api";
import { withScopeReader } from "@/data/local/readers";
import { notifyWriteSucceeded } from "@/data/local/sync-engine";
import { checkOfflineWriteAllowed, OfflineGateError, readOfflineWriteAccess } from "@/data/outbox/offline-access";
import { buildCheckOutEnqueue } from "@/data/outbox/offline-writes";
import { enqueueOfflineWrite } from "@/data/outbox/outbox-db";
import { isLocalOptimisticId } from "@/data/outbox/outbox-item";
import { liveCheckOutAttemptStore } from "@/features/attendance/check-out/attempt-store";
import { CheckOutAction } from "@/features/attendance/check-out/check-out-action";
import type { CheckOutRequest } from "@/features/attendance/check-out/use-check-out";
import { savedSoon } from "@/platform/network/silent-connection";

type LiveCheckOutActionProps = {
  accountId: string;
  businessId: string;
  memberId: string;
  visit: { id: string; branchId: string };
  onCheckedOut: () => void;
};

/** Checks a visit out at the server; without an answer the check-out waits on this phone. */
export function LiveCheckOutAction({ accountId, businessId, memberId, visit, onCheckedOut }: LiveCheckOutActionProps) {
  // Kept between renders, and asked for anew when the account, gym or visit changes.
  const attemptStore = useMemo(() => liveCheckOutAttemptStore.forVisit(accountId, businessId, visit.id), [accountId, businessId, visit.id]);

  const checkOut = async (request: CheckOutRequest) => {
    // The server does not know the visit yet; its check-out follows it through the outbox.
    if (isLocalOptimisticId(visit.id)) throw new Error("The visit waits to be sent.");
    // The request brings its `requestKey` along to the server.
    return savedSoon(gymApi(businessId).attendanceVisits.checkOut({ memberId, ...request }));
  };

  const saveOffline = async ({ visitId, requestKey }: CheckOutRequest) => {
    // The right is judged for the visit's own branch, from what this phone has stored, since no
    // answer from the server can be counted on here.
    const check = await withScopeReader(accountId, businessId, async (store) =>
      checkOfflineWriteAllowed(await readOfflineWriteAccess(store), "checkOut", visit.branchId),
    );
    // Thrown before the entry is built, so a refused check-out leaves nothing in the outbox.
    if (check && !check.ok) throw new OfflineGateError(check.message);
    // The key is the one that the server call carries, so both ways name the same request. The
    // time is taken now, on this phone, and not when the entry is sent later.
    const entry = buildCheckOutEnqueue({ key: requestKey, memberId, visitId, occurredAt: new Date().toISOString() });
    await enqueueOfflineWrite({ accountId, businessId }, entry);
  };

  return (
    <CheckOutAction
      visitId={visit.id}
      attemptStore={attemptStore}
      onCheckOut={checkOut}
      onCheckedOut={() => {
        notifyWriteSucceeded({ accountId, businessId });
        onCheckedOut();
      }}
      onOfflineSave={saveOffline}
    />
  );
}
