import { useMemo } from "react";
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
  return (
    <CheckOutAction {...checkOutOf({ accountId, businessId, memberId, visit })} visitId={visit.id} attemptStore={attemptStore} onCheckedOut={onCheckedOut} />
  );
}
