import { useMemo } from "react";
import { notifyWriteSucceeded } from "@/data/local/sync/sync-engine";
import { liveCheckOutAttemptStore } from "./attempt-store";
import { CheckOutAction } from "./check-out-action";
import { checkOutOf } from "./keep-check-out";

type AttendanceCheckOutProps = {
  accountId: string;
  businessId: string;
  memberId: string;
  visit: { id: string; branchId: string };
  onCheckedOut: () => void;
};

/** Checks out a visit of the day's list. One that waits on this phone leaves the list as it is. */
export function AttendanceCheckOut({ accountId, businessId, memberId, visit, onCheckedOut }: AttendanceCheckOutProps) {
  const attemptStore = useMemo(() => liveCheckOutAttemptStore.forVisit(accountId, businessId, visit.id), [accountId, businessId, visit.id]);
  const { onCheckOut, onOfflineSave } = checkOutOf({ accountId, businessId, memberId, visit });
  return (
    <CheckOutAction
      visitId={visit.id}
      attemptStore={attemptStore}
      onCheckOut={onCheckOut}
      onCheckedOut={onCheckedOut}
      onOfflineSave={async (request) => {
        await onOfflineSave(request);
        notifyWriteSucceeded({ accountId, businessId });
      }}
    />
  );
}
